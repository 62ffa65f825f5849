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
import { injectPageStack } from '../../../services/page-stack';
import { BuildQuoteFooterComponent } from '../build-quote-footer.component';
import type { QuoteListFilter } from '../quote-filters';
import { QuoteRequests } from '../quote-requests';

/** What the branch has offered to the accounts of the user. */
@Component({
  selector: 'page-quote-list',
  imports: [
    AmountPipe,
    BuildQuoteFooterComponent,
    DatePipe,
    IonIcon,
    ListPageComponent,
    ListRowDirective,
    LongListComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page headerText="Quotes" [list]="quotes" (filterButtonClick)="openFilterModal()">
      <long-list [list]="quotes" things="Quotes">
        <button type="button" class="row" *listRow="let quote of quotes.rows()" (click)="goToQuoteDetails(quote.id)">
          <span class="text">
            <strong>{{ quote.srNumber }}</strong>
            <span class="detail">Acct: {{ quote.custAcctNumForDisplay }}</span>
          </span>
          <span class="end">
            <span>{{ quote.quoteDate | date: 'MM/dd/yyyy' }}</span>
            <strong>{{ quote.quoteTotal | amount }}</strong>
          </span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
    <build-quote-footer />
  `,
})
export class QuoteListPage {
  private readonly events = injectEvents();
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack();

  protected readonly quotes = new FilteredList(
    async ({ page }, filter: QuoteListFilter) => ({
      rows: await this.requests.getQuoteList(page, filter),
      isEndless: true,
    }),
    { none: { sortDir: 'DESC' } },
    (quote) => quote.id,
  );

  constructor() {
    beginWithTab(TabOption.Quotes, this.quotes);
    void this.quotes.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quotes');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.quotes.filter(), filterHeader: 'Filter Quotes' };
    await this.quotes.apply(await this.stack.openModal('QuoteFilterPage', params));
  }

  protected goToQuoteDetails(salesQuoteId: string): void {
    void this.stack.open('QuoteDetailsPage', { salesQuoteId });
  }
}
