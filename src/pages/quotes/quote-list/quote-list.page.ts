/*
 * Lists the quotes page by page and opens the one the user picks. A single list object made by
 * filteredQuotes holds the rows and the current filter; the template reads from it, the
 * constructor starts it, and the filter modal changes it. Requests go out through the function
 * given to that object, so the page itself keeps no copy of rows or filter.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { AmountPipe } from '../../../components/amount.pipe';
import { beginWithTab } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { BuildQuoteFooterComponent } from '../build-quote-footer.component';
import { filteredQuotes } from '../filtered-quotes';
import type { QuoteListFilter } from '../quote-filters';
import { QuoteRequests } from '../quote-requests';
import { QuoteRowComponent } from '../quote-row.component';

/** What the branch has offered to the accounts of the user. */
@Component({
  selector: 'page-quote-list',
  imports: [
    AmountPipe,
    BuildQuoteFooterComponent,
    ListPageComponent,
    ListRowDirective,
    LongListComponent,
    QuoteRowComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page headerText="Quotes" [list]="quotes" (filterButtonClick)="openFilterModal()">
      <long-list [list]="quotes" things="Quotes">
        <quote-row
          *listRow="let quote of quotes.rows()"
          [number]="quote.srNumber"
          [account]="quote.custAcctNumForDisplay"
          [date]="quote.quoteDate"
          (chosen)="goToQuoteDetails(quote.id)"
        >
          <strong>{{ quote.quoteTotal | amount }}</strong>
        </quote-row>
      </long-list>
    </list-page>
    <build-quote-footer />
  `,
})
export class QuoteListPage {
  private readonly events = injectEvents();
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack();

  /**
   * The list calls this with the page and the filter it wants. The type on the filter parameter
   * also settles which kind of filter the list holds.
   */
  protected readonly quotes = filteredQuotes((page, filter: QuoteListFilter) =>
    this.requests.getQuoteList(page, filter),
  );

  /**
   * The list is handed to beginWithTab before begin() is called. The promise of begin() is left
   * alone, since a constructor cannot wait for it.
   */
  constructor() {
    beginWithTab(TabOption.Quotes, this.quotes);
    void this.quotes.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quotes');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.quotes.filter(), filterHeader: 'Filter Quotes' };
    // The modal starts from the filter now in use. Whatever it closes with goes straight to
    // apply(); this page does not tell a new filter from a modal that was dismissed.
    await this.quotes.apply(await this.stack.openModal('QuoteFilterPage', params));
  }

  protected goToQuoteDetails(salesQuoteId: string): void {
    void this.stack.open('QuoteDetailsPage', { salesQuoteId });
  }
}
