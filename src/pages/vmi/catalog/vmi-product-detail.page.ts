/*
 * Shows one product in full, with its quantities, its spec sheet if it has one, and a list of its
 * properties. The page works on a writable copy of the product it was given: edits and late stock
 * changes go into that copy, and the template reads only from it. On the way back, copy and
 * original are compared to tell the opener whether anything changed.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AccordionHeaderComponent } from '../../../components/accordion/accordion-header.component';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { accordionItems } from '../../../models/accordion-item';
import type { AccountSummary } from '../../../models/account-summary';
import type { VmiAccount } from '../../../models/vmi-account';
import { PdfService } from '../../../services/device/pdf.service';
import { injectEvents } from '../../../services/events';
import { showAnew } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { VmiProduct } from '../../stock-work/work-records';
import { VmiProductComponent } from '../vmi-product.component';
import { VmiRequests } from '../vmi-requests';
import { ProductOfferComponent } from './product-offer.component';
import { QuantityRowComponent } from './quantity-row.component';

/** All that is known of a stocked product; closes with true once it was changed. */
@Component({
  selector: 'page-vmi-product-detail',
  imports: [
    AccordionHeaderComponent,
    AccordionListComponent,
    ActionListItemComponent,
    HeaderNavComponent,
    IonContent,
    PageHeaderComponent,
    ProductOfferComponent,
    QuantityRowComponent,
    VmiProductComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = shown();
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="VMI Product" />
      <vmi-product hideDescription [product]="product">
        @if (!vmiAccount()?.HideMinMaxQty) {
          <quantity-row [product]="product" [hidden]="vmiAccount()" (editButtonClick)="editProductQuantity()" />
        }
        <product-offer [product]="product" [hidden]="vmiAccount()" />
      </vmi-product>
      <page-header isMidPageHeader headerText="Item Details" />
      @if (product.SpecificationUrl; as address) {
        <accordion-header accordionTitle="DOCUMENTS" (expandStateChange)="documentsExpanded.set($event)" />
        @if (documentsExpanded()) {
          <action-list-item iconName="zuv-document" title="Spec Sheet" (itemClicked)="pdf.openSpecSheet(address)" />
        }
      }
      <accordion-list accordionTitle="ITEM INFORMATION" [accordionItems]="itemInformationItems()" />
    </ion-content>
  `,
})
export class VmiProductDetailPage {
  /**
   * Only a type, with no field at runtime. The sole value to close with is true, so "unchanged"
   * has to be expressed as undefined.
   */
  declare readonly closesWith: true;
  readonly product = input.required<VmiProduct>();
  readonly account = input.required<AccountSummary>();
  readonly vmiAccount = input<VmiAccount>();

  private readonly events = injectEvents();
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack<this['closesWith']>();
  protected readonly pdf = inject(PdfService);

  /**
   * Starts as the input and can be written to. A new input value replaces whatever was written.
   */
  protected readonly shown = linkedSignal(() => this.product());
  protected readonly documentsExpanded = signal(true);
  protected readonly itemInformationItems = computed(() => {
    const product = this.shown();
    // Without an account the empty object leaves all three flags undefined, and nothing is hidden.
    const { HideMinMaxQty, HideQtyAvailable, HideQtyOrdered } = this.vmiAccount() ?? {};
    // Spreading false adds no properties. With HideMinMaxQty set, `!HideMinMaxQty && {…}` is false
    // and both limits drop out, while the entries around them keep their order.
    const items = accordionItems({
      'Catalog #': product.CatalogNumber,
      'Bin Location': product.BinLocation,
      Manufacturer: product.MfrCode,
      Description: product.Description,
      'Customer Part #': product.CusPartNum,
      'Vendor #': product.VendorNum,
      'Item #': product.ItemNum,
      ...(!HideQtyOrdered && { 'Quantity Ordered': product.QtyOrdered }),
      ...(!HideMinMaxQty && { 'Min Quantity': product.MinimumQty, 'Max Quantity': product.MaximumQty }),
      ...(!HideQtyAvailable && { 'Quantity Available': product.QtyAvailable }),
    });
    // Only the description is marked as markup. The other items pass through as they are.
    return items.map((item) => (item.key === 'Description' ? { ...item, type: 'markup' } : item));
  });

  constructor() {
    // Compares by identity, not by content. Before any edit both are the same object, so `false ||
    // undefined` gives undefined. An edit puts a new object in the copy and the page closes with
    // true, even if the values are equal.
    this.stack.takeOverBack(() => this.stack.close(this.shown() !== this.product() || undefined));
    // The copy is read when the event arrives, so the request is made with the product as shown
    // then and not as first passed in.
    this.events.on(
      'stock:changed:late',
      () => void showAnew(this.shown, () => this.requests.readProduct(this.shown(), this.account())),
    );
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Product Detail');
  }

  protected async editProductQuantity(): Promise<void> {
    const updated = await this.stack.openModal('VmiEditProductPage', {
      product: this.shown(),
      account: this.account(),
    });
    // The reply is laid over the copy: one with only a MinimumQty of 8 would leave the bin
    // location alone. Without a reply the copy must stay the same object, or going back would
    // report a change.
    if (updated) this.shown.update((product) => ({ ...product, ...updated }));
  }
}
