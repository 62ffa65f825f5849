import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';

/** What a tab shows whose feature is still to be built. */
@Component({
  selector: 'coming-page',
  imports: [HeaderNavComponent, IonContent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav />
    <ion-content>
      <page-header [headerText]="title()" />
      <p class="notice"><ng-content /></p>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class ComingPage {
  readonly title = input.required<string>();
}

@Component({
  imports: [ComingPage],
  changeDetection: ChangeDetectionStrategy.OnPush,
  selector: 'page-my-lists',
  template: '<coming-page title="My Lists">The product lists that you keep will appear here.</coming-page>',
})
export class MyListsPage {}
