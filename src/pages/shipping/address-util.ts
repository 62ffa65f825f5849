import { Injectable, inject } from '@angular/core';
import { Address } from '../../models/address';
import type { Account } from '../../models/general-data';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ShippingRequests } from './shipping-requests';

/** Finds the address to begin with. */
@Injectable({ providedIn: 'root' })
export class AddressUtil {
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(ShippingRequests);

  /**
   * The branch's address for a pick-up; else the user's default one, or that of the account: the active one, if the
   * order is for no other.
   */
  async getDefaultAddressForCheckout(willCall: boolean, orderedFor?: Account): Promise<Address | null> {
    if (willCall) return this.getBranchAddress();
    const { savedAddresses, accountAddresses } = await this.requests.getSavedAndRecentlyUsedAddresses(
      'Shipping',
      orderedFor?.Id,
    );
    const candidate: object | undefined =
      savedAddresses?.findLast((address) => address['Default_Shipping__c']) ??
      accountAddresses?.findLast((address) => address['Is_Default__c']) ??
      orderedFor ??
      this.generalData.getActiveAccount();
    return candidate ? Address.createNew(candidate) : null;
  }

  getBranchAddress(): Address | null {
    return Address.createNew(this.generalData.getWebsite());
  }
}
