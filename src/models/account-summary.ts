import type { Account } from './general-data';

/** A customer account as filters and pickers show it. */
export class AccountSummary {
  readonly accountNumberForDisplay?: string;
  readonly accountName?: string;
  readonly id?: string;
  /** The number that stock requests send. */
  readonly pcAccountNumber?: string;

  constructor(account: Partial<Account>) {
    this.accountNumberForDisplay = account.Account_Number_for_Display__c;
    this.accountName = account.Account_Name__c;
    this.id = account.Id;
    this.pcAccountNumber = account.PC_Account_Number__c;
  }
}
