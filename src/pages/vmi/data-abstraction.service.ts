import { Injectable, inject } from '@angular/core';
import type { Account } from '../../models/general-data';
import type { VmiAccount } from '../../models/vmi-account';
import { DeviceUtil } from '../../services/device-util';
import { GeneralDataService } from '../../services/general-data.service';
import type {
  DraftFlow,
  OfflineToolTransaction,
  ParsedVmiOrder,
  VmiOrderContent,
  VmiTransactionSettings,
} from './vmi-records';
import { VmiRequests } from './vmi-requests';
import { VmiWorkStore } from './vmi-work-store';

/** What became of an order: the organisation has it, or it waits on the device for a connection. */
export type Submission = 'sent' | 'queued';

/** Where the pages for managed stock read and send their work, with a connection or without. */
@Injectable({ providedIn: 'root' })
export class DataAbstractionService {
  private readonly device = inject(DeviceUtil);
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(VmiRequests);
  private readonly store = inject(VmiWorkStore);

  /** What the customer may do with the account's stock now; without a connection, what was known last. */
  async getVmiPermissions(account: Account): Promise<VmiAccount | undefined> {
    const { PC_Location_Number__c: location = '', PC_Account_Number__c: number = '', Customer__r: customer } = account;
    if (this.device.isOnline()) return this.requests.getVmiPermissions(location, customer?.ZUV_Customer_ID__c, number);
    return this.generalData.getVmiAccountsFull()?.find((each) => each.AccountNumber === number);
  }

  /** The account's default values; nothing where it has none. */
  async retrieveVmiTransactionSettings(accountId: string): Promise<VmiTransactionSettings | null> {
    return this.requests.retrieveVmiTransactionSettings(accountId);
  }

  /**
   * Sends an order, or queues it without a connection. The draft or failed order that it continues is done with then.
   * Fails with `OutcomeUnknown` if no answer came: the order may have arrived.
   */
  async submitOrder(order: VmiOrderContent, continued?: string): Promise<Submission> {
    void [order, continued];
    throw new Error('Not there yet');
  }

  /** Needs a connection. Fails as `submitOrder` does. */
  async requestVmiQuote(order: VmiOrderContent, continued?: string): Promise<void> {
    void [order, continued];
    throw new Error('Not there yet');
  }

  /** Sends a failed order or tool transaction as it is. Needs a connection, and fails as `submitOrder` does. */
  async resubmit(failed: ParsedVmiOrder | OfflineToolTransaction): Promise<void> {
    void failed;
    throw new Error('Not there yet');
  }

  /** Keeps an order as a draft, in place of the draft or failed order that it continues. */
  async saveDraftOrder(order: VmiOrderContent, draftFlow: DraftFlow, continued?: string): Promise<ParsedVmiOrder> {
    void [order, draftFlow, continued];
    throw new Error('Not there yet');
  }

  /** Brings the drafts on the device in line with the organisation's. */
  async retrieveVmiDraftOrders(): Promise<void> {
    await this.store.load();
  }

  /** Needs a connection if the organisation has a copy. */
  async deleteDraftOrder(localOrderId: string): Promise<void> {
    await this.store.remove(localOrderId);
  }
}
