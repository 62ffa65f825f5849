/*
 * Lists the warehouse items of one job, page by page, and opens the product behind a tapped row.
 * The job comes in as an input, and the paged list gets its rows by asking JobRequests for one
 * page at a time. Each row wraps a warehouse item together with a product id: the item supplies
 * the texts, the id the way to the product's details.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PagedList } from '../../../components/long-list/paged-list';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ProductListingComponent } from '../../../components/rows/product-listing.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { Job } from '../job';
import { JobRequests } from '../job-requests';
import type { WarehouseItemWrapper } from '../job-requests';

/** What the distributor keeps in its warehouse for a customer's job. */
@Component({
  selector: 'page-customer-inventory',
  imports: [
    HeaderNavComponent,
    IonContent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    ProductListingComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content scroll-to-top>
      <page-header headerText="Customer Inventory" />
      <page-header isMidPageHeader headerText="Customer Inventory Items" />
      <long-list [list]="items" things="Items">
        <product-listing
          *listRow="let item of items.rows()"
          [primaryText]="item.warehouseItem.Description__c"
          [secondaryText]="codes(item)"
          [clickEventData]="item"
          (itemClick)="openProductDetails(item)"
        />
      </long-list>
    </ion-content>
  `,
})
export class CustomerInventoryPage implements OnInit {
  readonly job = input.required<Job>();

  private readonly events = injectEvents();
  private readonly requests = inject(JobRequests);
  private readonly stack = injectPageStack();

  /**
   * The callback reads the job when a page is requested, not while the field is set up: a required
   * input has no value at that point, and reading it would throw.
   */
  protected readonly items = new PagedList(
    ({ page }) => this.requests.getCustomerInventory(this.job(), page),
    undefined,
  );

  ngOnInit(): void {
    // The job input is set by now. The promise is not awaited, so the page can render while the
    // first rows load.
    void this.items.start();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Customer Inventory');
  }

  protected codes({ warehouseItem: item }: WarehouseItemWrapper): string {
    // A missing code becomes an empty text, which keeps the word "undefined" out of the row:
    // without a manufacturer, catalog number X1 gives two spaces and X1.
    return `${item.Manufacturer_Code__c ?? ''}  ${item.Catalog_Number__c ?? ''}`;
  }

  protected openProductDetails({ productId }: WarehouseItemWrapper): void {
    // An item without a product id has no details to open, so a tap on it does nothing.
    if (productId) void this.stack.open('ProductDetailPage', { productId });
  }
}
