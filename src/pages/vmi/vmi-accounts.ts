import { Injectable, computed, inject } from '@angular/core';
import { AccountSummary } from '../../models/account-summary';
import { StringUtil } from '../../models/string-util';
import { GeneralDataService } from '../../services/organisation/general-data.service';

/** The accounts whose stock is managed, and what may be done there; known without a connection too. */
@Injectable({ providedIn: 'root' })
export class VmiAccounts {
  private readonly generalData = inject(GeneralDataService);

  readonly all = computed(() => this.generalData.getPermissibleVmiAccounts());

  /** The account that kept work names by its number; none if the user may no longer act for it. */
  withNumber(number: string): AccountSummary | undefined {
    const account = this.all().find((each) => StringUtil.lowercaseEqualsTrim(each.PC_Account_Number__c, number));
    return account && new AccountSummary(account);
  }

  /** The same by the id of its record. */
  withId(id: string): AccountSummary | undefined {
    const account = this.all().find((each) => each.Id === id);
    return account && new AccountSummary(account);
  }

  /** The number as users know it, of which tools only hold the one for requests. */
  shownNumber(number: string | undefined): string | undefined {
    return (number && this.withNumber(number)?.accountNumberForDisplay) || number;
  }

  permissionsOf({ pcAccountNumber }: AccountSummary) {
    return this.generalData.getVmiAccountsFull()?.find(({ AccountNumber }) => AccountNumber === pcAccountNumber);
  }
}

export const accountText = (account?: AccountSummary) =>
  account ? `${account.accountNumberForDisplay ?? ''} - ${account.accountName ?? ''}` : '';
