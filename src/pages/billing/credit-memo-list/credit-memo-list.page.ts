/*
 * Lists credit memos that are fetched page by page through BillingRequests and turned into rows by
 * creditMemoListItem. A FilteredList holds the rows and the filter in force, and the rest of the
 * page works through it. The constructor ties that list to its tab and then starts it. The filter
 * modal is given the current filter, and what it answers goes back into the list.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../../components/amount.pipe';
import { FilteredList, beginWithTab } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import type { CreditMemoListFilter } from '../billing-filters';
import { BillingRequests } from '../billing-requests';
import { creditMemoListItem } from '../credit-memo';
import type { CreditMemoListItem } from '../credit-memo';

/**
 * Sets a sort direction and no restriction. The first filter is a copy with the default account
 * added, so this constant itself stays without an account.
 */
const none: CreditMemoListFilter = { sortDir: 'DESC' };

/** What the customer got back for returned goods. */
@Component({
  selector: 'page-credit-memo-list',
  imports: [AmountPipe, DatePipe, IonIcon, ListPageComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './credit-memo-list.page.html',
})
export class CreditMemoListPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(BillingRequests);
  private readonly stack = injectPageStack();

  protected readonly permissions = this.generalData.getPermissions();
  /**
   * The default account is asked for when first is called, not while the page is being built.
   */
  protected readonly memos = new FilteredList(
    async ({ page }, filter: CreditMemoListFilter) =>
      (await this.requests.getCreditMemosList(page, filter)).map(creditMemoListItem),
    { none, first: async () => ({ ...none, account: await this.generalData.getDefaultAccount() }) },
    (memo) => memo.id,
  );

  constructor() {
    beginWithTab(TabOption.CreditMemos, this.memos);
    void this.memos.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Credit Memos');
  }

  protected async openFilterModal(): Promise<void> {
    // Read before the modal opens, so that the modal starts from the filter the list is using now.
    const currentFilter = this.memos.filter();
    await this.memos.apply(await this.stack.openModal('CreditMemoFilterPage', { currentFilter }));
  }

  protected goToMemoDetails({ id: memoId }: CreditMemoListItem): void {
    // The detail page is told nothing but the id, so a memo without one opens nothing.
    if (memoId) void this.stack.open('CreditMemoDetailPage', { memoId });
  }
}
