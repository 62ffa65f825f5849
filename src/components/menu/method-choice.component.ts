/*
 * Puts a header, a question as heading and a menu on one page, all from what its owner passes in.
 * It keeps no state of its own, and a choice takes effect through the `destination` of the chosen
 * entry, which the menu calls.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../browsing-offline.component';
import { HeaderNavComponent } from '../header-nav/header-nav.component';
import { MenuComponent } from './menu.component';
import type { MenuButtonConfig } from './menu.component';

/** A page that asks how the user wants to pick products or tools. */
@Component({
  selector: 'method-choice',
  imports: [BrowsingOfflineComponent, HeaderNavComponent, IonContent, MenuComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart [headerText]="headerText()"><browsing-offline /></header-nav>
    <ion-content>
      <h1>{{ question() }}</h1>
      <vmi-menu [buttons]="choices()" />
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    h1 {
      margin: 0;
      padding: 24px 16px;
      border-bottom: 1px solid var(--zuv-line);
      font-size: 22px;
      font-weight: 700;
      line-height: 1.3;
      text-wrap: balance;
    }
  `,
})
export class MethodChoiceComponent {
  readonly headerText = input.required<string>();
  readonly question = input.required<string>();
  /**
   * Handed to the menu unchanged, so the `isOfflineEnabled` of each entry decides whether it can
   * be chosen offline.
   */
  readonly choices = input.required<readonly MenuButtonConfig[]>();
}
