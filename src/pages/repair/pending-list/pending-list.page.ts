import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { injectEvents } from '../../../services/events';
import { GeneralDataService } from '../../../services/general-data.service';
import { injectPageStack } from '../../../services/page-stack';
import type { QuoteRequestListFilter } from '../../quotes/quote-filters';
import { RepairRequests } from '../repair-requests';

/** The requests that wait for their quote. */
@Component({
  selector: 'page-repair-warranty-pending-quote-list',
  imports: [DatePipe, IonIcon, ListPageComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      caption="Repair/Warranty"
      headerText="Pending Quotes"
      [list]="quoteRequests"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list [list]="quoteRequests" things="Quote Requests">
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
            <span class="status">Pending</span>
          </span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
  `,
})
export class RepairWarrantyPendingQuoteListPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  protected readonly quoteRequests = new FilteredList(
    async ({ page }, filter: QuoteRequestListFilter) => ({
      rows: await this.requests.getPendingRepairQuoteList(page, filter),
      isEndless: true,
    }),
    {
      none: { sortDir: 'DESC' },
      first: async (): Promise<QuoteRequestListFilter> => ({
        sortDir: 'DESC',
        account: await this.generalData.getDefaultAccount(),
      }),
    },
    (request) => request.id,
  );

  constructor() {
    this.events.on('quoteRequest:submitted', () => void this.quoteRequests.reload());
    void this.quoteRequests.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyPendingQuoteList');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.quoteRequests.filter(), filterHeader: 'Filter Pending' };
    await this.quoteRequests.apply(await this.stack.openModal('QuoteRequestFilterPage', params));
  }

  protected goToQuoteDetails(quoteId: string): void {
    void this.stack.open('RepairWarrantyPendingQuoteDetailPage', { quoteId });
  }
}
