import { Injectable, inject } from '@angular/core';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';

export type AddressType = 'Shipping' | 'Billing';

/** Where it lies is read by `Address`. */
export interface KnownAddress {
  Id?: string;
  /** Of the user's saved ones. */
  Default_Shipping__c?: boolean;
  /** Of the account's own. */
  Is_Default__c?: boolean;
}

export interface SavedRecentlyUsedAddressesResult {
  savedAddresses?: KnownAddress[];
  accountAddresses?: KnownAddress[];
  recentlyUsed?: KnownAddress[];
}

/** The addresses that an order can go to. */
@Injectable({ providedIn: 'root' })
export class ShippingRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);

  /** Those for the active account, or for the one that an order is for. */
  getSavedAndRecentlyUsedAddresses(
    type: AddressType,
    accountId = this.generalData.requireActiveAccount().Id,
  ): Promise<SavedRecentlyUsedAddressesResult> {
    return this.backend.apex('POST', '/Mobile/SavedRecentlyUsedAddresses', {
      type,
      websiteId: this.generalData.getWebsite().Id,
      accountId,
    });
  }

  deleteRecentlyUsedAddress(type: AddressType, addressId: string): Promise<unknown> {
    const websiteId = this.generalData.getWebsite().Id;
    return this.backend.apex('POST', '/Mobile/RecentAddressDelete', { type, websiteId, addressId });
  }
}
