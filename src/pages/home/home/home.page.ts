/*
 * Shows the home screen and decides when its data is loaded. With a connection, loading starts in
 * the constructor; otherwise it waits until the page is entered while online. Later entries
 * refresh just the recently viewed products. Both ways look the products up through
 * `findProducts`, whose undefined result leaves the list on screen untouched. Signals carry the
 * results to the template, and the links and the slides follow them and the user's permissions.
 */
import { ChangeDetectionStrategy, Component, Injector, computed, inject, signal } from '@angular/core';
import { IonContent, IonIcon, IonSpinner } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ProductLinkComponent } from '../../../components/product-link/product-link.component';
import { SearchComponent } from '../../../components/search/search.component';
import { productsOf } from '../../../models/product-search-result';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { logFault } from '../../../services/backend-error';
import { DeviceUtil } from '../../../services/device-util';
import { EventBus } from '../../../services/events';
import { CacheService } from '../../../services/kept/cache.service';
import type { PlainPageName } from '../../../services/navigation/page-names';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { SearchService } from '../../../services/organisation/search.service';
import { orNothing } from '../../../services/request-time';
import { CatalogRequests } from '../../catalog/catalog-requests';
import type { RecentlyViewedItem, SlideWrapper } from '../../catalog/catalog-requests';
import { inViewedOrder, slideAddresses } from '../home-data';
import { PictureSliderComponent } from '../picture-slider/picture-slider.component';

interface QuickLink {
  label: string;
  icon: string;
  page: PlainPageName;
}

const allProducts: QuickLink = { label: 'View All Products', icon: 'zuv-list', page: 'ViewAllProductsPage' };
const orders: QuickLink = { label: 'Orders', icon: 'zuv-orders', page: 'OrderListPage' };
const invoices: QuickLink = { label: 'Invoices', icon: 'zuv-invoices', page: 'InvoiceListPage' };
const quotes: QuickLink = { label: 'Quotes', icon: 'zuv-quotes', page: 'QuoteListPage' };

/** The first screen: the search, news from the branch, the ways to the user's papers, and the products last viewed. */
@Component({
  selector: 'page-home',
  imports: [
    HeaderNavComponent,
    IonContent,
    IonIcon,
    IonSpinner,
    PictureSliderComponent,
    ProductLinkComponent,
    SearchComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './home.page.html',
  styleUrl: './home.page.scss',
})
export class HomePage {
  private readonly cache = inject(CacheService);
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly injector = inject(Injector);
  private readonly requests = inject(CatalogRequests);
  private readonly search = inject(SearchService);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly permissions = computed(() => this.generalData.getPermissions());
  protected readonly isPortrait = this.device.screenOrientationPortrait;
  private readonly slideWrappers = signal<SlideWrapper[]>([]);
  /**
   * Computed again when the slides change; until the site's address is known an empty string takes
   * its place.
   */
  protected readonly slides = computed(() =>
    slideAddresses(this.slideWrappers(), this.generalData.getFullSiteUrl() ?? ''),
  );
  protected readonly allProducts = allProducts;
  /**
   * Orders and invoices appear together or not at all, between the products and the quotes.
   */
  protected readonly links = computed(() => [
    allProducts,
    ...(this.permissions().showOrdersAndInvoices ? [orders, invoices] : []),
    quotes,
  ]);
  /**
   * Needs both the permission and a tablet.
   */
  protected readonly showProductBuilder = computed(
    () => this.permissions().allowProductBuilder && this.device.isTablet(),
  );
  protected readonly recentlyViewed = signal<ProductSearchResult[]>([]);

  protected readonly isLoading = signal(false);
  protected readonly isRefreshing = signal(false);

  // What the user can do

  protected follow({ page }: QuickLink): void {
    void this.stack.open(page);
  }

  protected goToProductConfig(): void {
    void this.stack.openModal('ProductConfigWrapperPage');
  }

  protected viewProductDetails(product: ProductSearchResult): void {
    void this.stack.open('ProductDetailPage', { productId: null, product });
  }

  // How it loads

  private awaitsConnection = !this.device.isOnline();
  /**
   * Keeps the first entry from refreshing what the constructor has just begun to load.
   */
  private isFirstEntry = true;
  /**
   * The running or finished load, for which a refresh waits.
   */
  private loading?: Promise<void>;
  /**
   * Numbers the refreshes, so that an overtaken one can notice it.
   */
  private refreshes = 0;

  constructor() {
    // Without a connection `loading` stays unset, and `ionViewDidEnter` tries again.
    if (!this.awaitsConnection) this.loading = this.loadData();
  }

  /**
   * Runs before the page comes into view, so a term from an earlier search is not seen on return.
   */
  ionViewWillEnter(): void {
    this.search.clearSearchTerm();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Home');
    // While no load has started, an entry either starts it or, still offline, leaves it for the
    // next one. A refresh makes sense only after that.
    if (this.awaitsConnection) {
      if (this.device.isOnline()) this.loading = this.loadData();
    } else if (!this.isFirstEntry) {
      void this.refreshRecentlyViewed();
    }
    this.isFirstEntry = false;
  }

  private async loadData(): Promise<void> {
    // Cleared before the first await, so entering again during the load does not start a second
    // one.
    this.awaitsConnection = false;
    this.isLoading.set(true);
    const data = await orNothing(this.requests.getHomePageData());
    // The loading state ends before the products are looked up, so the slides need not wait for
    // that search.
    this.isLoading.set(false);
    // If the request brought nothing, there are no slides.
    this.slideWrappers.set(data?.slideWrappers ?? []);
    const products = await this.findProducts(data?.recentlyViewedItems);
    if (products) this.recentlyViewed.set(products);
    // Not awaited: the preparation may take its time without holding up `loading`, and its failure
    // is logged instead of failing the load.
    if (this.permissions().isVmiEnabled) this.prepareForOffline().catch(logFault);
    else this.events.publish('deleteCache');
  }

  /** Whoever manages stock can go on without a connection. */
  private async prepareForOffline(): Promise<void> {
    await this.cache.cacheVmiDataForOfflineOrder();
    // The cache is filled in any case; the stock settings matter only to users with at least one
    // permitted account.
    if (!this.generalData.getPermissibleVmiAccounts().length) return;
    // Imported on demand, so the stock code is not loaded for everybody. The instance then comes
    // from the injector, because `inject` cannot be called after an await.
    const { StockSettings } = await import('../../vmi/stock-settings');
    await this.injector.get(StockSettings).prepareForOffline();
  }

  /** Puts the products that the user has opened meanwhile first. */
  private async refreshRecentlyViewed(): Promise<void> {
    // If the page is entered again while refresh 1 is running, refresh 2 raises the counter, and 1
    // then ends without touching the list.
    const turn = ++this.refreshes;
    this.isRefreshing.set(true);
    // The first load must be over, or its older products could replace the refreshed ones. Where
    // none was started, this goes on at once.
    await this.loading;
    const canAsk = this.generalData.getActiveAccount();
    // Without an active account nothing is requested, and the list stays as it is.
    const items = canAsk && (await orNothing(this.requests.getRecentlyViewedProducts()));
    const products = await this.findProducts(items);
    // An overtaken refresh also leaves `isRefreshing` on, since the later one is still at work and
    // will switch it off.
    if (turn !== this.refreshes) return;
    if (products) this.recentlyViewed.set(products);
    this.isRefreshing.set(false);
  }

  /** Undefined keeps the list as it is. */
  private async findProducts(items?: RecentlyViewedItem[] | null): Promise<ProductSearchResult[] | undefined> {
    // Nothing viewed or no active account means no search, and not an empty list.
    if (!items?.length || !this.generalData.getActiveAccount()) return undefined;
    // Prices and availability are requested only if the user may see them.
    const { showPrices, showAvailability } = this.permissions();
    const answer = await orNothing(
      this.search.doSearchByProductIds(
        items.map((item) => item.Product_ID__c),
        { includePricing: showPrices, includeAvailability: showAvailability },
      ),
    );
    // The viewing order is restored here, so the order of the search's answer does not matter.
    // Products that were not found are left out.
    return answer && inViewedOrder(items, productsOf(answer, this.generalData.data()!));
  }
}
