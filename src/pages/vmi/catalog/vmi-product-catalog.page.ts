/*
 * Lists the managed products of an account and leads to their details, their limits, the filter
 * and the request for a new product. The catalog object holds the rows and the filter, and the
 * template and the methods share it. When the detail page or the edit modal closes with a value,
 * the list is begun again, and a late stock change makes it reload. What the account hides is
 * passed down to the rows.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { VmiAccount } from '../../../models/vmi-account';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { VmiProduct } from '../../stock-work/work-records';
import { createCatalog } from '../vmi-catalog';
import { VmiProductComponent } from '../vmi-product.component';
import { VmiRequests } from '../vmi-requests';
import { ProductOfferComponent } from './product-offer.component';
import { QuantityRowComponent } from './quantity-row.component';

/** The products that the distributor looks after at an account. */
@Component({
  selector: 'page-vmi-product-catalog',
  imports: [
    ActionListItemComponent,
    ListPageComponent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    ProductOfferComponent,
    QuantityRowComponent,
    VmiProductComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      wide
      hideSearch
      [list]="catalog"
      [resultCount]="catalog.rows().length"
      (filterButtonClick)="openFilterModal()"
    >
      <ng-container ngProjectAs="[above]">
        <page-header headerText="VMI Product Catalog" />
        <action-list-item
          iconName="zuv-add"
          title="Request New VMI Product"
          (itemClicked)="goToRequestVmiProductPage()"
        />
        <page-header isMidPageHeader headerText="Product Catalog" />
      </ng-container>
      <long-list twoColumns things="Products" [list]="catalog">
        <vmi-product
          *listRow="let product of catalog.rows()"
          leadsOn
          displayBinLocation
          [product]="product"
          (chosen)="goToProductDetail(product)"
        >
          <product-offer [product]="product" [hidden]="vmiAccount()" />
          @if (!vmiAccount()?.HideMinMaxQty) {
            <quantity-row
              [product]="product"
              [hidden]="vmiAccount()"
              (editButtonClick)="editProductQuantity(product)"
            />
          }
        </vmi-product>
      </long-list>
    </list-page>
  `,
})
export class VmiProductCatalogPage implements OnInit {
  readonly account = input.required<AccountSummary>();
  /**
   * Optional: without it nothing is hidden, because each test for a hidden quantity then sees
   * undefined.
   */
  readonly vmiAccount = input<VmiAccount>();

  private readonly events = injectEvents();
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack();

  /**
   * Takes a function since the required account has no value yet at this point. The number is read
   * when the catalog asks for it.
   */
  protected readonly catalog = createCatalog(this.requests, () => this.account().pcAccountNumber!);

  constructor() {
    // Field initialisers run before the constructor body, so the catalog exists by the time an
    // event can arrive.
    this.events.on('stock:changed:late', () => void this.catalog.reload());
  }

  ngOnInit(): void {
    // Inputs are set by now, which they were not in the constructor. Loading goes on in the
    // background.
    void this.catalog.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Product Catalog');
  }

  protected async openFilterModal(): Promise<void> {
    // Passed along so that the modal starts from the filter in force instead of an empty one.
    const currentFilter = this.catalog.filter();
    await this.catalog.apply(await this.stack.openModal('VmiProductFilterPage', { currentFilter }));
  }

  protected async goToProductDetail(product: VmiProduct): Promise<void> {
    const params = { product, account: this.account(), vmiAccount: this.vmiAccount() };
    // The promise settles when the detail page has closed. That page gives true after a change and
    // undefined otherwise, so merely looking at a product leaves the list as it was.
    if (await this.stack.open('VmiProductDetailPage', params)) await this.catalog.begin();
  }

  protected async editProductQuantity(product: VmiProduct): Promise<void> {
    // The saved product serves only as a sign of success here. It is not merged into its row: the
    // list is begun again instead. A modal closed without a value, as after a failed save, changes
    // nothing.
    if (await this.stack.openModal('VmiEditProductPage', { product, account: this.account() }))
      await this.catalog.begin();
  }

  protected goToRequestVmiProductPage(): void {
    // The result is not waited for, so a request leaves the list untouched.
    void this.stack.openModal('VmiProductRequestPage', { account: this.account() });
  }
}
