import { Injectable, inject } from '@angular/core';
import { format } from 'date-fns';
import type { AddToCartRequest, CartLineItemRequest } from '../../models/add-to-cart-request';
import type {
  CartReply,
  CartUpdateResult,
  Discount,
  LineChangeReply,
  LsiCartLine,
  SavedItemsReply,
} from '../../models/cart';
import type { Cart } from '../../models/general-data';
import type { ProductSearchResult } from '../../models/product-search-result';
import { shippingOptionsOf } from '../../models/shipping-matrix-entry-wrapper';
import type { ShippingMatrixEntry } from '../../models/shipping-matrix-entry-wrapper';
import { BackendClient, BackendError, quoted } from '../../services/backend-client';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';
import { Messages } from '../../services/messages';

/** Lines in a cart, those saved for later included. */
const MOST_LINES = 250;

/** What an order needs to know of a product; lines of lists and quotes have it too. */
export type OrderableProduct = Partial<
  Pick<
    ProductSearchResult,
    | 'zuvProductId'
    | 'catalogNumber'
    | 'manufacturerCode'
    | 'stockIndicator'
    | 'price'
    | 'priceUnitOfMeasure'
    | 'partNumber'
    | 'partDescription'
    | 'isCustom'
  >
>;

/** Where a product comes from, when not from the catalog. */
export interface LineOrigin {
  quoteId?: string;
  quoteLineId?: string;
  /** The builder tells the user itself what it has added. */
  isFromProductBuilder?: boolean;
  /** The catalog's product for what was chosen in the builder. */
  matchup?: { MfrCode: string; CatalogNumber: string };
}

/** A change of one line says which form of the reply it understands. */
const VERSION = '1';

type Lines = Omit<AddToCartRequest, 'cartId' | 'siteId'>;

interface WireReel {
  toCacheable(): object;
}

/** Reads and changes the active cart. */
@Injectable({ providedIn: 'root' })
export class CartRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);

  /** Counts the changes begun, so that a reading notices the one that overtakes it. */
  private changes = 0;
  private lastChange: Promise<unknown> = Promise.resolve();

  /** The active cart may be one no longer: it is looked for before its next use. */
  private doubt?: { news?: string };

  // Adding. The reply becomes the active cart. The user is told how it went: callers only end their indicator.

  addItemToCart(product: OrderableProduct, quantity: number, origin: LineOrigin = {}): Promise<Cart> {
    return this.addLine({ lineItems: [lineItemOf(product, quantity, origin)] }, !origin.isFromProductBuilder);
  }

  addBuilderItemToCart(item: object): Promise<Cart> {
    return this.addLine({ lineItems: [], pbItemString: JSON.stringify(item), pbItemSearchData: {} }, false);
  }

  addSingleReelToCart(reel: WireReel): Promise<Cart> {
    return this.addLine({ lineItems: [], singleReelString: JSON.stringify(reel.toCacheable()) });
  }

  addParallelReelToCart(reel: WireReel): Promise<Cart> {
    return this.addLine({ lineItems: [], parallelReelString: JSON.stringify(reel.toCacheable()) });
  }

  /** Adds all lines or none. */
  async addAllItemsToCart(lineItems: CartLineItemRequest[]): Promise<void> {
    await this.add({ lineItems }, lineItems.length);
    void this.showAdded('Item(s) added to your cart.', 3000);
  }

  async addAllStandardQuoteItemsToCart(quoteId: string, lineCount: number): Promise<void> {
    await this.addQuote(quoteId, () => this.requireRoom(lineCount));
  }

  /** Adds a quote whatever the number of its lines. */
  async addAllLotQuoteItemsToCart(quoteId: string): Promise<void> {
    await this.addQuote(quoteId);
  }

  private async addQuote(quoteId: string, check?: () => Promise<void>): Promise<void> {
    await this.addInTurn(async () => {
      await check?.();
      const body = { quoteId, websiteId: this.generalData.getWebsite().Id };
      this.generalData.setActiveCart(await this.backend.apex<Cart>('POST', '/Mobile/QuoteAddAllItemsToCart', body));
      this.events.publish('quote:added:cart');
    });
    void this.showAdded('Item(s) added to your cart.');
  }

  private async addLine(line: Lines, tellUser = true): Promise<Cart> {
    const cart = await this.add(line, 1, tellUser);
    if (tellUser) void this.showAdded('Item added to your cart.');
    return cart;
  }

  private add(lines: Lines, count: number, tellUser = true): Promise<Cart> {
    return this.addInTurn(async () => {
      await this.requireRoom(count);
      const body: AddToCartRequest = {
        cartId: this.generalData.getActiveCart().Id,
        siteId: this.generalData.getWebsite().Id,
        ...lines,
      };
      const cart = await this.backend.apex<Cart>('POST', '/CartLine', body);
      this.generalData.setActiveCart(cart);
      this.events.publish('analytics:addToCart', body);
      return cart;
    }, tellUser);
  }

  private async requireRoom(newLines: number): Promise<void> {
    if ((await this.countLines()) + newLines <= MOST_LINES) return;
    void this.generalData.showTooManyItemsAlert();
    throw new Error('Error adding to cart! Item(s) not added.  No more than 250 items can be added to the cart.');
  }

  /** On a bad connection a user must not believe that the cart holds what it does not. */
  private async addInTurn<T>(adding: () => Promise<T>, tellUser = true): Promise<T> {
    try {
      return await this.inTurn(async () => {
        await this.findActiveCart();
        return adding();
      });
    } catch (error) {
      if (tellUser && error instanceof BackendError)
        void this.messages.alert({ header: 'Error adding to cart!', subHeader: 'Item(s) not added.' });
      throw error;
    }
  }

  /** Tells the user, with a way to the cart. */
  showAdded(message: string, duration = 5000) {
    const view = { text: 'VIEW', handler: () => this.events.publish('go:to:cart') };
    return this.messages.toast({ message, duration, buttons: [view] });
  }

  // Reading

  retrieveCart(): Promise<CartReply> {
    return this.upToDate(() => this.backend.apex('POST', '/Mobile/RetrieveCart', this.generalData.cartContext()));
  }

  retrieveCartSavedItems(): Promise<SavedItemsReply> {
    return this.upToDate(() =>
      this.backend.apex('POST', '/Mobile/RetrieveCartSavedItems', this.generalData.cartContext()),
    );
  }

  /** Looks for the cart that is active now, as after one has become a quote request; if need be once more later. */
  async reloadActiveCart(): Promise<void> {
    this.doubtActiveCart();
    await this.findActiveCart().catch(() => undefined);
  }

  /** For a cart that may have become something else without an answer; if it has, the user gets the news. */
  doubtActiveCart(news?: string): void {
    this.doubt = { news };
  }

  private async findActiveCart(): Promise<void> {
    if (!this.doubt) return;
    const { news } = this.doubt;
    const [websiteId, userId] = [quoted(this.generalData.getWebsite().Id), quoted(this.generalData.getUserId())];
    const result = await this.backend.query<Cart>(
      'SELECT Id, Account__c, Account__r.Status__c, Status__c, Total_Cart_Lines__c, Items_In_Cart__c, Total_Cart_Items__c,' +
        ' LastModifiedDate, Session_Id__c, Subtotal__c FROM Cart__c' +
        ` WHERE Website__c = ${websiteId} AND Cart_Owner__c = ${userId} AND Status__c = 'Active' LIMIT 1`,
    );
    const cart = result.records[0];
    if (!cart) return;
    this.doubt = undefined;
    const known = this.generalData.getActiveCart();
    // Of a cart that is still the same, more is known than was asked for.
    this.generalData.setActiveCart(cart.Id === known.Id ? { ...known, ...cart } : cart);
    if (news && cart.Id !== known.Id) void this.messages.alert({ message: news });
  }

  getNumberItemsSavedForLater(): Promise<number> {
    return this.upToDate(() => this.countLines('Is_Saved_For_Later__c = true AND '));
  }

  getNumberOfProductPhotosInCart(): Promise<number> {
    const photos = 'Is_Custom__c = true AND Is_Saved_For_Later__c = false AND Is_Attachment__c = true AND ';
    return this.upToDate(() => this.countLines(photos));
  }

  getNumberCartLinesFromQuotes(): Promise<number> {
    return this.countLines('', ' AND Sales_Quote__c != NULL');
  }

  private async countLines(before = '', after = ''): Promise<number> {
    const cartId = quoted(this.generalData.getActiveCart().Id);
    const query = `SELECT COUNT() FROM Cart_Line__c WHERE ${before}Cart__c = ${cartId}${after}`;
    return (await this.backend.query(query)).totalSize;
  }

  // Changing lines. The caller takes the cart of the reply as the active one.

  removeCartLine(cartLineId: string): Promise<LineChangeReply> {
    return this.changeLines('/Mobile/RemoveCartItem', { cartLineId, ...this.cartAndWebsite(), version: VERSION });
  }

  removeAllCartLines(): Promise<Cart> {
    return this.changeLines('/Mobile/RemoveAllCartItems', this.cartAndWebsite());
  }

  updateCartItemQuantity(cartLineId: string, quantity: number | string): Promise<LineChangeReply> {
    const body = { cartLineId, ...this.cartAndWebsite(), quantity, version: VERSION };
    return this.changeLines('/Mobile/UpdateCartItemQuantity', body);
  }

  moveCartItemToSavedForLater(cartLineId: string): Promise<Cart> {
    return this.changeLines('/Mobile/MoveCartLine', { ...this.cartAndWebsite(), cartLineId, saved: true });
  }

  moveSavedCartItemToCart(cartLineId: string): Promise<Cart> {
    return this.changeLines('/Mobile/MoveCartLine', { ...this.cartAndWebsite(), cartLineId, saved: false });
  }

  moveAllSavedCartItemsToCart(): Promise<Cart> {
    return this.changeLines('/Mobile/MoveAllCartLine', this.cartAndWebsite());
  }

  /** An empty note deletes the stored one. */
  saveCartLineNote(note: string, cartLineId: string): Promise<void> {
    return this.inTurn(() => this.backend.update('Cart_Line__c', { Id: cartLineId, Notes__c: note }));
  }

  /** `fileBody` is the photo as Base64 without a data address around it. */
  saveCartLineByPhoto(notes: string, quantity: number, filename: string, fileBody: string): Promise<Cart> {
    const add = () => {
      const cartId = this.generalData.getActiveCart().Id;
      return this.backend.apex<Cart>('POST', '/Mobile/PhotoUpload', { cartId, notes, quantity, filename, fileBody });
    };
    return this.addInTurn(add, false); // the page tells of a failure itself
  }

  reorderOrder(orderId: string): Promise<{ success: boolean; currentCart: Cart; errorMessages?: string[] }> {
    return this.change('/Mobile/Reorder', { orderId, cartId: this.generalData.getActiveCart().Id });
  }

  // Payment, shipping and discounts

  async updatePaymentMethod(cartId: string, paymentMethodId: string): Promise<CartUpdateResult> {
    const websiteId = this.generalData.getWebsite().Id;
    const body = { cartId, paymentMethodId, websiteId };
    const reply = await this.change<CartReply & Pick<CartUpdateResult, 'shippingMatrixEntries'>>(
      '/Mobile/PaymentMethod',
      body,
    );
    return {
      cart: reply.currentCart,
      shippingMatrixEntries: reply.shippingMatrixEntries,
      shippingMatrixEntryWrappers: shippingOptionsOf(reply.shippingMatrixEntryWrappers),
      cartLines: reply.lsiCartLines,
      invalidProducts: reply.invalidProducts,
      anyItemsHidePrice: reply.anyItemsHidePrice,
      quoteItemsMap: reply.quoteItemsMap ?? {},
    };
  }

  updateShippingMethod(shippingMatrixEntryId: string): Promise<Cart> {
    return this.change('/Mobile/CartUpdateShipping', { ...this.cartAndWebsite(), shippingMatrixEntryId });
  }

  /** Stores the cart and its lines as the user left them; the checkout starts from there. */
  cartProceedToShipping(cart: Cart, showCarrierNumber: boolean, lines: readonly LsiCartLine[]): Promise<Cart> {
    const websiteId = this.generalData.getWebsite().Id;
    const lsiCartLinesJson = JSON.stringify(lines);
    return this.change('/Mobile/CartProceedNext', { cart, websiteId, showCarrierNumber, lsiCartLinesJson });
  }

  /** "success", or another text when it could not be applied. */
  applyCartDiscount(cartId: string, discountId: string): Promise<string> {
    return this.change('/Mobile/ApplyCartDiscount', { cartId, discountId });
  }

  /** "success", or another text when it is still there. */
  removeCartDiscount(cartId: string): Promise<string> {
    return this.change('/Mobile/RemoveCartDiscount', { cartId });
  }

  /** The website's discounts that count today. */
  async getDiscountsForWebsite(): Promise<Discount[]> {
    const result = await this.backend.query<Discount>(
      'SELECT Id, Name, Discount_Code__c, Discount_Percentage__c, End_Date__c, Start_Date__c FROM Discount__c' +
        ` WHERE Website__c = ${quoted(this.generalData.getWebsite().Id)}`,
    );
    return (result?.records ?? []).filter((discount) => isValidOn(new Date(), discount));
  }

  getShippingMatrixEntries(websiteId: string): Promise<ShippingMatrixEntry[]> {
    return this.backend.apex('POST', '/Mobile/GetShippingMatrix', { websiteId });
  }

  // Turns

  private cartAndWebsite() {
    return { cartId: this.generalData.getActiveCart().Id, websiteId: this.generalData.getWebsite().Id };
  }

  private change<Reply>(path: string, body: object): Promise<Reply> {
    return this.inTurn(() => this.backend.apex<Reply>('POST', path, body));
  }

  private changeLines<Reply>(path: string, body: object): Promise<Reply> {
    return this.inTurn(async () => {
      const reply = await this.backend.apex<Reply>('POST', path, body);
      await this.refreshLines();
      return reply;
    });
  }

  /** Reads the active cart's lines again after a change, for the product builder, which shows them too. */
  async refreshLines(): Promise<void> {
    await this.generalData.getCurrentCartLines();
    this.events.publish('productConfig:myOrder:update');
    this.events.publish('productConfig:myOrder:update:cart');
    this.events.publish('productConfig:myOrder:update:category');
  }

  /**
   * For a change that comes with another cart, such as that of the active account. Whatever is under way with the
   * old cart ends first, and what comes later begins with the new one. Inside `change`, ask for the active cart's
   * id, send the request and take the cart of the reply as the active one.
   */
  takeTurn<Reply>(change: () => Promise<Reply>): Promise<Reply> {
    return this.inTurn(change);
  }

  /** One change after the other: the cart of a reply is never older than the one before it. */
  private inTurn<Reply>(change: () => Promise<Reply>): Promise<Reply> {
    this.changes++;
    const reply = this.lastChange.then(change);
    this.lastChange = reply.catch(() => undefined);
    return reply;
  }

  /** Reads again what a change has overtaken. */
  private async upToDate<Reply>(read: () => Promise<Reply>): Promise<Reply> {
    for (;;) {
      await this.lastChange;
      await this.findActiveCart();
      const changes = this.changes;
      const reply = await read();
      if (changes === this.changes) return reply;
    }
  }
}

/** By calendar day on this device; a discount without a first or last day never counts. */
export function isValidOn(today: Date, { Start_Date__c: start, End_Date__c: end }: Discount): boolean {
  const day = format(today, 'yyyy-MM-dd');
  return !!start && !!end && start.slice(0, 10) <= day && day <= end.slice(0, 10);
}

function lineItemOf(product: OrderableProduct, quantity: number, origin: LineOrigin): CartLineItemRequest {
  const { quoteId, quoteLineId, isFromProductBuilder, matchup } = origin;
  return {
    productId: product.zuvProductId,
    catalogNumber: product.catalogNumber,
    manufacturerCode: product.manufacturerCode,
    stockIndicator: product.stockIndicator,
    costPerUnit: product.price,
    quantity,
    costUnitOfMeasure: product.priceUnitOfMeasure,
    partNumber: product.partNumber,
    partDescription: product.partDescription,
    isCustom: product.isCustom,
    pbMatchupMfrCat: matchup && `${matchup.MfrCode}||${matchup.CatalogNumber}`.toUpperCase(),
    isFromProductBuilder,
    ...(quoteId && { quoteId, quoteLineId }),
  };
}
