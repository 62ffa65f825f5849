/*
 * Shows a checkbox for each hiding setting that the general data makes available and collects the
 * choices in a local signal. The contact passed in is never changed; "Update" closes the page with
 * the full set of settings for the opener to apply. Leaving with changed settings leads to a
 * question first.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { hidingSettings } from '../portal-user';
import type { UserContact } from '../portal-user';

/**
 * Derived from `hidingSettings`, so a setting added there becomes part of this type and of the
 * page's answer.
 */
type Hidden = Record<(typeof hidingSettings)[number]['field'], boolean>;

/** Which parts of the portal a limited user doesn't see; closes with these settings. */
@Component({
  selector: 'page-user-additional-settings',
  imports: [HeaderNavComponent, IonContent, IonFooter, PageButtonComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Additional Settings" [secondaryText]="userName()" />
      @for (setting of offered; track setting.field) {
        <label class="choice">
          <input #box type="checkbox" [checked]="hidden()[setting.field]" (change)="hide(setting.field, box.checked)" />
          <span>{{ setting.label }}</span>
        </label>
      }
    </ion-content>
    <ion-footer><page-button label="Update" (buttonClick)="stack.close(hidden())" /></ion-footer>
  `,
})
export class UserAdditionalSettingsPage {
  declare readonly closesWith: Hidden;
  readonly userName = input.required<string>();
  readonly contact = input.required<UserContact>();

  protected readonly stack = injectPageStack<this['closesWith']>();
  /**
   * Must stay above `offered`: field initialisers run in order, and that one reads this value.
   */
  private readonly available = inject(GeneralDataService).getAvailableLimitedSettings();
  /**
   * A setting without `offeredBy`, such as `Hide_Jobs__c`, is offered in any case. If there are no
   * available settings at all, it is the only one left.
   */
  protected readonly offered = hidingSettings.filter(({ offeredBy }) => !offeredBy || this.available?.[offeredBy]);
  /** Settings that are not offered are included, so that they stay as they are. */
  protected readonly hidden = linkedSignal(
    () => Object.fromEntries(hidingSettings.map(({ field }) => [field, !!this.contact()[field]])) as Hidden,
  );

  constructor() {
    // Compares just the offered settings, as the others can't be changed here. `!!` makes a
    // missing field equal to false, so an untouched box isn't a change, nor is one that was ticked
    // and unticked again.
    askBeforeLosing(() => this.offered.some(({ field }) => this.hidden()[field] !== !!this.contact()[field]));
  }

  /**
   * Copies the record with one field replaced; changing it in place would leave the signal's
   * readers unaware.
   */
  protected hide(field: keyof Hidden, isHidden: boolean): void {
    this.hidden.update((hidden) => ({ ...hidden, [field]: isHidden }));
  }
}
