import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { wholeList } from '../../../components/long-list/paged-list';
import { SearchPickerComponent } from '../../../components/search-picker/search-picker.component';
import { injectPageStack } from '../../../services/page-stack';
import type { SelectedAccountEntry } from '../portal-user';
import { UserRequests } from '../user-requests';
import type { AccessSearchResult } from '../user-requests';

/** Adds to the accounts of a limited user; closes with those added. */
@Component({
  selector: 'page-user-access-accounts-search',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <search-picker
      headerText="Add Accounts for this User"
      things="Accounts"
      placeholder="Filter by account number or name"
      action="Add Selected Accounts"
      [list]="results"
      [textsOf]="textsOf"
      [(ticked)]="ticked"
      (done)="addSelected()"
    />
  `,
})
export class UserAccessAccountsSearchPage implements OnInit {
  declare readonly closesWith: SelectedAccountEntry[];
  /** What the user has already, which is not offered again. */
  readonly selected = input.required<SelectedAccountEntry[]>();

  private readonly requests = inject(UserRequests);
  private readonly stack = injectPageStack<this['closesWith']>();
  protected readonly ticked = signal<ReadonlySet<AccessSearchResult>>(new Set());
  protected readonly results = wholeList(() =>
    this.requests.getAccountsForSearchLimitedUser(this.selected().map((entry) => entry.Account__c)),
  );

  ngOnInit(): void {
    void this.results.start();
  }

  protected textsOf = ({ text }: AccessSearchResult) => [text];

  protected addSelected(): void {
    const added = this.results.rows().filter((result) => this.ticked().has(result));
    void this.stack.close(
      added.map(({ identifier, field1, field2 }) => ({
        Account__c: identifier,
        Account__r: { PC_Account_Number__c: field1, Account_Name__c: field2 },
      })),
    );
  }
}
