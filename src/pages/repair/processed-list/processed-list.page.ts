import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { EventBus } from '../../../services/events';
import { GeneralDataService } from '../../../services/general-data.service';
import { injectPageStack } from '../../../services/page-stack';
import type { QuoteListFilter } from '../../quotes/quote-filters';
import { RepairRequests } from '../repair-requests';

/** What the branch has offered for repairs. */
@Component({
  selector: 'page-repair-warranty-processed-quote-list',
  imports: [DatePipe, IonIcon, ListPageComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      caption="Repair/Warranty"
      headerText="Processed Quotes"
      [list]="quotes"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list [list]="quotes" things="Quotes">
        <button type="button" class="row" *listRow="let quote of quotes.rows()" (click)="goToQuoteDetails(quote.id)">
          <span class="text">
            <strong>{{ quote.srNumber }}</strong>
            <span class="detail">Acct: {{ quote.custAcctNumForDisplay }}</span>
          </span>
          <span class="end">
            <span>{{ quote.quoteDate | date: 'MM/dd/yyyy' }}</span>
            <span class="status">{{ quote.status }}</span>
          </span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
  `,
})
export class RepairWarrantyProcessedQuoteListPage {
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  protected readonly quotes = new FilteredList(
    async ({ page }, filter: QuoteListFilter) => ({
      rows: await this.requests.getProcessedRepairQuoteList(page, filter),
      isEndless: true,
    }),
    {
      none: { sortDir: 'DESC' },
      first: async (): Promise<QuoteListFilter> => ({
        sortDir: 'DESC',
        account: await this.generalData.getDefaultAccount(),
      }),
    },
    (quote) => quote.id,
  );

  constructor() {
    void this.quotes.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyProcessedQuoteList');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.quotes.filter(), filterHeader: 'Filter Processed' };
    await this.quotes.apply(await this.stack.openModal('QuoteFilterPage', params));
  }

  protected goToQuoteDetails(quoteId: string): void {
    void this.stack.open('RepairWarrantyProcessedQuoteDetailPage', { quoteId });
  }
}
