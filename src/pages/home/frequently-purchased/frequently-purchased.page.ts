import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { FilterHeaderComponent } from '../../../components/filter-header/filter-header.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HidesTopBandDirective } from '../../../components/hides-top-band.directive';
import { ProductListComponent } from '../../../components/product-list/product-list.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { AccountSummary } from '../../../models/account-summary';
import { productsOf } from '../../../models/product-search-result';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { GeneralDataService } from '../../../services/general-data.service';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/page-stack';
import { SearchService } from '../../../services/search.service';
import { isWholeAccount } from '../product-filter';
import type { FilterAnswer, ProductFilter } from '../product-filter';

/** What an account buys again and again. */
@Component({
  selector: 'page-frequently-purchased-products',
  imports: [
    FilterHeaderComponent,
    HeaderNavComponent,
    HidesTopBandDirective,
    IonContent,
    ProductListComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './frequently-purchased.page.html',
})
export class FrequentlyPurchasedProductsPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly search = inject(SearchService);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly products = signal<ProductSearchResult[]>([]);
  protected readonly state = signal<'loading' | 'loaded' | 'failed'>('loading');
  private readonly currentFilter = signal<ProductFilter>({});
  /** The badge counts an account only where the user could tell it by its name and number. */
  protected readonly filterCount = computed(() => (isWholeAccount(this.currentFilter().account) ? 1 : 0));

  // What the user can do

  protected async openFilterModal(): Promise<void> {
    const currentFilter = this.currentFilter();
    const answer = await this.stack.openModal<FilterAnswer>('FrequentlyPurchasedProductsFilterPage', { currentFilter });
    if (answer === 'clear' ? !currentFilter.account : !answer) return;
    await this.load(answer === 'clear' ? {} : (answer as ProductFilter));
  }

  protected goToProductDetails(product: ProductSearchResult): void {
    void this.stack.open('ProductDetailPage', { productId: null, product });
  }

  // How it loads

  constructor() {
    void this.load(this.activeAccountOnly());
    this.events.on('tabChanged', (tab) => {
      const isThis = tab?.title === TabOption.FrequentlyPurchasedProducts;
      if (isThis && this.state() !== 'loading') void this.load(this.activeAccountOnly());
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Frequently Purchased Products');
  }

  protected async load(filter = this.currentFilter()): Promise<void> {
    this.currentFilter.set(filter);
    this.products.set([]);
    this.state.set('loading');
    try {
      const answer = await this.messages.whileLoading('Loading products…', () =>
        this.search.getFrequentlyPurchasedProducts(filter.account?.pcAccountNumber),
      );
      this.products.set(productsOf(answer, this.generalData.data()!));
      this.state.set('loaded');
    } catch {
      this.state.set('failed');
    }
  }

  private activeAccountOnly(): ProductFilter {
    const account = this.generalData.getActiveAccount();
    return account ? { account: new AccountSummary(account) } : {};
  }
}
