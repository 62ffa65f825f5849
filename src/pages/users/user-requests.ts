import { Injectable, inject } from '@angular/core';
import { hasSameMembers } from '../../models/list-util';
import { StringUtil } from '../../models/string-util';
import { BackendClient } from '../../services/backend-client';
import { Changes } from '../../services/changes';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';
import { isSameContact } from './portal-user';
import type { PortalUser, Role, SelectedAccountEntry, SelectedListEntry } from './portal-user';

export interface UserListEntry {
  user: PortalUser;
  adjustedUserName: string;
}

export interface UserListFilter {
  status: '' | 'Active' | 'Inactive';
  sortBy: string;
  sortDir: string;
}

interface UserReply {
  user: PortalUser;
  selectedRole: Role;
  approvalUserName?: string | null;
  selectedAccounts: SelectedAccountEntry[];
  selectedLists: SelectedListEntry[];
}

/** An account or a list that can be given to a limited user. */
export interface AccessSearchResult {
  identifier: string;
  text: string;
  field1?: string;
  field2?: string;
}

type SaveReply = 'success' | Record<string, string>[];

/** For administrators: the users of their company. */
@Injectable({ providedIn: 'root' })
export class UserRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);

  getUserManagementList({ status, sortBy, sortDir }: UserListFilter): Promise<UserListEntry[]> {
    return this.post('/Mobile/UserManagementList', {
      websiteId: this.generalData.getWebsite().Id,
      sortBy: `${sortBy}_${sortDir}`,
      statusFilter: status ? status.toLowerCase() : undefined,
    });
  }

  getUserById(userId: string): Promise<UserReply> {
    return this.post('/Mobile/GetUser', { userId });
  }

  /** Saves a user, or creates one without an id. Gives the problems that the organisation found, if any. */
  async saveCustomerUser(
    user: Pick<PortalUser, 'Contact'> & { Id?: string },
    selectedRole: Role,
    selectedAccounts: SelectedAccountEntry[],
    selectedCatalogs: SelectedListEntry[],
  ): Promise<string[]> {
    const body = {
      user,
      selectedRole,
      websiteId: this.generalData.getWebsite().Id,
      selectedAccounts: selectedAccounts.map((entry) => ({ ...entry, Account__r: undefined })),
      selectedCatalogs: selectedCatalogs.map((entry) => ({ ...entry, Catalog__r: undefined })),
    };
    const { Id, Contact } = user;
    const isSaved = (saved: UserReply) =>
      saved.selectedRole === selectedRole &&
      isSameContact(saved.user.Contact, Contact) &&
      (!!Contact.Access_Accounts__c || hasSame('Account__c', saved.selectedAccounts ?? [], selectedAccounts)) &&
      (!!Contact.Share_Catalog__c || hasSame('Catalog__c', saved.selectedLists ?? [], selectedCatalogs));
    const reply = await this.changes.make<SaveReply, string | undefined>({
      about: Id ? `user ${Id}` : 'new user',
      content: body,
      before: async () => (Id ? undefined : this.findUser(Contact.Email)),
      send: () => this.post('/Mobile/SaveCustomerUser', body),
      find: async (before) => {
        const isDone = Id ? isSaved(await this.getUserById(Id)) : (await this.findUser(Contact.Email)) !== before;
        return isDone ? 'success' : undefined;
      },
      late: () => this.events.publish('users:changed:late'),
    });
    return reply === 'success' ? [] : reply.flatMap((problem) => Object.values(problem));
  }

  private async findUser(email: string | null | undefined): Promise<string | undefined> {
    const users = await this.getUserManagementList({ status: '', sortBy: 'Username', sortDir: 'ASC' });
    return users.find(({ user }) => StringUtil.lowercaseEquals(user.Contact.Email, email))?.user.Id;
  }

  /** Sends the user an e-mail to choose a new password. */
  resetCustomerUserPassword(userId: string): Promise<unknown> {
    return this.post('/Mobile/ResetUserPassword', { userId });
  }

  /** All accounts that a limited user can be given, except these. */
  getAccountsForSearchLimitedUser(selectedAccounts: string[]): Promise<AccessSearchResult[]> {
    return this.post('/Mobile/GetAccountsForSearch', { selectedAccounts });
  }

  /** All shared lists that a limited user can be given, except these. */
  getListsForSearchLimitedUser(selectedLists: string[]): Promise<AccessSearchResult[]> {
    return this.post('/Mobile/GetListsForSearch', { selectedLists });
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}

function hasSame<Key extends string>(key: Key, a: Record<Key, unknown>[], b: Record<Key, unknown>[]): boolean {
  const [idsA, idsB] = [a, b].map((entries) => entries.map((entry) => entry[key]));
  return hasSameMembers(idsA, idsB);
}
