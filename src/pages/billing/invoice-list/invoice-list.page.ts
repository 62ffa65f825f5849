/*
 * Lists invoices that are fetched page by page through BillingRequests and mapped by
 * salesOrderItem, the mapping used for orders. A FilteredList holds the rows and the filter in
 * force; the constructor ties it to the invoices tab and then starts it. The filter modal receives
 * the current filter and its answer is applied to the list. Opening an invoice hands its row to
 * the sales order's detail page.
 */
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
import { salesOrderItem } from '../../orders/order-list-item';
import type { OrderListItem } from '../../orders/order-list-item';
import type { InvoiceListFilter } from '../billing-filters';
import { BillingRequests } from '../billing-requests';

/**
 * Sets a sort direction and leaves approval open. The first filter is a copy with the default
 * account added, so no account is ever stored here.
 */
const none: InvoiceListFilter = { sortDir: 'DESC', approvedFilter: '' };

/** What the customer was billed. Each invoice is a sales order and opens as one. */
@Component({
  selector: 'page-invoice-list',
  imports: [AmountPipe, IonIcon, ListPageComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './invoice-list.page.html',
})
export class InvoiceListPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(BillingRequests);
  private readonly stack = injectPageStack();

  protected readonly permissions = this.generalData.getPermissions();
  /**
   * The function given first fetches one page for a filter, and the last one names each row by its
   * invoice's id.
   */
  protected readonly invoices = new FilteredList(
    async ({ page }, filter: InvoiceListFilter) =>
      (await this.requests.getInvoicesList(page, filter)).map(salesOrderItem),
    { none, first: async () => ({ ...none, account: await this.generalData.getDefaultAccount() }) },
    (invoice) => invoice.id,
  );

  constructor() {
    beginWithTab(TabOption.Invoices, this.invoices);
    void this.invoices.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Invoices');
  }

  protected async openFilterModal(): Promise<void> {
    // Read before the modal opens, so that the form can start from what the list shows now.
    const currentFilter = this.invoices.filter();
    await this.invoices.apply(await this.stack.openModal('InvoiceFilterPage', { currentFilter }));
  }

  /**
   * Passes the whole row and not just an id, so the detail page receives what salesOrderItem made
   * of the record.
   */
  protected goToInvoiceDetails(order: OrderListItem): void {
    void this.stack.open('SalesOrderDetailPage', { order });
  }
}
