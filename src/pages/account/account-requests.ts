import { Injectable, inject } from '@angular/core';
import { Address } from '../../models/address';
import type { Account, Cart, GeneralData, SObject } from '../../models/general-data';
import { JsonUtil } from '../../models/json-util';
import { BackendClient } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { sentOnce } from '../../services/lost-reply';
import { ActiveCart } from '../cart/active-cart';

/** A saved address as the user fills it in, in the order in which it is sent. */
interface SavedAddress {
  nickname: string;
  address1: string;
  address2: string;
  city: string;
  state: string;
  zip: string;
  billing: boolean;
  defaultBilling: boolean;
  shipping: boolean;
  defaultShipping: boolean;
}

export type AddressChange = 'added' | 'changed' | 'removed';

export interface Profile {
  firstName?: string | null;
  lastName?: string | null;
  email?: string | null;
  phone?: string | null;
  fax?: string | null;
  defaultAccountId: string | null;
}

interface AccountReply {
  currentCart: Cart;
  activeAccount: Account;
}

/** Reads and changes what belongs to the user: the account in use, the profile, the password, saved addresses. */
@Injectable({ providedIn: 'root' })
export class AccountRequests {
  private readonly backend = inject(BackendClient);
  private readonly cart = inject(ActiveCart);
  private readonly generalData = inject(GeneralDataService);

  /** Makes another account the active one; the cart comes along, without what was quoted for the old account. */
  async changeAccount(newAccountId: string): Promise<void> {
    const body = () => ({
      newAccountId,
      activeCartId: this.cart.id,
      websiteId: this.generalData.getWebsite().Id,
    });
    await this.cart.inTurn(async () => {
      await this.cart.find();
      const { currentCart, activeAccount } = await this.cart.send({
        content: ['account', newAccountId],
        send: () => this.backend.apex<AccountReply>('POST', '/Mobile/ChangeAccount', body()),
        find: () => this.findChangedAccount(newAccountId),
      });
      this.generalData.setActiveAccount(activeAccount);
      this.generalData.setActiveCart(currentCart);
    });
    void this.cart.refreshLines();
  }

  private async findChangedAccount(id: string): Promise<AccountReply | undefined> {
    const text = await this.backend.apex<string>('GET', '/Mobile/GeneralData');
    const { activeCart, activeAccount } = JsonUtil.parseJson<GeneralData>(text);
    return activeAccount?.Id === id ? { currentCart: activeCart, activeAccount } : undefined;
  }

  /** Gives the problems that the organisation found, each under the name of its field; none if the profile is saved. */
  saveMyProfile(profile: Profile): Promise<Record<string, string>[] | null> {
    const { firstName, lastName, email, phone, fax, defaultAccountId } = profile;
    const body = { firstName, lastName, email, phone, fax, defaultAccountId };
    return this.save('/Mobile/UpdateProfile', body);
  }

  /** Gives what is wrong with the password; nothing if it is saved. */
  changePassword(newPassword: string): Promise<string[] | null> {
    return this.save('/Mobile/ChangePasswordEmail', { newPassword });
  }

  private async save<Problem>(path: string, body: object): Promise<Problem[] | null> {
    const reply = await this.backend.apex<string | Problem[]>('POST', path, body);
    if (reply === 'success') return null;
    return Array.isArray(reply) ? reply : [];
  }

  async getSavedAddresses(): Promise<Address[]> {
    const websiteId = this.generalData.getWebsite().Id;
    const records = await this.backend.apex<SObject[]>('POST', '/Mobile/SavedAddresses', { websiteId });
    return records.map((record) => new Address(record));
  }

  /** Without an id the address is a new one. */
  async addEditSavedAddress(savedAddressId: string | undefined, address: SavedAddress): Promise<void> {
    const body = { savedAddressId, websiteId: this.generalData.getWebsite().Id, ...address };
    await this.changeAddresses(
      () => this.backend.apex('POST', '/Mobile/AddEditSavedAddress', body),
      (saved) =>
        saved.some((each) => (!savedAddressId || each.checkoutAddressId === savedAddressId) && isSame(each, address)),
    );
  }

  async deleteSavedAddress(id: string): Promise<void> {
    await this.changeAddresses(
      () => this.backend.apex('POST', '/Mobile/DeleteSavedAddress', { deleteSavedAddressId: id }),
      (saved) => !saved.some((each) => each.checkoutAddressId === id),
    );
  }

  private readonly sendOnce = sentOnce();

  private async changeAddresses(change: () => Promise<unknown>, isDone: (saved: Address[]) => boolean): Promise<void> {
    await this.sendOnce(change, async () => isDone(await this.getSavedAddresses()) || undefined);
  }
}

function isSame(saved: Address, entered: SavedAddress): boolean {
  const pairs: [unknown, unknown][] = [
    [saved.nickname, entered.nickname],
    [saved.addressLine1, entered.address1],
    [saved.addressLine2, entered.address2],
    [saved.city, entered.city],
    [saved.state, entered.state],
    [saved.zip, entered.zip],
    [saved.isBilling, entered.billing],
    [saved.defaultBilling, entered.defaultBilling],
    [saved.isShipping, entered.shipping],
    [saved.defaultShipping, entered.defaultShipping],
  ];
  return pairs.every(([kept, typed]) => (kept || '') === (typed || ''));
}
