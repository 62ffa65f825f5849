/*
 * Names the business to contact about changing an order, with a button that calls it if the
 * website record has a phone number. The record is read once, when the component is created.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { PhoneUtil } from '../../services/device/phone-util';
import { GeneralDataService } from '../../services/organisation/general-data.service';

/** Whom to call about an order that is still open. */
@Component({
  selector: 'branch-contact',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <p>
      Need to make changes to this order or cancel this order? Please contact
      {{ website.Doing_Business_As_Name__c }}{{ phone ? ' at' : '.' }}
      @if (phone) {
        <button type="button" class="link" (click)="callNumber()">{{ shownPhone }}</button>.
      }
    </p>
  `,
  styles: `
    p {
      margin: 0;
      padding: 16px;
      color: var(--zuv-muted);
      line-height: 1.5;
    }
    .link {
      min-height: 44px;
      margin: -10px 0;
      padding: 0;
    }
  `,
})
export class BranchContactComponent {
  protected readonly website = inject(GeneralDataService).getWebsite();
  /**
   * An empty number hides the button, and the sentence then ends after the name.
   */
  protected readonly phone = this.website.Phone__c ?? '';
  protected readonly shownPhone = PhoneUtil.formatTelNum(this.phone);

  protected callNumber(): void {
    // Dials the number as stored; the formatted one is for display only.
    PhoneUtil.callNumber(this.phone);
  }
}
