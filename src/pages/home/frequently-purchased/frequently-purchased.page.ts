/*
 * Lists the products that an account buys frequently, restricted by a filter that the user can
 * change in a modal. The FilteredList holds the filter and calls the loader with it; the page
 * starts the list in its constructor and passes the modal's answer back to it. The list begins
 * with the active account, if there is one.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { FilterHeaderComponent } from '../../../components/filter-header/filter-header.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HidesTopBandDirective } from '../../../components/hides-top-band.directive';
import { FilteredList, beginWithTab } from '../../../components/long-list/filtered-list';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { ProductRowComponent } from '../../../components/product-row/product-row.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { AccountSummary } from '../../../models/account-summary';
import { productsOf } from '../../../models/product-search-result';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { TabOption } from '../../../models/tab-option';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { SearchService } from '../../../services/organisation/search.service';
import type { ProductFilter } from '../frequently-purchased-filter/frequently-purchased-filter.page';

/** What an account buys again and again. */
@Component({
  selector: 'page-frequently-purchased-products',
  imports: [
    FilterHeaderComponent,
    HeaderNavComponent,
    HidesTopBandDirective,
    IonContent,
    ListRowDirective,
    LongListComponent,
    ProductRowComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './frequently-purchased.page.html',
})
export class FrequentlyPurchasedProductsPage {
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly search = inject(SearchService);
  private readonly stack = injectPageStack();

  /**
   * The loader ignores its first argument, as one answer brings all products: 12 rows also make a
   * total of 12. `none` is the filter without restriction, `first` the one to begin with.
   */
  protected readonly products = new FilteredList(
    async (_, { account }: ProductFilter) => {
      // Without an account in the filter the search gets undefined as the account number.
      const answer = await this.search.getFrequentlyPurchasedProducts(account?.pcAccountNumber);
      // Relies on the general data being loaded by now; the `!` only silences the compiler.
      const rows = productsOf(answer, this.generalData.data()!);
      return { rows, total: rows.length };
    },
    { none: {}, first: () => this.activeAccountOnly() },
  );

  constructor() {
    // The tab is set up before the list begins, so that it is known when the first load starts.
    beginWithTab(TabOption.FrequentlyPurchasedProducts, this.products);
    void this.products.begin();
  }

  /**
   * Ionic calls this each time the page has come into view, so coming back from a product counts
   * as another view.
   */
  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Frequently Purchased Products');
  }

  protected async openFilterModal(): Promise<void> {
    const currentFilter = this.products.filter();
    // The answer goes to the list as it is. What closing the modal without a choice means is left
    // to `apply`.
    await this.products.apply(await this.stack.openModal('FrequentlyPurchasedProductsFilterPage', { currentFilter }));
  }

  protected goToProductDetails(product: ProductSearchResult): void {
    // The whole product is passed along, so the id stays null.
    void this.stack.open('ProductDetailPage', { productId: null, product });
  }

  /**
   * Without an active account this gives {}, the same as `none`, and the list starts unrestricted.
   */
  private activeAccountOnly(): ProductFilter {
    const account = this.generalData.getActiveAccount();
    return account ? { account: new AccountSummary(account) } : {};
  }
}
