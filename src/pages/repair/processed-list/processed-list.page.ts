/*
 * Lists the repair quotes that have been answered, each with its status, and opens the one that
 * the user chooses. Rows and filter live in the list object from `filteredQuotes`, which calls
 * back into this page for each page of quotes and for the default account. The constructor starts
 * the first read and subscribes to changed orders, so the list is read again after them.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { filteredQuotes } from '../../quotes/filtered-quotes';
import type { QuoteListFilter } from '../../quotes/quote-filters';
import { QuoteRowComponent } from '../../quotes/quote-row.component';
import { RepairRequests } from '../repair-requests';

/** What the branch has offered for repairs. */
@Component({
  selector: 'page-repair-warranty-processed-quote-list',
  imports: [ListPageComponent, ListRowDirective, LongListComponent, QuoteRowComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      caption="Repair/Warranty"
      headerText="Processed Quotes"
      [list]="quotes"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list [list]="quotes" things="Quotes">
        <quote-row
          *listRow="let quote of quotes.rows()"
          [number]="quote.srNumber"
          [account]="quote.custAcctNumForDisplay"
          [date]="quote.quoteDate"
          (chosen)="goToQuoteDetails(quote.id)"
        >
          <span class="status">{{ quote.status }}</span>
        </quote-row>
      </long-list>
    </list-page>
  `,
})
export class RepairWarrantyProcessedQuoteListPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  /**
   * The annotated filter type ties this list to the filter of processed quotes; the pending
   * requests have a type and a modal of their own. Neither function runs while the field is being
   * set up.
   */
  protected readonly quotes = filteredQuotes(
    (page, filter: QuoteListFilter) => this.requests.getProcessedRepairQuoteList(page, filter),
    () => this.generalData.getDefaultAccount(),
  );

  constructor() {
    // Ordering from a quote can change the status shown in its row, so the rows are read again
    // instead of being patched one by one.
    this.events.on('webOrder:changed', () => void this.quotes.reload());
    void this.quotes.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyProcessedQuoteList');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.quotes.filter(), filterHeader: 'Filter Processed' };
    // The list's own `apply` receives the result, so filter and rows are changed in one place and
    // this page keeps no copy of the filter.
    await this.quotes.apply(await this.stack.openModal('QuoteFilterPage', params));
  }

  /**
   * Passes the quote's `id`, which the detail page uses for loading; the `srNumber` in the row is
   * there for display.
   */
  protected goToQuoteDetails(quoteId: string): void {
    void this.stack.open('RepairWarrantyProcessedQuoteDetailPage', { quoteId });
  }
}
