/*
 * Loads one web order and shows its items and details, and lets the user approve or reject it. The
 * detail signal is the shared state: load fills it at the start, readAgain renews it, and the
 * items and information lists are computed from it. A decision is taken in a modal, after which
 * the order is read again and webOrder:changed is published. The page listens to that event too,
 * so a decision made elsewhere also renews it. Tapping an item passes the loaded order on to the
 * item page, which therefore needs no request for it.
 */
import {
  ChangeDetectionStrategy,
  Component,
  OnInit,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { AmountPipe } from '../../../components/amount.pipe';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { accordionItems } from '../../../models/accordion-item';
import type { AccordionItem } from '../../../models/accordion-item';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectDetailLoader, showAnew } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BranchContactComponent } from '../branch-contact.component';
import { OrderOptionsComponent } from '../order-options.component';
import { OrderRequests } from '../order-requests';
import { injectShipmentTracking } from '../shipment-tracking';
import { statusLook } from '../status-look';
import { getLineItemAckStatus, webOrderDetail } from '../web-order';
import type { WebOrderDetail, WebOrderLine, WebOrderLineWrapper } from '../web-order';

/** An order placed in the portal, with the state of each item; whoever approves such orders does it here. */
@Component({
  selector: 'page-web-order-detail',
  imports: [
    AccordionListComponent,
    ActionListItemComponent,
    AmountPipe,
    BranchContactComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    OrderOptionsComponent,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './web-order-detail.page.html',
  styleUrl: './web-order-detail.page.scss',
})
export class WebOrderDetailPage implements OnInit {
  /**
   * Holds the id in an object, which read looks up anew at each request.
   */
  readonly order = input.required<{ id: string | null }>();
  /** For the order of a repair warranty, which has other options. */
  readonly repairWarranty = input(false, { transform: booleanAttribute });

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly messages = inject(Messages);
  private readonly requests = inject(OrderRequests);
  private readonly stack = injectPageStack();

  protected readonly openShipmentTracking = injectShipmentTracking();
  protected readonly permissions = this.generalData.getPermissions();
  protected readonly statusLook = statusLook;
  /**
   * Undefined until the first load succeeds; openLine and changeOrderStatus rely on it being set
   * and must not be reachable before.
   */
  protected readonly detail = signal<WebOrderDetail | undefined>(undefined);
  /** The delivery fee counts as an item. */
  protected readonly items = computed(() =>
    (this.detail()?.webOrderLines ?? []).flatMap(({ line, isNote }) => (line && !isNote ? line : [])),
  );
  /**
   * Computed again whenever detail gets a new object, so the rows follow each new read; an empty
   * list until there is one.
   */
  protected readonly information = computed(() => {
    const detail = this.detail();
    return detail ? this.informationOf(detail) : [];
  });

  constructor() {
    // Orders without the approve and reject buttons ignore the event, since a decision only
    // matters to a page that still offers one. Before the first load detail is undefined, and
    // nothing is read either.
    this.events.on('webOrder:changed', () => this.detail()?.showApproveRejectButtons && this.readAgain());
  }

  /**
   * Loading waits for this hook because a required input has no value yet in the constructor, and
   * read needs order.
   */
  ngOnInit(): void {
    void this.load();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Order Detail');
  }

  /**
   * The shipping method belongs to the order, not to the line, and changes the wording: a line
   * whose one state is "Shipped" becomes "Ready for Pickup" when the method is will call.
   */
  protected stateOf(line: WebOrderLine): string {
    return getLineItemAckStatus(line, this.detail()?.webOrder.shippingMethod);
  }

  protected openLine(webOrderItem: WebOrderLineWrapper): void {
    const webOrderDetail = this.detail()!;
    // The item page gets only the shipments whose webOrderItemId is that of the tapped line, not
    // all those of the order.
    const shipments = webOrderDetail.shipments.filter((each) => each.webOrderItemId === webOrderItem.line?.id);
    void this.stack.open('WebOrderItemDetailPage', { webOrderItem, webOrderDetail, shipments });
  }

  /**
   * Opens the modal for a note and waits for its result. A confirmed decision shows a toast and
   * hides the buttons; the order is then read again in either case, so that the page shows the
   * state the organisation reports.
   */
  protected async changeOrderStatus(rejected: boolean): Promise<void> {
    const webOrderId = this.detail()!.webOrder.orderId;
    const decision = await this.stack.openModal('OrderApproveRejectNotePage', { rejected, webOrderId });
    // Closing the modal without a result ends here unless requests.mayBeDecided holds for the
    // order. If it does, the order is read again and the event published, but without a toast, as
    // nothing was confirmed here.
    if (!decision && !this.requests.mayBeDecided(webOrderId)) return;
    await this.messages.whileLoading('Loading order details…', async () => {
      if (decision?.confirmed) {
        const message = `Order has been ${rejected ? 'rejected' : 'approved'}.`;
        await this.messages.toast({ message, duration: 5000, buttons: ['OK'] }); // it finds its place by the buttons
        // The buttons go before the new read has answered, so the order cannot be decided twice
        // meanwhile. The copy is needed because a signal notifies only when it gets a different
        // object.
        this.detail.update((detail) => detail && { ...detail, showApproveRejectButtons: false });
      }
      await this.readAgain();
    });
    // The handler in the constructor listens to this event as well. Published once the new read is
    // over, it lets that handler judge by the flag as it stands then, and do nothing if it is
    // false.
    this.events.publish('webOrder:changed');
  }

  private async load(): Promise<void> {
    const problem = 'There was an error loading the web order';
    // If loadOrLeave yields nothing, detail stays undefined and the computed lists stay empty.
    const detail = await this.loadOrLeave('Loading order details…', problem, () => this.read());
    if (detail) this.detail.set(detail);
  }

  /** It was decided about, here or elsewhere. */
  private readAgain(): Promise<void> {
    return showAnew(this.detail, () => this.read());
  }

  private async read(): Promise<WebOrderDetail> {
    const id = this.order().id ?? '';
    // Both requests start together, and a failure of either one fails the whole read. The detail
    // is built from the first reply.
    const [reply] = await Promise.all([this.requests.getWebOrderDetail(id), this.requests.getWebOrderPayment(id)]);
    return webOrderDetail(reply);
  }

  /**
   * Builds the three groups of rows from the order. The label of the state row comes from the
   * general data, hence the computed key.
   */
  private informationOf({ webOrder: order, srMap }: WebOrderDetail): { title: string; items: AccordionItem[] }[] {
    return [
      {
        title: 'ORDER INFORMATION',
        items: [
          // Once there are sales orders, each shows its own PO number.
          { key: 'Customer PO', value: order.customerPoNumber, condition: !Object.keys(srMap).length },
          ...accordionItems({
            'Placed By': order.placedBy,
            'Account #': order.accountNumber,
            'Order Date': order.orderDate,
          }),
          { key: 'Required By', value: order.requiredBy, type: 'date' },
          { key: 'Status', value: order.orderStatus },
        ],
      },
      {
        title: 'SHIPPING INFORMATION',
        items: accordionItems({
          'Service Level': order.serviceLevel,
          'Shipping Method': order.shippingMethod,
          Carrier: order.carrier,
          'Carrier Account #': order.carrierAccountNumber,
          'Shipping Address 1': order.shipAddress1,
          'Address 2': order.shipAddress2,
          City: order.shipCity,
          [this.generalData.getStateLabel()]: order.shipState,
          'Zip/Postal Code': order.shipZip,
          'Shipping Instructions': order.shippingInstructions,
        }),
      },
      {
        title: 'CONTACT INFORMATION',
        items: accordionItems({ 'Contact Name': order.shipContactName, 'Contact Phone': order.shipContactPhone }),
      },
    ];
  }
}
