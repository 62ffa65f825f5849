import { Injectable, inject } from '@angular/core';
import type { Account } from '../../models/general-data';
import type { VmiAccount } from '../../models/vmi-account';
import { logFault } from '../../services/backend-error';
import { VmiCache } from '../../services/kept/vmi-cache';
import type { VmiTransactionSettings } from '../../services/kept/vmi-cache';
import { Messages } from '../../services/messages';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { VmiDrafts } from '../stock-work/drafts';
import type { VmiAccountFormData, VmiOrderType } from '../stock-work/work-records';
import { WorkRequests } from '../stock-work/work-requests';
import { VmiRequests } from './vmi-requests';

/** The values of the form before an order that most orders share. */
export type SessionSettings = Pick<VmiAccountFormData, 'jobNumber' | 'poNumber' | 'employeeNumber' | 'notes'>;

/** So few at once that the user's own requests get through between them. */
const SETTINGS_AT_ONCE = 3;

/** What accounts allow, and what the form before an order begins with; known without a connection too. */
@Injectable({ providedIn: 'root' })
export class StockSettings {
  private readonly cache = inject(VmiCache);
  private readonly drafts = inject(VmiDrafts);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(VmiRequests);
  private readonly work = inject(WorkRequests);

  /** What the customer may do with the account's stock now; without a connection, what was known last. */
  async getVmiPermissions(account: Account): Promise<VmiAccount | undefined> {
    const { PC_Location_Number__c: location = '', PC_Account_Number__c: number = '', Customer__r: customer } = account;
    if (this.work.isReady()) return this.requests.getVmiPermissions(location, customer?.ZUV_Customer_ID__c, number);
    const isSame = ({ LocationNumber, ZUVWEBCustomerId, AccountNumber }: VmiAccount) =>
      AccountNumber === number &&
      LocationNumber === location &&
      String(ZUVWEBCustomerId) === String(customer?.ZUV_Customer_ID__c);
    return this.generalData.getVmiAccountsFull()?.find(isSame);
  }

  /** The account's default values; nothing where it has none. */
  async retrieveVmiTransactionSettings(accountId: string): Promise<VmiTransactionSettings | null> {
    if (this.work.isReady()) return this.requests.retrieveVmiTransactionSettings(accountId);
    const cached = await this.cache.retrieveVmiTransactionSettings();
    return cached.find(({ pcAccountId }) => pcAccountId === accountId) ?? null;
  }

  // The form before an order

  private readonly remembered = new Map<VmiOrderType, SessionSettings>();

  /** The values remembered for this kind of order, else the account's own; nothing without either. */
  async getTransactionSettingsForSession(type: VmiOrderType, accountId: string): Promise<SessionSettings | undefined> {
    const remembered = this.remembered.get(type);
    if (remembered) return remembered;
    const settings = await this.retrieveVmiTransactionSettings(accountId);
    if (!settings) return undefined;
    const { jobName, poNumber, employeeNumber, notes } = settings;
    return {
      jobNumber: jobName ?? '',
      poNumber: poNumber ?? '',
      employeeNumber: employeeNumber ?? '',
      notes: notes ?? '',
    };
  }

  /** For all accounts. */
  saveTransactionSettingsForSession(type: VmiOrderType, formData: VmiAccountFormData): void {
    const { jobNumber, poNumber, employeeNumber, notes } = formData;
    this.remembered.set(type, { jobNumber, poNumber, employeeNumber, notes });
  }

  /** The account's own values, for the next form of every kind: it no longer begins with what was entered last. */
  async saveDefaultSettings(settings: VmiTransactionSettings): Promise<void> {
    const takeIn = async () => {
      this.remembered.clear();
      await this.cache.keepVmiTransactionSettings(settings).catch(logFault);
    };
    await this.requests.saveVmiTransactionSettings(settings, () => {
      void takeIn();
      void this.messages.savedLate('VMI Default Settings');
    });
    await takeIn();
  }

  // Before the connection is lost

  /** Renews what working without a connection needs. */
  async prepareForOffline(): Promise<void> {
    await this.cacheVmiTransactionSettings().catch(logFault);
    await this.drafts.retrieve();
  }

  /** The default values of every account, or none of them. */
  private async cacheVmiTransactionSettings(): Promise<void> {
    const accounts = this.generalData.getPermissibleVmiAccounts();
    const found: (VmiTransactionSettings | null)[] = [];
    let next = 0;
    const readOneByOne = async () => {
      for (let at; (at = next++) < accounts.length;)
        found[at] = await this.requests.retrieveVmiTransactionSettings(accounts[at].Id);
    };
    await Promise.all(Array.from({ length: SETTINGS_AT_ONCE }, readOneByOne));
    if (accounts.length) await this.cache.saveVmiTransactionSettings(found.filter((settings) => settings !== null));
  }
}
