import { AmountPipe } from '../../../components/amount.pipe';
import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, signal, viewChild } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { LotQuoteComponent } from '../../../components/cart-line/lot-quote.component';
import { CartBreadcrumbsComponent } from '../../../components/checkout/cart-breadcrumbs.component';
import { OrderSummaryComponent } from '../../../components/checkout/order-summary.component';
import { infoDialogLook } from '../../../components/info-dialog/info-dialog.component';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { MOST_PHOTOS, invalidProductsText, isLotQuote } from '../../../models/cart';
import type { CartReply, Discount, LotGroups, LsiCartLine } from '../../../models/cart';
import type { Cart } from '../../../models/general-data';
import { shippingOptionsOf } from '../../../models/shipping-matrix-entry-wrapper';
import type { ShippingMatrixEntryWrapper } from '../../../models/shipping-matrix-entry-wrapper';
import { StringUtil } from '../../../models/string-util';
import { CartRequests } from '../../../services/cart-requests';
import { injectEvents } from '../../../services/events';
import { GeneralDataService } from '../../../services/general-data.service';
import { GoogleAnalyticsService } from '../../../services/google-analytics.service';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/page-stack';
import { SoftKeyboard } from '../../../services/soft-keyboard';
import { CartLines } from '../cart-lines';
import { CartRowComponent } from '../cart-row/cart-row.component';
import { hasItemWithNoPrice, requiresApproval } from '../cart-rules';
import { DiscountCodeComponent } from '../discount-code/discount-code.component';
import { LineActions } from '../line-actions';
import { RemovableLineComponent } from '../removable-line.component';

const ON_ACCOUNT = 'On Account';
const CREDIT_CARD = 'Credit Card';
type CarrierFields = Pick<Cart, 'Carrier__c' | 'Carrier_Account_Number__c'>;

/** The active cart: its lines, what they come to, and the ways on to an order or a quote. */
@Component({
  selector: 'shopping-cart',
  imports: [
    CartBreadcrumbsComponent,
    CartRowComponent,
    AmountPipe,
    DiscountCodeComponent,
    HeaderWarningComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    LotQuoteComponent,
    OrderSummaryComponent,
    PageHeaderComponent,
    RemovableLineComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './shopping-cart.component.html',
  styleUrl: './shopping-cart.component.scss',
})
export class ShoppingCartComponent {
  private readonly actions = inject(LineActions);
  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(CartRequests);
  protected readonly stack = injectPageStack();
  protected readonly keyboard = inject(SoftKeyboard);
  private readonly content = viewChild.required(IonContent);

  // What the user sees

  protected readonly permissions = computed(() => this.generalData.getPermissions());
  protected readonly sitePhone = this.generalData.getWebsite()['Phone__c'];
  protected readonly hasActiveAccount = !!this.generalData.getActiveAccount()?.Id;

  protected readonly lines = new CartLines();
  protected readonly loaded = signal(false);
  protected readonly isLotQuote = isLotQuote;
  protected readonly lots = signal<LotGroups>({});
  protected readonly invalidProductsString = signal('');
  protected readonly excessCustomImages = computed(
    () => this.lines.all().filter((line) => line.cartLine.Is_Attachment__c).length > MOST_PHOTOS,
  );

  protected readonly shippingOptions = signal<readonly ShippingMatrixEntryWrapper[]>([]);
  private readonly typedCarrier = signal<CarrierFields>({});
  /** The active cart with what was typed here, and without a shipping option that is no longer offered. */
  protected readonly cart = computed<Cart>(() => {
    const cart = { ...this.generalData.getActiveCart(), ...this.typedCarrier() };
    const isOffered = this.shippingOptions().some((option) => option.id === cart.Shipping_Matrix_Entry__c);
    return isOffered ? cart : { ...cart, Shipping_Matrix_Entry__c: null };
  });
  protected readonly shippingOption = computed(() =>
    this.shippingOptions().find((option) => option.id === this.cart().Shipping_Matrix_Entry__c),
  );
  protected readonly takesCarrier = computed(
    () => !!this.permissions().allowCarrierNumbers && !!this.shippingOption()?.allowCustomerCarrierAccountNumbers,
  );

  private readonly anyItemsHidePrice = signal(false);
  protected readonly paymentMethods = computed(() => {
    const allowsCard =
      this.permissions().allowCreditCardPayment &&
      !this.anyItemsHidePrice() &&
      !hasItemWithNoPrice(this.lines.all()) &&
      !requiresApproval(
        this.generalData.getProfile()['Name'],
        this.generalData.getContact(),
        this.cart().Subtotal__c,
        this.lines.all(),
      );
    return allowsCard ? [ON_ACCOUNT, CREDIT_CARD] : [ON_ACCOUNT];
  });

  protected readonly discounts = signal<readonly Discount[]>([]);
  protected readonly discount = computed(() =>
    this.discounts().find((discount) => discount.Id === this.cart().Discount__c),
  );
  protected readonly allCartLinesFromQuote = computed(() =>
    this.lines.all().every((line) => line.cartLine.Sales_Quote__c),
  );

  protected readonly canAddAllToMyList = computed(
    () =>
      this.permissions().allowSaveCarts &&
      this.stack.has('MyListAddPage') &&
      this.lines.all().some((line) => !line.cartLine.Is_Custom__c),
  );
  protected readonly canRequestQuote = computed(
    () => this.permissions().allowRequestQuote && !this.excessCustomImages() && this.stack.has('BuildQuotePage'),
  );
  protected readonly canOrder = computed(
    () => this.hasActiveAccount && this.permissions().allowWebOrders && !this.keyboard.isOpen(),
  );
  protected readonly isDisabled = signal(true);

  constructor() {
    this.events.on('cartLines:updated', () => this.load());
    this.events.on('cart:updated', () => {
      this.setDisabled();
      if (!this.actions.isStoring) this.isOutdated = true;
    });
    inject(DestroyRef).onDestroy(() => this.actions.saveWhatWasTyped(this.lines));
  }

  // What the user does with lines

  protected async updateItemQuantity(id: string): Promise<void> {
    const saving = this.actions.saveQuantity(this.lines, id, 'Updating quantity…');
    this.setDisabled();
    const reply = await saving;
    if (reply) this.takeOptions(shippingOptionsOf(reply.shippingMatrixEntryWrappers));
  }

  protected async removeCartItem({ cartLine: { Id: id } }: LsiCartLine): Promise<void> {
    if (!(await this.actions.confirmRemoval()) || !this.lines.find(id)) return;
    const reply = await this.trying('Removing item…', () => this.requests.removeCartLine(id));
    if (!reply) return;
    this.countRemoval(this.lines.find(id));
    this.lines.remove(id);
    this.takeOptions(shippingOptionsOf(reply.shippingMatrixEntryWrappers));
    this.actions.store(reply.currentCart);
  }

  protected async removeAllItems(): Promise<void> {
    const message = 'Are you sure you want to remove all items from the cart?';
    if (!(await this.messages.confirm({ header: 'Remove All Items', message }, 'Remove', 'Cancel'))) return;
    const cart = await this.trying('Removing all items…', () => this.requests.removeAllCartLines());
    if (!cart) return;
    this.countRemoval(...this.lines.all());
    this.lines.take([]);
    this.takeOptions(this.shippingOptions());
    this.actions.store(cart);
  }

  protected showOptions(line: LsiCartLine): void {
    const saveForLater = { text: 'Save For Later', handler: () => void this.saveForLater(line.cartLine.Id) };
    void this.actions.showOptions(this.lines, line, saveForLater);
  }

  private async saveForLater(id: string): Promise<void> {
    const cart = await this.requests.moveCartItemToSavedForLater(id).catch(() => undefined);
    const line = this.lines.find(id);
    if (!cart || !line) return;
    this.countRemoval(line);
    this.lines.remove(id);
    this.takeOptions(this.shippingOptions());
    this.events.publish('savedForLater:updated');
    this.actions.store(cart);
    await this.messages.toast({
      message: 'Your items were saved for later.',
      duration: 5000,
      buttons: [{ text: 'VIEW', handler: () => this.events.publish('go:to:savedForLater') }],
    });
  }

  private countRemoval(...lines: (LsiCartLine | undefined)[]): void {
    this.analytics.sendRemoveFromCartEvent(
      lines.map((line) => ({
        productId: line?.cartLine.Product_ID__c,
        catalogNumber: line?.cartLine.Catalog_Number__c,
        manufacturerCode: line?.cartLine.Manufacturer_Code__c,
        quantity: Number(line?.cartLine.Quantity_Ordered__c),
      })),
    );
  }

  protected async addAllToMyList(): Promise<void> {
    const page: string = 'MyListAddPage';
    if (this.stack.has(page))
      await this.stack.openModal(page, { idToAdd: this.cart().Id, itemCount: this.lines.all().length });
  }

  // What the user chooses for the order

  protected async applyDiscount(discount: Discount): Promise<void> {
    const apply = () => this.requests.applyCartDiscount(this.cart().Id, discount.Id);
    if (!(await this.changeDiscount('Applying discount…', apply)))
      await this.messages.alert({ header: 'Error', message: 'There was an error applying the discount.' });
  }

  protected async removeDiscount(): Promise<void> {
    const remove = () => this.requests.removeCartDiscount(this.cart().Id);
    if (await this.changeDiscount('Removing discount…', remove)) await this.content().scrollToBottom();
    else await this.messages.alert({ header: 'Error', message: 'There was an error removing the discount.' });
  }

  private async changeDiscount(indicator: string, change: () => Promise<string>): Promise<boolean> {
    const reply = await this.trying(indicator, async () =>
      (await change()) === 'success' ? this.requests.retrieveCart() : undefined,
    );
    if (reply) this.take(reply);
    return !!reply;
  }

  protected async updatePaymentMethod(method: string): Promise<void> {
    if (method === this.cart().Payment_Method__c) return;
    const change = () => this.requests.updatePaymentMethod(this.cart().Id, method);
    const result = await this.trying('Updating payment…', change);
    if (!result) return this.actions.tellUnsaved();
    this.takeOptions(result.shippingMatrixEntryWrappers);
    this.actions.store(result.cart);
  }

  protected async showShippingOptions(): Promise<void> {
    const params = {
      shippingOptions: this.shippingOptions(),
      currentOption: this.shippingOption(),
      showPrices: StringUtil.lowercaseEquals(this.cart().Payment_Method__c, CREDIT_CARD),
    };
    const option = await this.stack.openModal<ShippingMatrixEntryWrapper>(
      'ShippingOptionSelectPage',
      params,
      infoDialogLook,
    );
    if (!option?.id || option.id === this.shippingOption()?.id) return;
    const cart = await this.trying('Updating shipping…', () => this.requests.updateShippingMethod(option.id));
    if (!cart) return this.actions.tellUnsaved();
    if (!option.allowCustomerCarrierAccountNumbers) this.typeCarrier({ Carrier__c: '', Carrier_Account_Number__c: '' });
    this.takeOptions(this.shippingOptions());
    this.actions.store(cart);
  }

  protected typeCarrier(fields: CarrierFields): void {
    this.typedCarrier.update((typed) => ({ ...typed, ...fields }));
  }

  // The ways on

  protected async goToNextPage(): Promise<void> {
    if (this.isDisabled()) return;
    this.isDisabled.set(true);
    const subHeader = this.orderProblem();
    const cart = subHeader ? undefined : await this.proceed();
    this.isDisabled.set(false);
    if (subHeader) await this.messages.alert({ subHeader });
    else if (cart) await this.openCheckout(cart);
    else await this.actions.tellUnsaved();
  }

  private orderProblem(): string | undefined {
    const cart = this.cart();
    if (!cart.Shipping_Matrix_Entry__c) return 'Please select a shipping method to proceed.';
    if (!this.paymentMethods().includes(cart.Payment_Method__c ?? ''))
      return 'Please select a payment method to proceed.';
    if (!this.lines.all().length) return 'Please add at least one item to your cart to proceed.';
    if (this.takesCarrier() && !cart.Carrier__c && cart.Carrier_Account_Number__c)
      return 'Please enter a carrier to proceed.';
    return this.lines.check();
  }

  private async proceed(): Promise<Cart | undefined> {
    const lines = this.lines.all();
    const request = this.requests.cartProceedToShipping(this.cart(), this.takesCarrier(), lines);
    const cart = await request.catch(() => undefined);
    if (!cart) return undefined;
    for (const { cartLine } of lines) this.lines.saved(cartLine.Id, cartLine.Quantity_Ordered__c);
    this.typedCarrier.set({});
    return cart;
  }

  private async openCheckout(cart: Cart): Promise<void> {
    this.actions.store(cart);
    this.isOutdated = true;
    await this.stack.open('CheckoutAddressPage');
  }

  protected async requestAQuote(): Promise<void> {
    if (this.lines.check()) return;
    // The quote request is made of the cart as it is stored.
    for (const { cartLine } of this.lines.unsaved())
      if (!(await this.actions.saveQuantity(this.lines, cartLine.Id, 'Updating quantity…'))) return;
    this.events.publish('cart:request:quote', this.cart().Id);
    await this.stack.closeModal();
  }

  // How it loads

  /** Something else than this page has changed the cart, or may have. */
  private isOutdated = true;
  private loads = 0;

  /** The page is about to be seen: at first, and after a page over it has closed. */
  entered(): void {
    if (this.isOutdated) void this.load('Loading cart…');
  }

  private async load(indicator?: string): Promise<void> {
    const mine = ++this.loads;
    this.isOutdated = false;
    const read = () => Promise.all([this.requests.retrieveCart(), this.requests.getDiscountsForWebsite()]);
    try {
      const [reply, discounts] = await (indicator ? this.messages.whileLoading(indicator, read) : read());
      if (mine !== this.loads) return;
      this.discounts.set(discounts);
      this.take(reply);
    } catch {
      if (mine !== this.loads) return;
      const alert = await this.messages.alert({ header: 'Error', message: 'There was an error loading your cart.' });
      await alert.onDidDismiss();
      await this.stack.closeModal();
    }
  }

  private take(reply: CartReply): void {
    this.lines.take(reply.lsiCartLines);
    this.shippingOptions.set(shippingOptionsOf(reply.shippingMatrixEntryWrappers));
    this.anyItemsHidePrice.set(!!reply.anyItemsHidePrice);
    this.invalidProductsString.set(invalidProductsText(reply.invalidProducts));
    this.lots.set(reply.quoteItemsMap ?? {});
    this.loaded.set(true);
    this.actions.store(reply.currentCart);
  }

  /** After every change: what can be shipped how, and whether every price shows. */
  private takeOptions(options: readonly ShippingMatrixEntryWrapper[]): void {
    this.shippingOptions.set(options);
    this.anyItemsHidePrice.set(this.lines.all().some((line) => line.showPrices !== true));
  }

  private setDisabled(): void {
    this.isDisabled.set(!this.lines.all().length || this.excessCustomImages() || this.lines.errors().size > 0);
  }

  private trying<T>(indicator: string, work: () => Promise<T>): Promise<T | undefined> {
    return this.messages.whileLoading(indicator, work).catch(() => undefined);
  }
}
