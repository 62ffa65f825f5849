import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { FilteredList, beginWithTab } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/page-stack';
import { BuildQuoteFooterComponent } from '../build-quote-footer.component';
import type { QuoteRequestListFilter } from '../quote-filters';
import { QuoteRequests } from '../quote-requests';

/** What has been asked of the branch for the accounts of the user. */
@Component({
  selector: 'page-quote-request-list',
  imports: [BuildQuoteFooterComponent, DatePipe, IonIcon, ListPageComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page headerText="Request for Quotes" [list]="quoteRequests" (filterButtonClick)="openFilterModal()">
      <long-list [list]="quoteRequests" things="Quotes">
        <button
          type="button"
          class="row"
          *listRow="let request of quoteRequests.rows()"
          (click)="goToQuoteDetails(request.id)"
        >
          <span class="text">
            <strong>{{ request.referenceId }}</strong>
            <span class="detail">Acct: {{ request.custAcctNumForDisplay }}</span>
          </span>
          <span class="end">
            <span>{{ request.createdDate | date: 'MM/dd/yyyy' }}</span>
            <span class="detail">Items: {{ request.itemsCount }}</span>
          </span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
    <build-quote-footer />
  `,
})
export class QuoteRequestListPage {
  private readonly events = injectEvents();
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack();

  protected readonly quoteRequests = new FilteredList(
    async ({ page }, filter: QuoteRequestListFilter) => ({
      rows: await this.requests.getQuoteRequestList(page, filter),
      isEndless: true,
    }),
    { none: { sortDir: 'DESC' } },
    (request) => request.id,
  );

  constructor() {
    beginWithTab(TabOption.RequestedQuotes, this.quoteRequests);
    this.events.on('quoteRequest:submitted', () => void this.quoteRequests.reload());
    void this.quoteRequests.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Requests');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.quoteRequests.filter(), filterHeader: 'Filter Requests' };
    await this.quoteRequests.apply(await this.stack.openModal('QuoteRequestFilterPage', params));
  }

  protected goToQuoteDetails(quoteRequestId: string): void {
    void this.stack.open('QuoteRequestDetailsPage', { quoteRequestId });
  }
}
