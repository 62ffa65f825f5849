/*
 * Lets an administrator choose between all accounts and a selection of them for one limited user.
 * The shared access component edits two local signals, and the search page supplies further
 * entries. The opener gets both values as the answer when "Update" closes the page, so until then
 * its own data is untouched.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { SelectedAccountEntry } from '../portal-user';
import { UserAccessComponent } from './user-access.component';
import type { Access } from './user-access.component';

/** The accounts that a limited user may use. */
@Component({
  selector: 'page-user-access-accounts',
  imports: [UserAccessComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <user-access
      things="Accounts"
      [userName]="userName()"
      question="Can this user access all accounts?"
      [labelOf]="labelOf"
      [(hasAll)]="all"
      [(selected)]="entries"
      (add)="addEntries()"
      (update)="stack.close({ hasAll: all(), selected: entries() })"
    />
  `,
})
export class UserAccessAccountsPage {
  declare readonly closesWith: Access<SelectedAccountEntry>;
  readonly userName = input.required<string>();
  readonly hasAll = input.required<boolean>();
  readonly selected = input.required<SelectedAccountEntry[]>();

  protected readonly stack = injectPageStack<this['closesWith']>();
  /**
   * A writable copy of the input: edits stay on this page, and a new input value would replace
   * them.
   */
  protected readonly all = linkedSignal(() => this.hasAll());
  protected readonly entries = linkedSignal(() => this.selected());

  /**
   * Gives, for example, "1001 - Main Store"; a missing number or name leaves its side of the dash
   * empty.
   */
  protected labelOf = ({ Account__r: account }: SelectedAccountEntry) =>
    `${account?.PC_Account_Number__c ?? ''} - ${account?.Account_Name__c ?? ''}`;

  protected async addEntries(): Promise<void> {
    // The current entries go along so that the search can leave them out, which keeps duplicates
    // from being appended below. Without an answer the selection stays as it is.
    const added = await this.stack.open('UserAccessAccountsSearchPage', { selected: this.entries() });
    if (added) this.entries.update((entries) => [...entries, ...added]);
  }
}
