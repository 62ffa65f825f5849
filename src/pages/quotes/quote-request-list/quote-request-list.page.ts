/*
 * Lists the submitted quote requests page by page and opens the one the user picks. One list
 * object made by filteredQuotes holds rows and filter, and three things act on it: the first load
 * in the constructor, the answer of the filter modal, and the event that a new request has been
 * submitted. The page keeps no rows of its own, so the template follows that object alone.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { beginWithTab } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { BuildQuoteFooterComponent } from '../build-quote-footer.component';
import { filteredQuotes } from '../filtered-quotes';
import type { QuoteRequestListFilter } from '../quote-filters';
import { QuoteRequests } from '../quote-requests';
import { QuoteRowComponent } from '../quote-row.component';

/** What has been asked of the branch for the accounts of the user. */
@Component({
  selector: 'page-quote-request-list',
  imports: [BuildQuoteFooterComponent, ListPageComponent, ListRowDirective, LongListComponent, QuoteRowComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page headerText="Request for Quotes" [list]="quoteRequests" (filterButtonClick)="openFilterModal()">
      <long-list [list]="quoteRequests" things="Quotes">
        <quote-row
          *listRow="let request of quoteRequests.rows()"
          [number]="request.referenceId"
          [account]="request.custAcctNumForDisplay"
          [date]="request.createdDate"
          (chosen)="goToQuoteDetails(request.id)"
        >
          <span class="detail">Items: {{ request.itemsCount }}</span>
        </quote-row>
      </long-list>
    </list-page>
    <build-quote-footer />
  `,
})
export class QuoteRequestListPage {
  private readonly events = injectEvents();
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack();

  /**
   * The list decides when to call this and for which page; the parameter's type fixes the kind of
   * filter it works with.
   */
  protected readonly quoteRequests = filteredQuotes((page, filter: QuoteRequestListFilter) =>
    this.requests.getQuoteRequestList(page, filter),
  );

  constructor() {
    beginWithTab(TabOption.RequestedQuotes, this.quoteRequests);
    // Lets a request submitted elsewhere in the app turn up here without the user reloading. The
    // listener is set before the first load begins, so a submission during that load is not
    // missed.
    this.events.on('quoteRequest:submitted', () => void this.quoteRequests.reload());
    void this.quoteRequests.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Requests');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.quoteRequests.filter(), filterHeader: 'Filter Requests' };
    // The filter in use is handed to the modal, and its answer goes to apply() unexamined. The
    // modal page serves several lists, which is why the title is sent along.
    await this.quoteRequests.apply(await this.stack.openModal('QuoteRequestFilterPage', params));
  }

  /**
   * The parameter's name must match the input quoteRequestId of the details page.
   */
  protected goToQuoteDetails(quoteRequestId: string): void {
    void this.stack.open('QuoteRequestDetailsPage', { quoteRequestId });
  }
}
