/*
 * Shows orders from all sources in one list, which can be filtered or locked to VMI. The list
 * object holds the rows, filter and state, and calls back here to load; each load also brings the
 * names of those who placed web orders, which the filter page offers. The lock must be applied
 * before the list begins, since the first filter builds on it.
 */
import { ChangeDetectionStrategy, Component, OnInit, booleanAttribute, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { FilteredList, beginWithTab } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { ofLastMonths } from '../order-list-filter';
import type { OrderListFilter } from '../order-list-filter';
import { orderSources, sortOrdersByDate } from '../order-list-item';
import type { OrderListItem } from '../order-list-item';
import { OrderRequests } from '../order-requests';
import { OrderRowComponent } from '../order-row.component';

const everything: OrderListFilter = { sortDirection: 'DESC', sourceFilter: '' };

/** The history of all orders, however they came in. */
@Component({
  selector: 'page-order-list',
  imports: [IonIcon, ListPageComponent, ListRowDirective, LongListComponent, OrderRowComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './order-list.page.html',
  styleUrl: './order-list.page.scss',
})
export class OrderListPage implements OnInit {
  /** Shows orders of managed stock only. */
  readonly vmiLock = input(false, { transform: booleanAttribute });

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(OrderRequests);
  private readonly stack = injectPageStack();

  protected readonly sources = orderSources;
  protected readonly legend = Object.values(orderSources);

  /**
   * The first filter is a function, so it is worked out when asked for and sees the lock that is
   * applied later.
   */
  private readonly filters = { none: everything, first: () => this.lastSixMonths() };
  protected readonly orders = new FilteredList(
    (_, filter: OrderListFilter) => this.load(filter),
    this.filters,
    (order) => order.id,
  );

  /** Who has placed web orders; it comes with the first orders. */
  private placedBy?: string[];
  /**
   * The latest loading that the names may have to wait for.
   */
  private begun?: Promise<void>;

  constructor() {
    beginWithTab(TabOption.Orders, this.orders);
    // A changed web order may have another status, so the rows are fetched again.
    this.events.on('webOrder:changed', () => void this.orders.reload());
  }

  ngOnInit(): void {
    // Inputs can't be read earlier than this. Replacing the unrestricted filter keeps the lock
    // even when no other filter is set.
    if (this.vmiLock()) this.filters.none = { ...everything, sourceFilter: 'VMI' };
    this.begun = this.orders.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', this.vmiLock() ? 'VMI Orders' : 'Orders');
    // Coming back to the page is a new attempt after a failed load; rows that did load are kept as
    // they are.
    if (this.orders.state() === 'failed') void this.orders.reload();
  }

  protected async openFilterModal(): Promise<void> {
    const answer = await this.stack.openModal('OrderFilterPage', {
      currentFilter: this.orders.filter(),
      vmiLock: this.vmiLock(),
      // Passed as a function, so the filter page can open without waiting for the names.
      placedByFilterOptions: () => this.getPlacedBy(),
    });
    await this.orders.apply(answer);
  }

  protected openOrderDetail(order: OrderListItem): void {
    // VMI, Vodireve and store orders all open as sales orders.
    void this.stack.open(order.source === 'web-order' ? 'WebOrderDetailPage' : 'SalesOrderDetailPage', { order });
  }

  private async load(filter: OrderListFilter) {
    const { orders, placedBy } = await this.requests.getOrders(filter);
    // A reply without names keeps the former ones. The empty list at the end records that a load
    // succeeded, which tells it apart from undefined.
    this.placedBy = placedBy ?? this.placedBy ?? [];
    // All rows come in one reply, so there is no further page to ask for.
    return { rows: sortOrdersByDate(orders, filter.sortDirection), isLast: true };
  }

  /**
   * Tries a failed list again, then waits for it. Names from an earlier load still serve if this
   * one fails; with no load ever successful it throws, so the caller can tell a failure from an
   * empty list.
   */
  private async getPlacedBy(): Promise<string[]> {
    if (this.orders.state() === 'failed') this.begun = this.orders.reload();
    await this.begun;
    if (!this.placedBy) throw new Error('The orders could not be loaded');
    return ['All', ...this.placedBy];
  }

  private async lastSixMonths(): Promise<OrderListFilter> {
    // Adds the default account to the six months, so a locked list starts with VMI orders of that
    // account and period.
    return { ...ofLastMonths(this.filters.none), account: await this.generalData.getDefaultAccount() };
  }
}
