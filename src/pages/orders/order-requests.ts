import { Injectable, inject } from '@angular/core';
import { read } from '../../models/record-reader';
import { EventBus } from '../../services/events';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import type { QueryResult } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { orderFilterBody } from './order-list-filter';
import type { OrderListFilter } from './order-list-filter';
import { salesOrderItem, webOrderItem } from './order-list-item';
import type { OrderListItem } from './order-list-item';
import type { SalesOrderReply } from './sales-order';
import { statusLook } from './status-look';
import type { WebOrderReply } from './web-order';

/** The organisation turns a filter into queries, which the client then runs. */
interface OrderListQueryResult {
  webOrderQuery: string;
  salesOrderQuery: string;
  /** Who has placed web orders. */
  placedByFilterOptions?: string[];
}

const approvalOf = (webOrderId: string) => `approval of ${webOrderId}`;

/** An order that was withdrawn, or now waits for somebody else, has not been approved. */
function isDecidedSo(status: string | undefined, rejected: boolean): boolean {
  const name = status?.toLowerCase();
  return rejected ? name === 'rejected' : !!name && name !== 'pending approval' && statusLook(name) !== 'error';
}

/** Reads orders, and sends what users do with them. `CartRequests` orders again. */
@Injectable({ providedIn: 'root' })
export class OrderRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);

  /** All orders that the filter leaves, unsorted. */
  async getOrders(filter: OrderListFilter): Promise<{ orders: OrderListItem[]; placedBy?: string[] }> {
    const { webOrderQuery, salesOrderQuery, placedByFilterOptions } = await this.getOrderListQueries(filter);
    const [webOrders, salesOrders] = await Promise.all(
      [webOrderQuery, salesOrderQuery].map((soql) => this.backend.queryAll(soql)),
    );
    const orders = [...webOrders.map(webOrderItem), ...salesOrders.map(salesOrderItem)];
    return { orders, placedBy: placedByFilterOptions };
  }

  getOrderListQueries(filter: OrderListFilter): Promise<OrderListQueryResult> {
    return this.post('/Mobile/OrderListQuery', {
      ...orderFilterBody(filter),
      placedByFilter: filter.placedByFilter ?? null,
      customerId: this.generalData.requireActiveAccount().Customer__c,
    });
  }

  async getOrderStatusFilterOptions(): Promise<string[]> {
    return (await this.post<string[] | null>('/Mobile/OrderStatusList', {})) ?? [];
  }

  getSalesOrderDetail(salesOrderId: string): Promise<SalesOrderReply> {
    return this.post('/Mobile/SalesOrderDetail', { salesOrderId });
  }

  getWebOrderDetail(webOrderId: string): Promise<WebOrderReply> {
    return this.post('/Mobile/WebOrderDetail', { webOrderId });
  }

  getWebOrderPayment(webOrderId: string): Promise<QueryResult> {
    return this.backend.query(
      `SELECT Payment_Type__c FROM Web_Order_Payment__c WHERE Web_Order__c = ${quoted(webOrderId)}`,
    );
  }

  /** Gives false if the order no longer waits, but nothing shows that it was decided like this. */
  approveRejectWebOrder(webOrderId: string, rejected: boolean, approvedRejectedNotes: string): Promise<boolean> {
    const body = { webOrderId, rejected, approvedRejectedNotes };
    return this.changes.set({
      about: approvalOf(webOrderId),
      content: body,
      send: () => this.post('/Mobile/ApproveRejectWebOrder', body).then(() => true),
      find: async () => {
        const { showApproveRejectButtons, webOrder } = await this.getWebOrderDetail(webOrderId);
        return showApproveRejectButtons ? undefined : isDecidedSo(read(webOrder).text('Display_Status__c'), rejected);
      },
      canBeDoneByOthers: true,
      late: () => this.events.publish('webOrder:changed'),
    });
  }

  /** Whether a decision may have arrived though it was not confirmed. */
  mayBeDecided(webOrderId: string): boolean {
    return this.changes.isInDoubt(approvalOf(webOrderId));
  }

  /** Who may approve the web orders of others. */
  async getAvailableApproversForWebOrder(): Promise<{ Id: string; Name: string }[]> {
    return (await this.post<{ Id: string; Name: string }[] | null>('/Mobile/GetAvailableApprovers', {})) ?? [];
  }

  /** If refused, `result` is "failure" and the message is for the user. */
  shareOrder(orderId: string, emailList: string): Promise<{ result?: string; resultMessage?: string }> {
    return this.post('/Mobile/ShareOrder', { orderId, emailList });
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}
