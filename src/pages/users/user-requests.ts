import { Injectable, inject } from '@angular/core';
import { StringUtil } from '../../models/string-util';
import { BackendClient } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { sentOnce } from '../../services/lost-reply';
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
  private readonly generalData = inject(GeneralDataService);
  private readonly sendOnce = sentOnce();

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
    const reply = await this.sendOnce<SaveReply>(
      () => this.post('/Mobile/SaveCustomerUser', body),
      async () => {
        const saved = await this.findUser(user);
        const isSaved =
          saved?.selectedRole === selectedRole &&
          isSameContact(saved.user.Contact, user.Contact) &&
          isSameSet(saved.selectedAccounts, selectedAccounts, 'Account__c') &&
          isSameSet(saved.selectedLists, selectedCatalogs, 'Catalog__c');
        return isSaved ? 'success' : undefined;
      },
    );
    return reply === 'success' ? [] : reply.flatMap((problem) => Object.values(problem));
  }

  private async findUser({
    Id,
    Contact,
  }: { Id?: string } & Pick<PortalUser, 'Contact'>): Promise<UserReply | undefined> {
    if (Id) return this.getUserById(Id);
    const users = await this.getUserManagementList({ status: '', sortBy: 'Username', sortDir: 'ASC' });
    const found = users.find(({ user }) => StringUtil.lowercaseEquals(user.Contact.Email, Contact.Email));
    return found && this.getUserById(found.user.Id);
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

function isSameSet<Key extends string>(a: Record<Key, unknown>[], b: Record<Key, unknown>[], key: Key): boolean {
  const [idsA, idsB] = [a, b].map((entries) => [...new Set(entries.map((entry) => entry[key]))].sort().join());
  return idsA === idsB;
}
