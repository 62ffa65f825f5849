/*
 * Lists the repair requests that still wait for a quote, read page by page. The list object made
 * by `filteredQuotes` keeps the rows and the filter; this page supplies the call that reads a page
 * and the one that finds the default account. A newly submitted request makes the list reload, and
 * a chosen row opens its detail page.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { filteredQuotes } from '../../quotes/filtered-quotes';
import type { QuoteRequestListFilter } from '../../quotes/quote-filters';
import { QuoteRowComponent } from '../../quotes/quote-row.component';
import { RepairRequests } from '../repair-requests';

/** The requests that wait for their quote. */
@Component({
  selector: 'page-repair-warranty-pending-quote-list',
  imports: [ListPageComponent, ListRowDirective, LongListComponent, QuoteRowComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      caption="Repair/Warranty"
      headerText="Pending Quotes"
      [list]="quoteRequests"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list [list]="quoteRequests" things="Quote Requests">
        <quote-row
          *listRow="let request of quoteRequests.rows()"
          [number]="request.referenceId"
          [account]="request.custAcctNumForDisplay"
          [date]="request.createdDate"
          (chosen)="goToQuoteDetails(request.id)"
        >
          <span class="status">Pending</span>
        </quote-row>
      </long-list>
    </list-page>
  `,
})
export class RepairWarrantyPendingQuoteListPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  /**
   * Both arguments are functions, so setting up the field reads nothing yet. The page number is
   * passed on to the backend call, and it has to be, or each further page would bring the same
   * rows again.
   */
  protected readonly quoteRequests = filteredQuotes(
    (page, filter: QuoteRequestListFilter) => this.requests.getPendingRepairQuoteList(page, filter),
    () => this.generalData.getDefaultAccount(),
  );

  constructor() {
    // A request can be submitted while this page still lies on the stack, and its row would be
    // missing here without a new read.
    this.events.on('quoteRequest:submitted', () => void this.quoteRequests.reload());
    void this.quoteRequests.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyPendingQuoteList');
  }

  protected async openFilterModal(): Promise<void> {
    // The filter is read at the moment of opening, so the modal starts from what the list is using
    // now.
    const params = { currentFilter: this.quoteRequests.filter(), filterHeader: 'Filter Pending' };
    await this.quoteRequests.apply(await this.stack.openModal('QuoteRequestFilterPage', params));
  }

  /**
   * The key has to be `quoteId`, the name of the detail page's required input. Its value is the
   * request's `id`, not the `referenceId` that the row shows.
   */
  protected goToQuoteDetails(quoteId: string): void {
    void this.stack.open('RepairWarrantyPendingQuoteDetailPage', { quoteId });
  }
}
