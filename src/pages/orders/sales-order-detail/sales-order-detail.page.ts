/*
 * Loads one sales order and derives from it the items, document actions and two lists of facts
 * that the page shows. `ngOnInit` starts the loading, which fills the `detail` signal; the
 * computed values follow from that signal and are empty until then. Tapping a line hands the
 * loaded detail to the item page, so that page needs no request of its own. Links to web orders
 * and backorders open further pages on the stack by id.
 */
import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { AmountPipe } from '../../../components/amount.pipe';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { accordionItems } from '../../../models/accordion-item';
import type { AccordionItem } from '../../../models/accordion-item';
import { PdfService } from '../../../services/device/pdf.service';
import { openWebAddress } from '../../../services/device/web-address';
import { injectEvents } from '../../../services/events';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BranchContactComponent } from '../branch-contact.component';
import { OrderOptionsComponent } from '../order-options.component';
import { OrderRequests } from '../order-requests';
import { salesOrderDetail } from '../sales-order';
import type { ProofOfDelivery, SalesOrderDetail, SalesOrderLineWrapper } from '../sales-order';

interface OrderAction {
  type: 'Track' | 'Invoice' | 'Sales Register' | 'P.O.D.';
  icon: string;
  open: () => unknown;
}

/** An order as the branch holds it: its items, documents, amounts, and what can be done with it. */
@Component({
  selector: 'page-sales-order-detail',
  imports: [
    AccordionListComponent,
    AmountPipe,
    BranchContactComponent,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    OrderOptionsComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './sales-order-detail.page.html',
  styleUrl: './sales-order-detail.page.scss',
})
export class SalesOrderDetailPage implements OnInit {
  /**
   * A null id is sent as an empty string, so the request is made even then.
   */
  readonly order = input.required<{ id: string | null }>();

  private readonly documents = inject(PdfService);
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(OrderRequests);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly stack = injectPageStack();

  protected readonly permissions = this.generalData.getPermissions();
  /**
   * Stays undefined until loading succeeds. It is set as a whole, which recomputes everything
   * below it.
   */
  protected readonly detail = signal<SalesOrderDetail | undefined>(undefined);
  /**
   * Drops the notes and unwraps the lines: two items with a note between them give two entries.
   * `openLine` takes the wrapper instead, so these entries can't be passed to it.
   */
  protected readonly items = computed(() =>
    (this.detail()?.salesOrderLines ?? []).filter(({ isNote }) => !isNote).map(({ line }) => line),
  );
  protected readonly actions = computed(() => {
    const detail = this.detail();
    return detail ? this.actionsOf(detail) : [];
  });
  protected readonly orderInformation = computed(() => {
    const detail = this.detail();
    return detail ? this.orderInformationOf(detail) : [];
  });
  protected readonly shippingInformation = computed(() => {
    const detail = this.detail();
    return detail ? this.shippingInformationOf(detail) : [];
  });

  /**
   * A required input can't be read in the constructor, since Angular sets it later; the loading
   * has to wait until here.
   */
  ngOnInit(): void {
    void this.load();
  }

  /**
   * Ionic calls this whenever the page has come into view, so returning from an item counts as
   * another view.
   */
  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Order Detail');
  }

  /**
   * The assertion holds as long as lines are offered from a loaded detail; calling this earlier
   * would pass undefined.
   */
  protected openLine(salesOrderItem: SalesOrderLineWrapper): void {
    void this.stack.open('SalesOrderItemDetailPage', { salesOrderItem, salesOrderDetail: this.detail()! });
  }

  private async load(): Promise<void> {
    // Converting the reply is part of the loaded step, so a reply that can't be read fails like a
    // request that didn't succeed. The website supplies the name shown as "Placed By" when no user
    // is recorded.
    const load = async () =>
      salesOrderDetail(await this.requests.getSalesOrderDetail(this.order().id ?? ''), this.generalData.getWebsite());
    const detail = await this.loadOrLeave('Loading order details…', 'There was an error loading the sales order', load);
    // Without a result the signal is left alone, and the computed lists stay empty.
    if (detail) this.detail.set(detail);
  }

  /**
   * Builds the actions in display order: tracking if there is an address, the order's document,
   * then one entry for each proof of delivery. An order with a tracking address and two proofs
   * gets four actions; one with neither still gets its document.
   */
  private actionsOf({ trackingNumberUrl, salesOrder, proofs }: SalesOrderDetail): OrderAction[] {
    // Both names of the document open through this one call. The status picks just the label:
    // exactly "CLSD" gives "Invoice", and another status or none gives "Sales Register".
    const openOrder = () => this.documents.openOrderInvoice(salesOrder.orderId);
    return [
      ...(trackingNumberUrl
        ? [{ type: 'Track', icon: 'zuv-track-shipment', open: () => openWebAddress(trackingNumberUrl) } as const]
        : []),
      { type: salesOrder.orderStatus === 'CLSD' ? 'Invoice' : 'Sales Register', icon: 'zuv-document', open: openOrder },
      ...proofs.map((proof) => ({ type: 'P.O.D.', icon: 'zuv-delivery', open: () => this.openProof(proof) }) as const),
    ];
  }

  /**
   * A file path takes precedence over a record when a proof has both. A proof with neither opens
   * nothing.
   */
  private openProof({ filePath, pod }: ProofOfDelivery): void {
    if (filePath) this.documents.openAwsPod(filePath);
    else if (pod) this.documents.openPod(pod.Id);
  }

  /**
   * The order of the entries is the order of the rows. For linked orders, two sources are
   * combined: the number to show and the id to open. For backorders these have the same name,
   * `backOrderedFrom` in `order` being the number and in `detail` the id, so swapping them would
   * show ids and open by number.
   */
  private orderInformationOf(detail: SalesOrderDetail): AccordionItem[] {
    const { salesOrder: order, webOrderNumber, webOrderId } = detail;
    // Shared by both backorder links; it opens this same kind of page for the other order.
    const openSalesOrder = (id: string) => this.stack.open('SalesOrderDetailPage', { order: { id } });
    return [
      {
        ...linkTo('Web Order', webOrderNumber, webOrderId, (id) =>
          this.stack.open('WebOrderDetailPage', { order: { id } }),
        ),
        condition: webOrderNumber,
      },
      ...accordionItems({
        'Customer PO': order.customerPoNumber,
        'Account #': order.accountNumber,
        'Order Date': order.orderDate,
        'Invoice Date': order.invoiceDate,
      }),
      linkTo('Backorder From', order.backOrderedFrom, detail.backOrderedFrom, openSalesOrder),
      linkTo('Backorder To', order.backOrderedTo, detail.backOrderedTo, openSalesOrder),
      ...accordionItems({ Status: order.orderStatus, 'Tax Exempt': order.taxExempt }),
      { key: 'Job ID', value: order.jobId, condition: this.permissions.showJobs },
      ...accordionItems({
        'Job Name': order.jobName,
        'Placed By': order.placedBy,
        'Inside SP #': order.insideSpNumber,
        'Inside SP Name': order.insideSpName,
        'Outside SP #': order.outsideSpNumber,
        'Outside SP Name': order.outsideSpName,
        Notes: order.notes,
      }),
    ];
  }

  /**
   * The tracking address is itself the target, so a number without an address becomes plain text.
   * The label of the state row is built from the general data, so it can differ from the fixed
   * labels around it.
   */
  private shippingInformationOf({ salesOrder: order, trackingNumberUrl }: SalesOrderDetail): AccordionItem[] {
    return [
      ...accordionItems({
        'Ship Date': order.shipDate,
        'Ship Time': order.shipTime,
        'Service Level': order.serviceLevel,
        'Shipping Method': order.shippingMethod,
        Carrier: order.carrier,
      }),
      linkTo('Tracking #', order.trackingNumber, trackingNumberUrl, openWebAddress),
      ...accordionItems({
        'Ship Address 1': order.shipAddress1,
        'Ship Address 2': order.shipAddress2,
        'Ship City': order.shipCity,
        [`Ship ${this.generalData.getStateLabel()}`]: order.shipState,
        'Ship Zip': order.shipZip,
        'Ship Country': order.shipCountry,
      }),
    ];
  }
}

/** A link, or plain text if there is nothing to open. */
function linkTo<Target extends string>(
  key: string,
  value: string | undefined,
  target: Target | undefined,
  open: (target: Target) => unknown,
): AccordionItem {
  // Both parts are needed for a link, and an empty string counts as missing. Number "123" with id
  // "a" gives a link that opens "a"; "123" without an id gives text.
  return target && value ? { key, value, type: 'link', dest: () => open(target) } : { key, value };
}
