import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { wholeList } from '../../../components/long-list/paged-list';
import { SearchPickerComponent } from '../../../components/search-picker/search-picker.component';
import { injectPageStack } from '../../../services/page-stack';
import type { SelectedListEntry } from '../portal-user';
import { UserRequests } from '../user-requests';
import type { AccessSearchResult } from '../user-requests';

/** Adds to the lists of a limited user; closes with those added. */
@Component({
  selector: 'page-user-access-lists-search',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <search-picker
      headerText="Add Lists for this User"
      things="Lists"
      placeholder="Filter by list name"
      action="Add Selected Lists"
      [list]="results"
      [textsOf]="textsOf"
      [(ticked)]="ticked"
      (done)="addSelected()"
    />
  `,
})
export class UserAccessListsSearchPage implements OnInit {
  declare readonly closesWith: SelectedListEntry[];
  /** What the user has already, which is not offered again. */
  readonly selected = input.required<SelectedListEntry[]>();

  private readonly requests = inject(UserRequests);
  private readonly stack = injectPageStack<this['closesWith']>();
  protected readonly ticked = signal<ReadonlySet<AccessSearchResult>>(new Set());
  protected readonly results = wholeList(() =>
    this.requests.getListsForSearchLimitedUser(this.selected().map((entry) => entry.Catalog__c)),
  );

  ngOnInit(): void {
    void this.results.start();
  }

  protected textsOf = ({ text }: AccessSearchResult) => [text];

  protected addSelected(): void {
    const added = this.results.rows().filter((result) => this.ticked().has(result));
    void this.stack.close(
      added.map(({ identifier, text }) => ({ Catalog__c: identifier, Catalog__r: { Catalog_Name__c: text } })),
    );
  }
}
