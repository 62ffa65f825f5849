/*
 * Shows one line of a sales order from data that the opening page hands over, without loading
 * anything. The line gives the item's own facts, while the order gives its number, its tracking
 * address and the status that decides which shipped quantity counts. `informationItems` turns them
 * into rows, whose `dest` functions the template calls when a row is clicked. Price rows depend on
 * the user's permissions.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { AccordionItem } from '../../../models/accordion-item';
import { formatAmount } from '../../../models/amount';
import { openWebAddress } from '../../../services/device/web-address';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { ItemHeadComponent } from '../item-head.component';
import { getShipQtyForDisplay } from '../sales-order';
import type { SalesOrderDetail, SalesOrderLineWrapper } from '../sales-order';

/** One item of a sales order. */
@Component({
  selector: 'page-sales-order-item-detail',
  imports: [
    AccordionListComponent,
    ActionListItemComponent,
    HeaderNavComponent,
    IonContent,
    ItemHeadComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let line = salesOrderItem().line;
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header
        headerText="Order Item"
        secondaryText="(Sales Order {{ salesOrderDetail().salesOrder.salesOrderNumber }})"
      />
      @if (salesOrderDetail().trackingNumberUrl; as url) {
        <action-list-item iconName="zuv-track-shipment" title="Track Shipment" (itemClicked)="open(url)" />
      }
      <item-head [item]="line" [extPrice]="line.extPrice" [price]="line.price" [unit]="line.priceUnitMeasure" />
      <page-header isMidPageHeader headerText="Order Details" />
      <accordion-list
        accordionTitle="ITEM INFORMATION"
        [accordionItems]="informationItems()"
        (accordionItemClickedEvent)="$event()"
      />
    </ion-content>
  `,
})
export class SalesOrderItemDetailPage {
  readonly salesOrderItem = input.required<SalesOrderLineWrapper>();
  /**
   * The whole order is needed, not just the line: its status affects the shipped quantity, and
   * tracking belongs to the order.
   */
  readonly salesOrderDetail = input.required<SalesOrderDetail>();

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack();

  private readonly permissions = this.generalData.getPermissions();
  /**
   * Held as a field so that the template can call the imported function.
   */
  protected readonly open = openWebAddress;

  protected readonly informationItems = computed<AccordionItem[]>(() => {
    const { line } = this.salesOrderItem();
    // With the status "In Process", a warehouse count of 5 is shown even if the line's shipped
    // quantity is 0; with "CLSD" the line's own quantity is shown.
    const { salesOrderNumber, orderStatus } = this.salesOrderDetail().salesOrder;
    const { productId } = line;
    const { showPrices } = this.permissions;
    // A missing price gives an empty text instead of a lone unit, while a price of 0 is still
    // formatted. Without a unit of measure, "Each" follows the amount.
    const price = line.price === undefined ? '' : `${formatAmount(line.price)} ${line.priceUnitMeasure ?? 'Each'}`;
    // A fraction, shown as a whole percentage: 0.05 gives "5%" and 0.125 gives "13%". Zero gives
    // "0%", since only undefined leaves the text empty.
    const discount = line.cashDiscountPercent;
    // The link of the first row closes this page instead of opening the order again, which leads
    // back to the order it was opened from and keeps the stack from growing.
    return [
      { key: 'Sales Order #', value: salesOrderNumber, type: 'link', dest: () => this.stack.close() },
      {
        key: 'Item',
        value: `${line.manufacturerCode ?? ''} ${line.catalogNumber ?? ''}`,
        type: 'link',
        // The assertion leans on the condition below, which fails without a product id, for the id
        // "0" and for custom items. Keep the two together.
        dest: () => this.stack.open('ProductDetailPage', { productId: productId! }),
        condition: productId && productId !== '0' && !line.isCustom,
      },
      { key: 'Quantity Ordered', value: line.quantityOrdered },
      { key: 'Quantity Shipped', value: getShipQtyForDisplay(line, orderStatus) },
      { key: 'Price', value: price, condition: showPrices },
      { key: 'Ext. Price', value: formatAmount(line.extPrice), condition: showPrices },
      { key: 'C/D', value: discount === undefined ? '' : `${Math.round(discount * 100)}%`, condition: showPrices },
      { key: 'Description', value: line.description, type: line.isCustom ? undefined : 'markup' },
      { key: 'Customer Part #', value: line.customerPartNumber, condition: this.generalData.getIsCpnEnabled() },
      { key: 'Customer Part Description', value: line.customerPartDescription },
    ];
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Order Detail Item');
  }
}
