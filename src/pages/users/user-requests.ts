/*
 * Reads and saves the users of the administrator's company and finds the accounts and lists that a
 * limited user can be given. All requests pass through one private method to the backend. Saving
 * is handed to `Changes` together with functions that send the data and look up whether it
 * arrived, so a lost reply can be settled by reading the user back. An existing user is looked up
 * by id, a new one by e-mail address, as its id isn't known yet.
 */
import { Injectable, inject } from '@angular/core';
import { hasSameMembers } from '../../models/list-util';
import { StringUtil } from '../../models/string-util';
import { ExplainedFailure } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { isNamedAs, isSameContact } from './portal-user';
import type { PortalUser, Role, SelectedAccountEntry, SelectedListEntry, UserContact } from './portal-user';

export interface UserListEntry {
  user: PortalUser;
  adjustedUserName?: string;
}

/**
 * Sort field and direction are kept apart here, as the filter form has a control for each, and are
 * joined only for the request.
 */
export interface UserListFilter {
  status: '' | 'Active' | 'Inactive';
  sortBy: string;
  sortDir: string;
}

/**
 * The reply calls the lists `selectedLists`, whereas the save request calls them
 * `selectedCatalogs`.
 */
interface UserReply {
  user: PortalUser;
  selectedRole: Role;
  approvalUserName?: string;
  selectedAccounts?: SelectedAccountEntry[];
  selectedLists?: SelectedListEntry[];
}

/** An account or a list that can be given to a limited user. */
export interface AccessSearchResult {
  identifier: string;
  /**
   * The text shown in the search. For accounts, `field1` and `field2` become the number and the
   * name of the entry; for lists, this text becomes the name.
   */
  text?: string;
  field1?: string;
  field2?: string;
}

/** For administrators: the users of their company. */
@Injectable({ providedIn: 'root' })
export class UserRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  /**
   * "Username" and "ASC" are sent as `Username_ASC`, and "Active" as `active`. An empty status
   * becomes `undefined`, so no status filter is set.
   */
  getUserManagementList({ status, sortBy, sortDir }: UserListFilter): Promise<UserListEntry[]> {
    return this.list('/Mobile/UserManagementList', {
      websiteId: this.generalData.getWebsite().Id,
      sortBy: `${sortBy}_${sortDir}`,
      statusFilter: status ? status.toLowerCase() : undefined,
    });
  }

  getUserById(userId: string): Promise<UserReply> {
    return this.post('/Mobile/GetUser', { userId });
  }

  /**
   * Saves a user, or creates one without an id. Fails with the problems that the organisation found, if any. `form` is
   * where it was entered.
   */
  async saveCustomerUser(
    form: object,
    user: Pick<PortalUser, 'Contact'> & { Id?: string },
    selectedRole: Role,
    selectedAccounts: SelectedAccountEntry[],
    selectedCatalogs: SelectedListEntry[],
  ): Promise<void> {
    // The related records `Account__r` and `Catalog__r` serve to label entries on the pages, so
    // they are blanked in copies; the caller's entries keep them.
    const body = {
      user,
      selectedRole,
      websiteId: this.generalData.getWebsite().Id,
      selectedAccounts: selectedAccounts.map((entry) => ({ ...entry, Account__r: undefined })),
      selectedCatalogs: selectedCatalogs.map((entry) => ({ ...entry, Catalog__r: undefined })),
    };
    const { Id, Contact } = user;
    // Tells whether a stored user matches what was sent. Entries matter only for a limited user
    // without access to everything: with `Access_Accounts__c` true and `Share_Catalog__c` false,
    // accounts are skipped but lists are compared. Otherwise a difference without effect would
    // make a successful save look failed.
    const isSaved = (saved: UserReply) =>
      saved.selectedRole === selectedRole &&
      isSameContact(saved.user.Contact, Contact, selectedRole) &&
      (selectedRole !== 'Limited' ||
        ((!!Contact.Access_Accounts__c || hasSame('Account__c', saved.selectedAccounts ?? [], selectedAccounts)) &&
          (!!Contact.Share_Catalog__c || hasSame('Catalog__c', saved.selectedLists ?? [], selectedCatalogs))));
    const name = [Contact.FirstName, Contact.LastName].join(' ');
    const change = {
      content: body,
      /** Gives no id: only who looks for a lost reply learns it. */
      send: async () => {
        // Problems arrive in a normal reply, so they must be turned into a failure here. `[{
        // Email: 'Invalid' }, { Phone: 'Too long' }]` becomes two lines, "• Invalid" and "• Too
        // long"; the keys are dropped.
        const problems = await this.post<'success' | Record<string, string>[]>('/Mobile/SaveCustomerUser', body);
        if (problems === 'success') return '';
        const list = problems.flatMap((problem) => Object.values(problem).map((text) => `• ${text}`)).join('\n');
        throw new ExplainedFailure(`Please correct the following errors:\n\n${list}`);
      },
      // The event makes an open list of users reload, and the message tells the administrator
      // whose data was saved.
      late: () => {
        this.events.publish('users:changed:late');
        void this.messages.savedLate(name);
      },
    };
    if (Id) {
      // Gives the id only if the stored user matches in full; an older state counts as not saved.
      const find = async () => (isSaved(await this.getUserById(Id)) ? Id : undefined);
      await this.changes.set({ ...change, about: `user ${Id}`, find });
      return;
    }
    await this.changes.create({
      ...change,
      about: 'new user',
      what: `the user ${name} was saved`,
      // Notes which user, if any, has this e-mail address beforehand, so that `find` doesn't take
      // that one for the new user.
      before: async () => (await this.findUser(Contact))?.Id,
      // Takes a user for the new one only if the id differs from the earlier one and the names
      // match. If `before` is "A" and the address still leads to "A", nothing is found.
      find: async (before) => {
        const found = await this.findUser(Contact);
        return found && found.Id !== before && isNamedAs(found.Contact, Contact) ? found.Id : undefined;
      },
      form,
      // Applies the entered data to the user already created, instead of creating a second one.
      // The contact's id is read from the stored user, as the form's contact may lack it. The
      // nested call has an `Id` and so takes the branch for existing users above.
      amend: async (newId) => {
        const { user: made } = await this.getUserById(newId);
        const changed = { Id: newId, Contact: { ...Contact, Id: made.Contact['Id'] } };
        await this.saveCustomerUser(form, changed, selectedRole, selectedAccounts, selectedCatalogs);
        return newId;
      },
    });
  }

  /**
   * Asks for users of any status, since an inactive one can hold the address too. The comparison
   * ignores case, and the first match wins.
   */
  private async findUser({ Email }: UserContact): Promise<PortalUser | undefined> {
    const users = await this.getUserManagementList({ status: '', sortBy: 'Username', sortDir: 'ASC' });
    return users.find(({ user }) => StringUtil.lowercaseEquals(user.Contact.Email, Email))?.user;
  }

  /** Sends the user an e-mail to choose a new password. */
  resetCustomerUserPassword(userId: string): Promise<unknown> {
    return this.post('/Mobile/ResetUserPassword', { userId });
  }

  /** All accounts that a limited user can be given, except these. */
  getAccountsForSearchLimitedUser(selectedAccounts: string[]): Promise<AccessSearchResult[]> {
    return this.list('/Mobile/GetAccountsForSearch', { selectedAccounts });
  }

  /** All shared lists that a limited user can be given, except these. */
  getListsForSearchLimitedUser(selectedLists: string[]): Promise<AccessSearchResult[]> {
    return this.list('/Mobile/GetListsForSearch', { selectedLists });
  }

  /**
   * Turns a `null` reply into an empty array, so callers can go through the rows without a check.
   */
  private async list<Row>(path: string, body: object): Promise<Row[]> {
    return (await this.post<Row[] | null>(path, body)) ?? [];
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}

/**
 * Compares entries by the given key alone, so differences in other fields, such as the blanked
 * related records, don't count.
 */
function hasSame<Key extends string>(key: Key, a: Record<Key, unknown>[], b: Record<Key, unknown>[]): boolean {
  const [idsA, idsB] = [a, b].map((entries) => entries.map((entry) => entry[key]));
  return hasSameMembers(idsA, idsB);
}
