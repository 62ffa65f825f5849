/*
 * Shows a product with its facts, price and similar products, and lets the user add it to the cart
 * or a list. ngOnInit() either fetches the product by id or takes the one handed in, and both ways
 * end in show(), which fills productDetails. The computed members derive from that signal and
 * assume it is set, so the template must not read them earlier. Recording the view and finding
 * similar products run beside the display and cannot hold it up.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal, viewChild } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { AccordionHeaderComponent } from '../../../components/accordion/accordion-header.component';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { AmountPipe } from '../../../components/amount.pipe';
import { AvailabilityLineComponent } from '../../../components/availability/availability.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ProductLinkComponent } from '../../../components/product-link/product-link.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { ItemQuantityUtil } from '../../../models/item-quantity-util';
import { NumberUtil } from '../../../models/number-util';
import { productsOf } from '../../../models/product-search-result';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { logFault } from '../../../services/backend-error';
import { DeviceUtil } from '../../../services/device-util';
import { isWebAddress, openWebAddress } from '../../../services/device/web-address';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../../../services/organisation/google-analytics.service';
import { SearchService } from '../../../services/organisation/search.service';
import { CartRequests } from '../../cart/cart-requests';
import { CatalogRequests } from '../catalog-requests';
import { injectSimilarProducts } from '../similar';
import { originalPrice, overviewOf } from './product-facts';

/** One product in full, and the way into the cart. It is opened with the product itself, or with its id. */
@Component({
  selector: 'page-product-detail',
  imports: [
    AccordionHeaderComponent,
    AccordionListComponent,
    ActionListItemComponent,
    AvailabilityLineComponent,
    AmountPipe,
    HeaderNavComponent,
    HeaderWarningComponent,
    IonButton,
    IonContent,
    IonIcon,
    NumberSelectorComponent,
    PageHeaderComponent,
    ProductLinkComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './product-detail.page.html',
  styleUrl: './product-detail.page.scss',
})
export class ProductDetailPage implements OnInit {
  /** The search service's id. */
  readonly productId = input<string | null>();
  /**
   * Used only when no productId is given.
   */
  readonly product = input<ProductSearchResult | null>();

  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly cart = inject(CartRequests);
  private readonly catalog = inject(CatalogRequests);
  private readonly findSimilar = injectSimilarProducts();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly search = inject(SearchService);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly permissions = this.generalData.getPermissions();
  /**
   * Also serves showPrice as the sign of a tablet, so changing the number for phones would change
   * which prices are shown there.
   */
  protected readonly columns = inject(DeviceUtil).isTablet() ? 2 : 1;
  /**
   * Undefined until show() has run; several members below read it with a non-null assertion and
   * would throw before that.
   */
  protected readonly productDetails = signal<ProductSearchResult | undefined>(undefined);
  protected readonly similarProducts = signal<ProductSearchResult[]>([]);

  protected readonly productOverviewItems = computed(() => overviewOf(this.productDetails()!));
  /**
   * Leaves out the attributes whose label is on the organisation's list; the match is exact,
   * including upper and lower case. No list means that nothing is left out.
   */
  protected readonly productAttributeItems = computed(() => {
    const suppressed = this.generalData.getSuppressedAttributes() ?? [];
    return this.productDetails()!
      .productAttributes.filter(({ label }) => !suppressed.includes(label))
      .map(({ label, value }) => ({ key: label, value, type: 'markup' }));
  });
  /**
   * A document whose address isWebAddress() does not accept gets no entry.
   */
  protected readonly documents = computed(() =>
    this.productDetails()!.productDocuments.filter(({ url }) => isWebAddress(url)),
  );
  protected readonly documentsOpen = signal(false);

  protected readonly price = computed(() => NumberUtil.parseFloat(this.productDetails()!.price));
  protected readonly originalPrice = computed(() => originalPrice(this.productDetails()!));
  /** On a tablet, a missing price reads "Call for Price", too; on a phone it is left out. */
  protected readonly showPrice = computed(() => {
    // The user's permission and the product's own flag must both allow prices before the screen
    // size matters.
    const { showPrices, price } = this.productDetails()!;
    return this.permissions.showPrices && showPrices && (this.columns > 1 || NumberUtil.isDefined(price));
  });

  /**
   * The same text serves the page and the alert in doAddToCart(), so the two cannot differ.
   */
  protected readonly orderRule = computed(() => {
    const { minOrderQuantity, soldInMultiples } = this.productDetails()!;
    return ItemQuantityUtil.orderRule(minOrderQuantity, soldInMultiples);
  });
  protected readonly displayWarning = signal(false);
  private readonly numberSelector = viewChild(NumberSelectorComponent);

  protected readonly canAddToList = this.permissions.allowSaveCarts;

  // What the user can do

  protected async doAddToCart(): Promise<void> {
    const product = this.productDetails()!;
    // Without a selector this is Number(undefined), which is NaN, so a missing selector and an
    // unreadable entry are treated alike.
    const quantity = Number(this.numberSelector()?.totalProduct());
    if (!ItemQuantityUtil.canBeAdded(quantity, product.minOrderQuantity, product.soldInMultiples)) {
      // NaN gets the message about whole numbers, while a real number that breaks the minimum or
      // the multiple gets the rule itself.
      await this.messages.alert({ subHeader: Number.isNaN(quantity) ? ItemQuantityUtil.NOT_WHOLE : this.orderRule() });
      return;
    }
    await this.messages
      .whileLoading('Adding to cart…', () => this.cart.addItemToCart(product, quantity))
      .catch(() => undefined); // the user has been told
  }

  /**
   * A minimum or multiple of 1 restricts nothing and so gives no warning: with 1 and 1 it stays
   * hidden, with 1 and 6 it shows for as long as the field has the focus.
   */
  protected quantityFocused(hasFocus: boolean): void {
    const { minOrderQuantity = 0, soldInMultiples = 0 } = this.productDetails()!;
    this.displayWarning.set(hasFocus && (minOrderQuantity > 1 || soldInMultiples > 1));
  }

  /**
   * The quantity is not converted here: NaN is refused, but undefined, when there is no selector,
   * is not NaN and goes on to the list page. The order rule is not checked, as it is for the cart.
   */
  protected async addToMyList(): Promise<void> {
    const qty = this.numberSelector()?.totalProduct();
    if (Number.isNaN(qty)) await this.messages.alert({ subHeader: ItemQuantityUtil.NOT_WHOLE });
    else await this.stack.openModal('MyListAddPage', { product: this.productDetails(), qty, itemCount: 1 });
  }

  protected addKeyword(): void {
    void this.stack.openModal('AddProductKeywordPage', { product: this.productDetails()! });
  }

  /**
   * The null makes ngOnInit() of the new page take the product as it is, without another request.
   */
  protected viewProductDetails(product: ProductSearchResult): void {
    void this.stack.open('ProductDetailPage', { productId: null, product });
  }

  protected viewSimilarProducts(): void {
    void this.stack.open('SimilarProductsPage', { product: this.productDetails()! });
  }

  protected readonly openBrowser = openWebAddress;

  // How it loads

  ngOnInit(): void {
    // An id wins over a product when both are given, so the details are then fetched afresh.
    const productId = this.productId();
    if (productId) void this.loadProductDetails(productId);
    else if (this.product()) this.show(this.product()!);
  }

  /**
   * Prices and availability are requested only if the user may see them.
   */
  private async loadProductDetails(productId: string): Promise<void> {
    const { showPrices, showAvailability } = this.permissions;
    const wanted = { includePricing: showPrices, includeAvailability: showAvailability };
    const answer = await this.messages
      .whileLoading('Loading product details…', () => this.search.doSearchByProductIds([productId], wanted))
      .catch(() => undefined);
    // A failed search arrives here as undefined and an unknown id as an answer without products;
    // both leave product undefined and share the alert below.
    const [product] = productsOf(answer, this.generalData.data()!);
    if (product) {
      this.show(product);
      return;
    }
    const alert = await this.messages.alert({
      message: 'There was an error loading the product. Please try again later.',
    });
    // The page waits until the alert has been dismissed, so that it does not vanish from under the
    // message.
    await alert.onDidDismiss();
    await this.stack.close();
  }

  /**
   * The product is set first, so it is on screen whatever becomes of the calls that follow.
   */
  private show(product: ProductSearchResult): void {
    this.productDetails.set(product);
    const { zuvProductId, catalogNumber, manufacturerCode } = product;
    // A product without this id is not recorded as viewed, though the analytics event is still
    // sent. A failure is only logged.
    if (zuvProductId) void this.catalog.addProductToRecentlyViewedProducts(zuvProductId).catch(logFault);
    this.analytics.sendProductDetailScreenView(zuvProductId, catalogNumber, manufacturerCode);
    // Not awaited: the list stays empty until the answer comes.
    this.findSimilar(product, 4).then(
      (products) => this.similarProducts.set(products),
      logFault, // the page works without them
    );
  }
}
