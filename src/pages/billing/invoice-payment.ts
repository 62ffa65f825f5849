import { Injectable, inject } from '@angular/core';
import { isWebAddress, openLate } from '../../services/device/web-address';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';

/** Opens the site where invoices are paid. It has a file of its own because the tab bar loads it at the start. */
@Injectable({ providedIn: 'root' })
export class InvoicePayment {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  private opening?: Promise<void>;

  /** Who taps again while the answer is slow gets one site, not two. */
  open(): Promise<void> {
    return (this.opening ??= this.openAnew().finally(() => (this.opening = undefined)));
  }

  /** An address signs in only once, so each time a new one is asked for. */
  private async openAnew(): Promise<void> {
    try {
      await openLate(await this.getBilltrustLogin(), 'The payment site is ready.', this.messages);
    } catch (error) {
      await this.messages.alert({ message: (error as Error).message });
    }
  }

  private async getBilltrustLogin(): Promise<string> {
    const body = { websiteId: this.generalData.getWebsite().Id };
    const address = await this.backend.apex<string | null | undefined>('POST', '/Mobile/Billtrust', body);
    if (!isWebAddress(address)) throw new Error('No login information returned');
    return address;
  }
}
