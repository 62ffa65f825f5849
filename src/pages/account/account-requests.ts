import { Injectable, inject } from '@angular/core';
import { Address } from '../../models/address';
import type { Account, Cart, GeneralData, SObject } from '../../models/general-data';
import { JsonUtil } from '../../models/json-util';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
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
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  /** Makes another account the active one; the cart comes along, without what was quoted for the old account. */
  async changeAccount(newAccountId: string): Promise<void> {
    await this.cart.set<AccountReply>({
      cartId: undefined,
      content: ['account', newAccountId],
      send: (activeCartId) => {
        const body = { newAccountId, activeCartId, websiteId: this.generalData.getWebsite().Id };
        return this.backend.apex('POST', '/Mobile/ChangeAccount', body);
      },
      find: () => this.findChangedAccount(newAccountId),
      take: ({ activeAccount, currentCart }) => {
        this.generalData.setActiveAccount(activeAccount);
        this.generalData.setActiveCart(currentCart);
      },
      late: ({ activeAccount: { Account_Name__c: name, Account_Number_for_Display__c: number } }) => {
        const message = `Your account has been changed after all. It is now ${name ?? number ?? 'another one'}.`;
        void this.messages.alert({ message });
      },
    });
    void this.cart.getCurrentCartLines();
  }

  private async findChangedAccount(id: string): Promise<AccountReply | undefined> {
    const text = await this.backend.apex<string>('GET', '/Mobile/GeneralData');
    const { activeCart, activeAccount } = JsonUtil.parseJson<GeneralData>(text);
    return activeAccount?.Id === id ? { currentCart: activeCart, activeAccount } : undefined;
  }

  /** Gives the problems that the organisation found, each under the name of its field; none if the profile is saved. */
  async saveMyProfile(profile: Profile): Promise<Record<string, string>[] | null> {
    const { firstName, lastName, email, phone, fax, defaultAccountId } = profile;
    const body = { firstName, lastName, email, phone, fax, defaultAccountId };
    const reply = await this.changes.set<Reply<Record<string, string>>>({
      about: 'profile',
      content: body,
      send: () => this.backend.apex('POST', '/Mobile/UpdateProfile', body),
      find: async () => {
        const saved = await this.generalData.getMyProfileData();
        const pairs: [unknown, unknown][] = [
          [saved.firstName, firstName],
          [saved.lastName, lastName],
          [saved.email, email],
          [saved.phoneNumber, phone],
          [saved.fax, fax],
          [saved.defaultAccountId, defaultAccountId],
        ];
        return areSame(pairs) ? 'success' : undefined;
      },
    });
    return problemsOf(reply);
  }

  /** Gives what is wrong with the password; nothing if it is saved. */
  async changePassword(newPassword: string): Promise<string[] | null> {
    const reply = await this.changes.set<Reply<string>>({
      about: 'password',
      content: '', // nobody is to keep it
      send: () => this.backend.apex('POST', '/Mobile/ChangePasswordEmail', { newPassword }),
      find: async () => undefined, // nobody can tell, but another one waits until a late one has arrived
    });
    return problemsOf(reply);
  }

  async getSavedAddresses(): Promise<Address[]> {
    const websiteId = this.generalData.getWebsite().Id;
    const records = await this.backend.apex<SObject[] | null>('POST', '/Mobile/SavedAddresses', { websiteId });
    return (records ?? []).map((record) => new Address(record));
  }

  /** Without an id the address is a new one. `form` is where it was entered. */
  async addEditSavedAddress(form: object, savedAddressId: string | undefined, address: SavedAddress): Promise<void> {
    const body = { savedAddressId, websiteId: this.generalData.getWebsite().Id, ...address };
    const idsOfSame = async () => {
      const saved = await this.getSavedAddresses();
      return saved.filter((each) => isSame(each, address)).map((each) => each.checkoutAddressId);
    };
    const change = {
      content: body,
      /** Gives no id: only who looks for a lost reply learns it. */
      send: async () => {
        await this.backend.apex('POST', '/Mobile/AddEditSavedAddress', body);
        return '';
      },
      late: () => {
        this.tellLate();
        void this.messages.savedLate(address.nickname);
      },
    };
    if (savedAddressId) {
      const find = async () => ((await idsOfSame()).includes(savedAddressId) ? '' : undefined);
      await this.changes.set({ ...change, about: `address ${savedAddressId}`, find });
      return;
    }
    await this.changes.create({
      ...change,
      about: 'new address',
      what: `the address “${address.nickname}” was saved`,
      before: idsOfSame,
      find: async (before) => (await idsOfSame()).find((id) => !before.includes(id)) ?? undefined,
      form,
      amend: async (id) => {
        await this.addEditSavedAddress(form, id, address);
        return id;
      },
    });
  }

  async deleteSavedAddress(id: string): Promise<void> {
    await this.changes.set<unknown>({
      about: `address ${id}`,
      content: 'removed',
      send: () => this.backend.apex('POST', '/Mobile/DeleteSavedAddress', { deleteSavedAddressId: id }),
      find: async () => !(await this.getSavedAddresses()).some((each) => each.checkoutAddressId === id) || undefined,
      canBeDoneByOthers: true,
      late: this.tellLate,
    });
  }

  private readonly tellLate = () => this.events.publish('addresses:changed:late');
}

/** "success", or what is wrong. */
type Reply<Problem> = string | Problem[];

function problemsOf<Problem>(reply: Reply<Problem>): Problem[] | null {
  if (reply === 'success') return null;
  return Array.isArray(reply) ? reply : [];
}

function isSame(saved: Address, entered: SavedAddress): boolean {
  return areSame([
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
  ]);
}

/** Whether what was saved is what was entered, but for blanks around it and ways to say nothing. */
function areSame(pairs: [saved: unknown, entered: unknown][]): boolean {
  const plain = (value: unknown) => (typeof value === 'string' ? value.trim() : value) || '';
  return pairs.every(([saved, entered]) => plain(saved) === plain(entered));
}
