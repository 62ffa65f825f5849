/*
 * Fetches the shared lists that can still be given to a limited user and has the search component
 * show and tick them. The ticked results are turned into entries, with which the page closes.
 * Adding them to the user's selection is left to the page that opened this one.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { SelectedListEntry } from '../portal-user';
import { UserRequests } from '../user-requests';
import type { AccessSearchResult } from '../user-requests';
import { UserAccessSearchComponent } from './user-access-search.component';

/** Offers shared lists that a limited user doesn't have yet; closes with those chosen. */
@Component({
  selector: 'page-user-access-lists-search',
  imports: [UserAccessSearchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<user-access-search
    things="Lists"
    placeholder="Filter by list name"
    [search]="search"
    (added)="add($event)"
  />`,
})
export class UserAccessListsSearchPage {
  declare readonly closesWith: SelectedListEntry[];
  /** What the user has already. */
  readonly selected = input.required<SelectedListEntry[]>();

  private readonly requests = inject(UserRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  /**
   * Reads the selection when called, not when the page is built, as a required input has no value
   * yet at that time.
   */
  protected search = () => this.requests.getListsForSearchLimitedUser(this.selected().map((entry) => entry.Catalog__c));

  /**
   * Keeps the name beside the id, since the opening page labels its rows from `Catalog__r`.
   */
  protected add(added: AccessSearchResult[]): void {
    void this.stack.close(
      added.map(({ identifier, text }) => ({ Catalog__c: identifier, Catalog__r: { Catalog_Name__c: text } })),
    );
  }
}
