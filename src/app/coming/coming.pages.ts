import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';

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
      <ng-content select="page-button" />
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

@Component({
  imports: [ComingPage],
  changeDetection: ChangeDetectionStrategy.OnPush,
  selector: 'page-contact',
  template: '<coming-page title="Contact">Your branch and how to reach it will appear here.</coming-page>',
})
export class ContactPage {}

@Component({
  selector: 'page-account',
  imports: [ComingPage, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <coming-page title="Account">
      You are signed in as {{ user.FirstName }} {{ user.LastName }}.
      <page-button label="Log Out" outline (buttonClick)="logOut()" />
    </coming-page>
  `,
})
export class AccountPage {
  protected readonly user = inject(GeneralDataService).getUser();
  private readonly events = inject(EventBus);

  protected logOut(): void {
    this.events.publish('doLogout');
  }
}
