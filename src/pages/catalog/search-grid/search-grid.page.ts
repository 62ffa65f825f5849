import { ChangeDetectionStrategy, Component, ElementRef, inject, input, viewChild } from '@angular/core';
import type { OnDestroy, OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { FilterHeaderComponent } from '../../../components/filter-header/filter-header.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HidesTopBandDirective } from '../../../components/hides-top-band.directive';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { ProductRowComponent } from '../../../components/product-row/product-row.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { SearchComponent } from '../../../components/search/search.component';
import { productsOf } from '../../../models/product-search-result';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { SearchService } from '../../../services/organisation/search.service';
import { Overlays } from '../../../services/overlays';
import { ProductSearch } from '../product-search';
import { SearchFilterPage } from '../search-filter/search-filter.page';
import { sortTextOf, sortingOf } from '../search-sort';

const PAGE_SIZE = 25;

/** The products that match a text, or that a category holds. */
@Component({
  selector: 'page-search-grid',
  imports: [
    FilterHeaderComponent,
    HeaderNavComponent,
    HidesTopBandDirective,
    IonContent,
    ListRowDirective,
    LongListComponent,
    ProductRowComponent,
    ScrollToTopDirective,
    SearchComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './search-grid.page.html',
})
export class SearchGridPage implements OnInit, OnDestroy {
  readonly searchTerm = input<string>();
  /** Category names from the top level down. */
  readonly category = input<string[]>();

  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly overlays = inject(Overlays);
  private readonly searchService = inject(SearchService);
  private readonly stack = injectPageStack();

  protected readonly search = new ProductSearch(
    (page, { categories, facets }) => {
      const { showPrices, showAvailability } = this.generalData.getPermissions();
      return this.searchService.doSearchByKeyword(this.searchTerm(), {
        includePricing: showPrices,
        includeCategories: true,
        includeFacets: true,
        includeAvailability: showAvailability,
        facets,
        categories,
        paging: { PageNumber: page, PageSize: PAGE_SIZE },
        sorting: sortingOf(sortTextOf(this.generalData.getUser())),
      });
    },
    (response) => productsOf(response, this.generalData.data()!),
  );
  private filter?: Promise<HTMLIonModalElement>;
  private readonly header = viewChild.required(HeaderNavComponent, { read: ElementRef<HTMLElement> });

  ngOnInit(): void {
    const onlyStock = this.generalData.getWebsite().Default_Search_Stock__c;
    void this.search.search({
      categories: this.category() ?? null,
      facets: onlyStock ? { StockIndicator_Key: ['S'] } : null,
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Search');
  }

  /** A page can be left with its filter open, as for a notification. */
  ionViewWillLeave(): void {
    void this.filter?.then((filter) => filter.dismiss());
  }

  ngOnDestroy(): void {
    this.ionViewWillLeave();
  }

  protected async openFilters(): Promise<void> {
    if (this.filter) return; // a second tap while it is on its way
    const { offsetHeight } = this.header().nativeElement.querySelector('ion-header')!;
    try {
      this.filter = this.overlays.modal({
        component: SearchFilterPage,
        htmlAttributes: { 'aria-label': 'Filter' },
        componentProps: { search: this.search },
        cssClass: 'searchFilterPopover',
        animated: false,
      });
      const filter = await this.filter;
      filter.style.setProperty('--top', `${offsetHeight}px`);
      await filter.present();
      await filter.onDidDismiss();
    } finally {
      this.filter = undefined;
    }
  }

  protected goToDetails(product: ProductSearchResult): void {
    void this.stack.open('ProductDetailPage', { productId: null, product });
  }
}
