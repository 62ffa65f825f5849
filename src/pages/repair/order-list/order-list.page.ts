/*
 * Shows the orders made from repair offers as one filterable list. The list object holds the rows
 * as well as the filter in force, so the template, the filter modal and the reload after a changed
 * order all go through it. Reading starts in the constructor, and a chosen row hands its order's
 * id to the detail page.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { ofLastMonths } from '../../orders/order-list-filter';
import type { OrderListFilter } from '../../orders/order-list-filter';
import { sortOrdersByDate } from '../../orders/order-list-item';
import { OrderRowComponent } from '../../orders/order-row.component';
import { RepairRequests } from '../repair-requests';

/**
 * Used twice below: as it stands for the list without a filter, and as the base from which the
 * first filter is spread.
 */
const everything: OrderListFilter = { sortDirection: 'DESC', sourceFilter: '' };

/** What was ordered of the offers for repairs. */
@Component({
  selector: 'page-repair-warranty-order-list',
  imports: [ListPageComponent, ListRowDirective, LongListComponent, OrderRowComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page caption="Repair/Warranty" headerText="Orders" [list]="orders" (filterButtonClick)="openFilterModal()">
      <long-list [list]="orders" things="Orders">
        <order-row *listRow="let order of orders.rows()" [order]="order" (chosen)="goToOrderDetails(order.id)" />
      </long-list>
    </list-page>
  `,
})
export class RepairWarrantyOrderListPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  /**
   * The page number is ignored because one answer brings all the rows, and `isLast: true` tells
   * the list that no page follows. Sorting happens here, in the direction of the very filter that
   * was sent with the request.
   */
  protected readonly orders = new FilteredList(
    async (_, filter: OrderListFilter) => ({
      rows: sortOrdersByDate(await this.requests.getRepairOrders(filter), filter.sortDirection),
      isLast: true,
    }),
    {
      none: everything,
      // Asynchronous because the default account has to be awaited. `account` stands last so that
      // it wins over a field of that name from the spread.
      first: async () => ({ ...ofLastMonths(everything), account: await this.generalData.getDefaultAccount() }),
    },
    (order) => order.id,
  );

  constructor() {
    void this.orders.begin();
    this.events.on('webOrder:changed', () => void this.orders.reload());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Repair Warranty Order List');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.orders.filter() };
    // The modal's result goes to `apply` as it comes, so what a missing result means is decided by
    // the list and not here.
    await this.orders.apply(await this.stack.openModal('OrderFilterPage', params));
  }

  protected goToOrderDetails(id: string): void {
    void this.stack.open('WebOrderDetailPage', { order: { id }, repairWarranty: true });
  }
}
