/*
 * Shows the contact data that its opener hands in, and lets the user call or write mail from
 * there. The class loads nothing itself.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { PhoneUtil } from '../../../services/device/phone-util';
import { BranchAddressComponent } from '../branch-address.component';
import type { ProfitCenterContact } from '../profit-center-contact';

/** All that the branch tells about reaching it. */
@Component({
  selector: 'page-contact-details',
  imports: [BranchAddressComponent, HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './contact-details.page.html',
  styleUrl: './contact-details.page.scss',
})
export class ContactDetailsPage {
  readonly contactInformation = input.required<ProfitCenterContact>();

  /**
   * A bare reference, called without `PhoneUtil` as its `this`, so the function must not come to
   * depend on that.
   */
  protected readonly dialPhone = PhoneUtil.callNumber;

  protected sendMail(address: string): void {
    // `_self` hands the address over from the current window instead of opening a new one.
    window.open(`mailto:${address}`, '_self');
  }
}
