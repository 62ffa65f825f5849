/*
 * Lets an administrator choose between all shared lists and a selection of them for one limited
 * user. The access component changes local copies of the inputs, and the search page adds entries
 * to them. "Update" closes the page with both values; storing them is up to the opener.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { SelectedListEntry } from '../portal-user';
import { UserAccessComponent } from './user-access.component';
import type { Access } from './user-access.component';

/** The shared lists that a limited user may use. */
@Component({
  selector: 'page-user-access-lists',
  imports: [UserAccessComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <user-access
      things="Lists"
      [userName]="userName()"
      question="Can this user access all shared lists?"
      [labelOf]="labelOf"
      [(hasAll)]="all"
      [(selected)]="entries"
      (add)="addEntries()"
      (update)="stack.close({ hasAll: all(), selected: entries() })"
    />
  `,
})
export class UserAccessListsPage {
  declare readonly closesWith: Access<SelectedListEntry>;
  readonly userName = input.required<string>();
  readonly hasAll = input.required<boolean>();
  readonly selected = input.required<SelectedListEntry[]>();

  protected readonly stack = injectPageStack<this['closesWith']>();
  protected readonly all = linkedSignal(() => this.hasAll());
  /**
   * Starts from the input but can be written to, so removing or adding entries doesn't alter the
   * opener's array.
   */
  protected readonly entries = linkedSignal(() => this.selected());

  /**
   * A list without a name gets an empty label, not the text "undefined".
   */
  protected labelOf = ({ Catalog__r: list }: SelectedListEntry) => list?.Catalog_Name__c ?? '';

  protected async addEntries(): Promise<void> {
    const added = await this.stack.open('UserAccessListsSearchPage', { selected: this.entries() });
    // Builds a new array instead of pushing, because a signal tells its readers of a change only
    // when it gets a different value.
    if (added) this.entries.update((entries) => [...entries, ...added]);
  }
}
