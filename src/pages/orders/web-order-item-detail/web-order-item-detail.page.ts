/*
 * Shows one item of a web order with its prices, and a row for each part of it that counts.
 * Everything comes through the three required inputs, which WebOrderDetailPage fills when an item
 * is tapped, so nothing is loaded here. The computed values all start from line and use the order
 * in webOrderDetail for the shipping method, the sales order ids and the product builder flag.
 * Links lead back to the order, on to the product, or to a related sales order.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { AccordionItem } from '../../../models/accordion-item';
import { formatAmount } from '../../../models/amount';
import { dayText } from '../../../models/day';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { ItemHeadComponent } from '../item-head.component';
import { injectShipmentTracking } from '../shipment-tracking';
import { statusLook } from '../status-look';
import { parseAckStatus, relatedOrderId, relevantAcknowledgements } from '../web-order';
import type { SalesOrderShipment, WebOrderDetail, WebOrderLineWrapper } from '../web-order';

/** One item of a web order, and the sales orders that carry it. */
@Component({
  selector: 'page-web-order-item-detail',
  imports: [
    AccordionListComponent,
    ActionListItemComponent,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    ItemHeadComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './web-order-item-detail.page.html',
})
export class WebOrderItemDetailPage {
  readonly webOrderItem = input.required<WebOrderLineWrapper>();
  readonly webOrderDetail = input.required<WebOrderDetail>();
  /** The shipments of this item. */
  readonly shipments = input.required<SalesOrderShipment[]>();

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack();

  protected readonly openShipmentTracking = injectShipmentTracking();
  private readonly permissions = this.generalData.getPermissions();
  protected readonly statusLook = statusLook;
  /**
   * A wrapper has no line when it is a mere note, so the page must be opened only for wrappers
   * that have one.
   */
  protected readonly line = computed(() => this.webOrderItem().line!);
  /**
   * Falls back to "Each" only if the unit is null or undefined.
   */
  protected readonly unit = computed(() => this.line().priceUnitMeasure ?? 'Each');
  /**
   * Gives each part its own state where the order page sums them up: parts that are "Open" and
   * "Shipped", neither on a sales order, are "Split" there but two rows here. The id is undefined
   * if srMap has no order to open for the part.
   */
  protected readonly relatedOrders = computed(() =>
    relevantAcknowledgements(this.line()).map((part) => ({
      number: part.srNum,
      state: parseAckStatus(part, this.webOrderDetail().webOrder.shippingMethod),
      quantity: part.quantity,
      shipDate: dayText(part.shipDate),
      id: relatedOrderId(this.webOrderDetail(), part),
    })),
  );

  /**
   * Prepares the rows of the accordion. Both price rows need the showPrices permission and a value
   * that is not empty or 0; "TBD" passes as text and must bypass formatAmount, which is for
   * amounts.
   */
  protected readonly informationItems = computed<AccordionItem[]>(() => {
    const line = this.line();
    const { orderNumber, isProductBuilder } = this.webOrderDetail().webOrder;
    const { showPrices } = this.permissions;
    const { productId, extPrice } = line;
    // Decides whether the item links to its product page. A productId of "0" counts as none, and
    // custom items and product builder orders get no link. If the result is falsy, the spread
    // below adds nothing and the row stays plain text.
    const isInCatalog = productId && productId !== '0' && !line.isCustom && !isProductBuilder;
    // An order from the product builder shows the unit alone, without an amount; other orders show
    // the formatted price and the unit, with "Each" standing in for a missing one.
    const price = isProductBuilder ? ` ${line.priceUnitMeasure ?? ''}` : `${formatAmount(line.price)} ${this.unit()}`;
    // The order number closes this page to return to the one below it, instead of opening the
    // order a second time.
    return [
      { key: 'Web Order #', value: orderNumber, type: 'link', dest: () => this.stack.close() },
      {
        key: 'Item',
        value: `${line.manufacturerCode ?? ''} ${line.catalogNumber ?? ''}`,
        ...(isInCatalog && { type: 'link', dest: () => this.stack.open('ProductDetailPage', { productId }) }),
      },
      { key: 'Customer Part #', value: line.customerPartNumber, condition: this.generalData.getIsCpnEnabled() },
      { key: 'Customer Part Description', value: line.customerPartDescription },
      { key: 'Description', value: line.description, type: line.isCustom ? undefined : 'markup' },
      { key: 'Quantity', value: line.quantityOrdered },
      { key: 'Price', value: price, condition: showPrices && line.price },
      {
        key: 'Ext. Price',
        value: extPrice === 'TBD' ? extPrice : formatAmount(extPrice),
        condition: showPrices && extPrice,
      },
    ];
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Order Detail Item');
  }

  /**
   * Takes a definite id, so the template has to leave out parts whose id in relatedOrders is
   * undefined.
   */
  protected openRelatedOrderDetail(id: string): void {
    void this.stack.open('SalesOrderDetailPage', { order: { id } });
  }
}
