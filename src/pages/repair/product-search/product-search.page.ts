/*
 * Searches the catalog for a scanned code and closes with the product that the user picks. The
 * first search runs by itself with the code; afterwards the user can edit the text and search
 * again with Enter. Both ways go through `searchProducts`, which fixes the text before the list
 * asks for its pages. If a search ends without a product, the user is told so and the page closes
 * with nothing.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, OnInit, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { ProductRowComponent } from '../../../components/product-row/product-row.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { SearchFieldComponent } from '../../../components/search-field/search-field.component';
import { productsOf } from '../../../models/product-search-result';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { SearchService } from '../../../services/organisation/search.service';
import { ProductSearch } from '../../catalog/product-search';
import { sortTextOf, sortingOf } from '../../catalog/search-sort';

/**
 * The most products asked for at a time: 60 matches take three pages, of 25, 25 and 10.
 */
const PAGE_SIZE = 25;

/** Finds the product of a scanned code. It closes with the one that the user chooses. */
@Component({
  selector: 'page-repair-warranty-add-product-search',
  imports: [
    HeaderNavComponent,
    IonContent,
    ListRowDirective,
    LongListComponent,
    ProductRowComponent,
    ScrollToTopDirective,
    SearchFieldComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav>
      <search-field placeholder="Search Product Catalog" [(value)]="searchTerm" (keydown.enter)="searchProducts()" />
    </header-nav>
    <ion-content scroll-to-top>
      <h1 class="for-screen-reader">Products</h1>
      <long-list [list]="search" things="Products" twoColumns>
        <product-row
          *listRow="let product of search.rows()"
          [product]="product"
          [hasOffer]="false"
          (chosen)="selectProduct(product)"
        />
      </long-list>
    </ion-content>
  `,
  styles: `
    search-field {
      padding: 8px 16px;
      background: var(--zuv-band);
    }
  `,
})
export class RepairWarrantyAddProductSearchPage implements OnInit {
  /**
   * `declare` makes this a type without a field: nothing is assigned to it at runtime. It types
   * the page stack below, so that `close` takes a product and nothing else.
   */
  declare readonly closesWith: ProductSearchResult;
  /** The code as the catalog knows it. */
  readonly upc = input.required<string>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly searchService = inject(SearchService);
  private readonly stack = injectPageStack<this['closesWith']>();

  /**
   * Begins as the scanned code and can be overwritten by the search field. A new `upc` would
   * replace whatever has been typed.
   */
  protected readonly searchTerm = linkedSignal(() => this.upc());
  /** What the list was last asked for; the field may hold the next text already. */
  private searched = '';
  /**
   * Each page is asked for with `searched`, not with the field's text. If the user has searched
   * for "valve" and then types "pump" without Enter, scrolling on still brings valves. The general
   * data must be loaded by the time an answer arrives, as the `!` takes it for granted.
   */
  protected readonly search = new ProductSearch(
    (page) =>
      this.searchService.doSearchByKeyword(this.searched, {
        includePricing: false,
        paging: { PageNumber: page, PageSize: PAGE_SIZE },
        sorting: sortingOf(sortTextOf(this.generalData.getUser())),
      }),
    (response) => productsOf(response, this.generalData.data()!),
  );

  ngOnInit(): void {
    void this.searchProducts();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyAddProductSearch');
  }

  protected async searchProducts(): Promise<void> {
    // Has to come before the search starts, because the callback above reads it for the first page
    // already.
    this.searched = this.searchTerm();
    await this.search.search();
    // The message is meant for a search that has come to rest without rows on a page that still
    // exists. A user who left during the wait would otherwise get an alert about a search they had
    // given up.
    if (this.destroyRef.destroyed || this.search.state() !== 'idle' || this.search.rows().length) return;
    const message = 'Item not found. Please manually enter product information';
    // The inner `await` gives the alert, the outer one waits until it is dismissed. Without the
    // outer one the page would close while the message is still being read.
    await (await this.messages.alert({ message })).onDidDismiss();
    await this.stack.close();
  }

  protected selectProduct(product: ProductSearchResult): void {
    void this.stack.close(product);
  }
}
