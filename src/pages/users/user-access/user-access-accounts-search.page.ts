/*
 * Fetches the accounts that can still be given to a limited user and has the search component show
 * and tick them. The ticked results come back through `added`, are reshaped into entries and
 * become the answer with which the page stack closes this page. The opening page then merges them
 * into its own selection; this page saves nothing itself.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { SelectedAccountEntry } from '../portal-user';
import { UserRequests } from '../user-requests';
import type { AccessSearchResult } from '../user-requests';
import { UserAccessSearchComponent } from './user-access-search.component';

/** Offers accounts that a limited user doesn't have yet; closes with those chosen. */
@Component({
  selector: 'page-user-access-accounts-search',
  imports: [UserAccessSearchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<user-access-search
    things="Accounts"
    placeholder="Filter by account number or name"
    [search]="search"
    (added)="add($event)"
  />`,
})
export class UserAccessAccountsSearchPage {
  declare readonly closesWith: SelectedAccountEntry[];
  /** What the user has already. */
  readonly selected = input.required<SelectedAccountEntry[]>();

  private readonly requests = inject(UserRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  /**
   * An arrow function, because the search component receives it as a value and calls it later,
   * when `this` would otherwise be lost.
   */
  protected search = () =>
    this.requests.getAccountsForSearchLimitedUser(this.selected().map((entry) => entry.Account__c));

  /**
   * Puts number and name under `Account__r`, where the opening page's label looks for them, so new
   * entries can be shown without another request.
   */
  protected add(added: AccessSearchResult[]): void {
    void this.stack.close(
      added.map(({ identifier, field1, field2 }) => ({
        Account__c: identifier,
        Account__r: { PC_Account_Number__c: field1, Account_Name__c: field2 },
      })),
    );
  }
}
