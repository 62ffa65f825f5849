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
import type { Cart, CartLine } from '../../models/general-data';
import type { ProductSearchResult } from '../../models/product-search-result';
import { shippingOptionsOf } from '../../models/shipping-matrix-entry-wrapper';
import { BackendError, ExplainedFailure } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { failureText } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import type { ReelKind } from '../builder/reel-records';
import { ActiveCart, MAX_LINES, isSavedSince } from './active-cart';
import type { CartAddition, StoredCart, StoredLine } from './active-cart';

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
  isFromProductBuilder?: boolean;
  /** What was chosen in the builder: maker and catalog number. */
  pbMatchupMfrCat?: string;
}

export interface ReorderReply {
  success: boolean;
  currentCart: Cart;
  errorMessages?: string[];
}

/** For whoever was told that it has failed, and may be about to order without it. */
const ADDED_LATE = 'What you added has reached your cart after all. Please check it before you order.';

/** A change of one line says which form of the reply it understands. */
const VERSION = '1';

type Lines = Omit<AddToCartRequest, 'cartId' | 'siteId'>;

/** What is sent; and, in case the reply is lost, whether it has worked and a reply made of the cart's contents. */
type CartRequest<Reply> = [
  path: string,
  body: { cartId: string; [member: string]: unknown },
  hasWorked: (cart: StoredCart) => boolean,
  replyOf: (contents: CartReply) => Reply,
];

/** Reads and changes the active cart. */
@Injectable({ providedIn: 'root' })
export class CartRequests {
  private readonly active = inject(ActiveCart);
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);

  // Adding. The reply becomes the active cart. The user is told how it went: callers only end their indicator.

  async addItemToCart(product: OrderableProduct, quantity: number, origin: LineOrigin = {}): Promise<void> {
    await this.add({ lineItems: [lineItemOf(product, quantity, origin)] }, 1);
    void this.showAdded('Item added to your cart.');
  }

  // The builder and its editors tell themselves what they have added. `late` follows if that reaches the cart after all,
  // though it seemed to fail.

  async addBuilderItemToCart(item: object): Promise<void> {
    await this.add({ lineItems: [], pbItemString: JSON.stringify(item), pbItemSearchData: {} }, 1);
  }

  /** What the builder found in the catalog. The line doesn't name its `variant`, but another one is another addition. */
  async addMatchupToCart(
    product: OrderableProduct,
    quantity: number,
    pbMatchupMfrCat: string,
    variant: string | undefined,
    late: () => void,
  ): Promise<void> {
    const item = lineItemOf(product, quantity, { isFromProductBuilder: true, pbMatchupMfrCat });
    await this.add({ lineItems: [item] }, 1, late, variant);
  }

  async addReelToCart(kind: ReelKind, reel: object, late: () => void): Promise<void> {
    const text = JSON.stringify(reel);
    const line = kind === 'single' ? { singleReelString: text } : { parallelReelString: text };
    await this.add({ lineItems: [], ...line }, 1, late);
  }

  /** Each time a reel is added, it gets a new line: only the newest one stays, with what was entered in the cart. */
  async replaceOutdatedLines(reelId: string): Promise<void> {
    const { records } = await this.active.upToDate(() =>
      this.backend.query<Pick<CartLine, 'Id' | 'Quantity_Ordered__c' | 'Notes__c'>>(
        `SELECT Id, Quantity_Ordered__c, Notes__c FROM Cart_Line__c WHERE Cart__c = ${quoted(this.active.id)}` +
          ` AND Wire_Reel_Id__c = ${quoted(reelId)} ORDER BY Sort_Order__c DESC`,
      ),
    );
    const [newest, ...outdated] = records;
    if (!outdated.length) return;
    const take = ({ currentCart }: LineChangeReply) => this.generalData.setActiveCart(currentCart);
    const quantity = Math.max(...records.map((line) => Number(line.Quantity_Ordered__c ?? 1)));
    if (quantity !== Number(newest.Quantity_Ordered__c ?? 1))
      take(await this.updateCartItemQuantity(newest.Id, quantity));
    const note = records.find((line) => line.Notes__c)?.Notes__c;
    if (note && note !== newest.Notes__c) await this.saveCartLineNote(note, newest.Id);
    for (const { Id } of outdated) take(await this.removeCartLine(Id));
  }

  /** What has become of wire reels that were put into a cart; nothing is told of those that are in none. */
  async findReels(ids: readonly string[]): Promise<ReadonlyMap<string, 'in cart' | 'submitted'>> {
    if (!ids.length) return new Map();
    const { records } = await this.active.upToDate(() =>
      this.backend.query<Pick<CartLine, 'Wire_Reel_Id__c'> & { Cart__c: string }>(
        `SELECT Wire_Reel_Id__c, Cart__c FROM Cart_Line__c WHERE Wire_Reel_Id__c IN (${ids.map(quoted).join()})`,
      ),
    );
    const places = new Map(records.map((line) => [line.Wire_Reel_Id__c!, 'submitted' as 'in cart' | 'submitted']));
    for (const line of records) if (line.Cart__c === this.active.id) places.set(line.Wire_Reel_Id__c!, 'in cart');
    return places;
  }

  /** Adds all lines or none. */
  async addAllItemsToCart(lineItems: CartLineItemRequest[]): Promise<void> {
    await this.add({ lineItems }, lineItems.length);
    void this.showAdded('Item(s) added to your cart.', 3000);
  }

  async addAllStandardQuoteItemsToCart(quoteId: string, lineCount: number): Promise<void> {
    await this.addQuote(quoteId, lineCount);
  }

  /** Adds a quote whatever the number of its lines. */
  async addAllLotQuoteItemsToCart(quoteId: string): Promise<void> {
    await this.addQuote(quoteId, 0);
  }

  private async addQuote(quoteId: string, room: number): Promise<void> {
    const path = '/Mobile/QuoteAddAllItemsToCart';
    const adding = this.insert<Cart>({
      content: [path, quoteId],
      send: () => this.backend.apex('POST', path, { quoteId, websiteId: this.generalData.getWebsite().Id }),
      replyOf: cartOf,
      take: (cart) => this.generalData.setActiveCart(cart),
      canHoldIt: (line) => line.Sales_Quote__c === quoteId,
      room,
    });
    await this.telling(adding);
    this.events.publish('quote:added:cart');
    void this.showAdded('Item(s) added to your cart.');
  }

  private async add(lines: Lines, room: number, late?: () => void, variant?: string): Promise<void> {
    const bodyFor = (cartId: string) => ({ cartId, siteId: this.generalData.getWebsite().Id, ...lines });
    const adding = this.insert<Cart>({
      content: ['/CartLine', lines, variant],
      send: (cartId) => this.backend.apex('POST', '/CartLine', bodyFor(cartId)),
      replyOf: cartOf,
      take: (cart) => this.generalData.setActiveCart(cart),
      canHoldIt: holds(lines.lineItems.map(({ productId }) => productId)),
      room,
      late,
    });
    await this.telling(adding);
    this.events.publish('analytics:addToCart', bodyFor(this.active.id));
  }

  private insert<Reply>(addition: CartAddition<Reply>): Promise<Reply> {
    return this.active.add({
      ...addition,
      late: (reply) => {
        // Who has read it, and adds the same again, wants more of it.
        void this.showAdded(ADDED_LATE, 10_000, () => void this.active.review());
        addition.late?.(reply);
      },
    });
  }

  /**
   * Tells the user, and fails, if not even one more line fits into the cart after a change of account: what was quoted
   * for the present one leaves the cart with it.
   */
  async checkRoomWithoutQuotes(): Promise<void> {
    const count = this.active.upToDate(() => this.countLines('', ' AND Sales_Quote__c = NULL'));
    if ((await this.telling(count)) >= MAX_LINES) this.active.refuseFullCart();
  }

  /** Tells the user when adding has failed: the user must know what the cart holds. */
  private async telling<T>(adding: Promise<T>): Promise<T> {
    try {
      return await adding;
    } catch (error) {
      const text = failureText(error, 'Item(s) not added.');
      if (error instanceof ExplainedFailure) void this.messages.alert({ message: text });
      else if (error instanceof BackendError)
        void this.messages.alert({ header: 'Error adding to cart!', subHeader: text });
      throw error;
    }
  }

  /** Tells the user, with a way to the cart. */
  async showAdded(message: string, duration = 5000, wasRead?: () => void): Promise<void> {
    const view = { text: 'VIEW', handler: () => this.events.publish('go:to:cart') };
    const shown = this.messages.toast({ message, duration, buttons: [view] });
    // Who is quick opens the cart while the toast still appears.
    const forget = this.events.on('go:to:cart', async () => void (await shown).dismiss());
    await (await shown).onDidDismiss();
    forget();
    wasRead?.();
  }

  // Reading

  /** For whoever is about to see the cart: another device may have ordered it just now. */
  retrieveCart(): Promise<CartReply> {
    return this.active.upToDate(() => this.active.readCart('/Mobile/RetrieveCart'), false);
  }

  retrieveCartSavedItems(): Promise<SavedItemsReply> {
    return this.active.upToDate(() => this.active.readCart('/Mobile/RetrieveCartSavedItems'));
  }

  /** Agreed to be offered, like `models/agreed-helpers.ts`: the application itself calls `ActiveCart`. */
  reloadActiveCart(): Promise<void> {
    return this.active.reload();
  }

  getNumberItemsSavedForLater(): Promise<number> {
    return this.active.upToDate(() => this.countLines('Is_Saved_For_Later__c = true AND '));
  }

  getNumberOfProductPhotosInCart(): Promise<number> {
    const photos = 'Is_Custom__c = true AND Is_Saved_For_Later__c = false AND Is_Attachment__c = true AND ';
    return this.active.upToDate(() => this.countLines(photos));
  }

  getNumberCartLinesFromQuotes(): Promise<number> {
    return this.countLines('', ' AND Sales_Quote__c != NULL');
  }

  private async countLines(before = '', after = ''): Promise<number> {
    const query = `SELECT COUNT() FROM Cart_Line__c WHERE ${before}Cart__c = ${quoted(this.active.id)}${after}`;
    return (await this.backend.query(query)).totalSize;
  }

  // Changing lines. The caller takes the cart of the reply as the active one.

  removeCartLine(cartLineId: string): Promise<LineChangeReply> {
    const body = { cartLineId, ...this.cartAndWebsite(), version: VERSION };
    return this.changeLines('/Mobile/RemoveCartItem', body, ({ lines }) => !lineOf(lines, cartLineId), contentsOf);
  }

  removeAllCartLines(): Promise<Cart> {
    const isEmpty = ({ lines }: StoredCart) => lines.every((line) => line.Is_Saved_For_Later__c);
    return this.changeLines('/Mobile/RemoveAllCartItems', this.cartAndWebsite(), isEmpty, cartOf);
  }

  updateCartItemQuantity(cartLineId: string, quantity: number | string): Promise<LineChangeReply> {
    const body = { cartLineId, ...this.cartAndWebsite(), quantity, version: VERSION };
    const isStored = ({ lines }: StoredCart) => hasQuantity(lines, cartLineId, quantity);
    return this.changeLines('/Mobile/UpdateCartItemQuantity', body, isStored, contentsOf);
  }

  moveCartItemToSavedForLater(cartLineId: string): Promise<Cart> {
    return this.moveLine(cartLineId, true);
  }

  moveSavedCartItemToCart(cartLineId: string): Promise<Cart> {
    return this.moveLine(cartLineId, false);
  }

  private moveLine(cartLineId: string, saved: boolean): Promise<Cart> {
    const isThere = ({ lines }: StoredCart) => lineOf(lines, cartLineId)?.Is_Saved_For_Later__c === saved;
    return this.changeLines('/Mobile/MoveCartLine', { ...this.cartAndWebsite(), cartLineId, saved }, isThere, cartOf);
  }

  moveAllSavedCartItemsToCart(): Promise<Cart> {
    const isDone = ({ lines }: StoredCart) => !lines.some((line) => line.Is_Saved_For_Later__c);
    return this.changeLines('/Mobile/MoveAllCartLine', this.cartAndWebsite(), isDone, cartOf);
  }

  /** An empty note deletes the stored one. */
  async saveCartLineNote(note: string, cartLineId: string): Promise<void> {
    await this.active.set<unknown>({
      cartId: this.active.id,
      content: ['note', cartLineId, note],
      send: () => this.backend.update('Cart_Line__c', { Id: cartLineId, Notes__c: note }),
      find: async () => {
        const { records } = await this.backend.query<Pick<CartLine, 'Notes__c'>>(
          `SELECT Notes__c FROM Cart_Line__c WHERE Id = ${quoted(cartLineId)}`,
        );
        return records.some((line) => (line.Notes__c ?? '').trim() === note.trim()) || undefined;
      },
    });
  }

  /** `fileBody` is the photo as Base64 without a data address around it. */
  saveCartLineByPhoto(notes: string, quantity: number, filename: string, fileBody: string): Promise<Cart> {
    // The page tells of a failure itself.
    return this.insert<Cart>({
      content: [filename, notes, quantity],
      send: (cartId) => {
        const body = { cartId, notes, quantity, filename, fileBody };
        return this.backend.apex('POST', '/Mobile/PhotoUpload', body, LONG_REQUEST_TIME);
      },
      replyOf: cartOf,
      canHoldIt: holds([]),
      room: 0,
    });
  }

  reorderOrder(orderId: string): Promise<ReorderReply> {
    return this.insert<ReorderReply>({
      content: ['reorder', orderId],
      send: (cartId) => this.backend.apex('POST', '/Mobile/Reorder', { orderId, cartId }),
      replyOf: ({ currentCart }) => ({ success: true, currentCart }),
      canHoldIt: () => true,
      room: 0,
    });
  }

  // Payment, shipping and discounts

  async updatePaymentMethod(cartId: string, paymentMethodId: string): Promise<CartUpdateResult> {
    const websiteId = this.generalData.getWebsite().Id;
    const reply = await this.change<CartReply & Pick<CartUpdateResult, 'shippingMatrixEntries'>>(
      '/Mobile/PaymentMethod',
      { cartId, paymentMethodId, websiteId },
      ({ contents }) => contents.currentCart.Payment_Method__c === paymentMethodId,
      contentsOf,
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
    const body = { ...this.cartAndWebsite(), shippingMatrixEntryId };
    const isStored = ({ contents }: StoredCart) =>
      contents.currentCart.Shipping_Matrix_Entry__c === shippingMatrixEntryId;
    return this.change('/Mobile/CartUpdateShipping', body, isStored, cartOf);
  }

  /** Stores the cart and its lines as the user left them; the checkout starts from there. */
  cartProceedToShipping(cart: Cart, showCarrierNumber: boolean, lines: readonly LsiCartLine[]): Promise<Cart> {
    const websiteId = this.generalData.getWebsite().Id;
    const lsiCartLinesJson = JSON.stringify(lines);
    // The organisation may keep what a request leaves out: what is not chosen must not stay from an earlier time.
    const chosen = {
      Payment_Method__c: cart.Payment_Method__c ?? null,
      Shipping_Matrix_Entry__c: cart.Shipping_Matrix_Entry__c ?? null,
      Carrier__c: cart.Carrier__c ?? null,
      Carrier_Account_Number__c: cart.Carrier_Account_Number__c ?? null,
    };
    const body = { cart: { ...cart, ...chosen }, websiteId, showCarrierNumber, lsiCartLinesJson };
    const same = (stored: unknown, wanted: unknown) => (stored ?? '') === (wanted ?? '');
    return this.active.set<Cart>({
      cartId: cart.Id,
      content: body,
      send: () => this.backend.apex('POST', '/Mobile/CartProceedNext', body),
      find: async () => {
        const { contents, lines: stored } = await this.active.readStored();
        const { currentCart: now } = contents;
        const isStored =
          isSavedSince(cart, now) &&
          same(now.Payment_Method__c, cart.Payment_Method__c) &&
          same(now.Shipping_Matrix_Entry__c, cart.Shipping_Matrix_Entry__c) &&
          (!showCarrierNumber ||
            (same(now.Carrier__c, cart.Carrier__c) &&
              same(now.Carrier_Account_Number__c, cart.Carrier_Account_Number__c))) &&
          lines.every(({ cartLine }) => hasQuantity(stored, cartLine.Id, cartLine.Quantity_Ordered__c));
        return isStored ? now : undefined;
      },
    });
  }

  /** "success", or another text when it could not be applied. */
  applyCartDiscount(cartId: string, discountId: string): Promise<string> {
    const isApplied = ({ contents }: StoredCart) => contents.currentCart.Discount__c === discountId;
    return this.change('/Mobile/ApplyCartDiscount', { cartId, discountId }, isApplied, () => 'success');
  }

  /** "success", or another text when it is still there. */
  removeCartDiscount(cartId: string): Promise<string> {
    const isGone = ({ contents }: StoredCart) => !contents.currentCart.Discount__c;
    return this.change('/Mobile/RemoveCartDiscount', { cartId }, isGone, () => 'success');
  }

  /** The website's discounts that count today. */
  async getDiscountsForWebsite(): Promise<Discount[]> {
    const result = await this.backend.query<Discount>(
      'SELECT Id, Name, Discount_Code__c, Discount_Percentage__c, End_Date__c, Start_Date__c FROM Discount__c' +
        ` WHERE Website__c = ${quoted(this.generalData.getWebsite().Id)}`,
    );
    return result.records.filter((discount) => isValidOn(new Date(), discount));
  }

  // What they have in common

  private cartAndWebsite() {
    return { cartId: this.active.id, websiteId: this.generalData.getWebsite().Id };
  }

  private change<Reply>(...request: CartRequest<Reply>): Promise<Reply> {
    return this.active.set(this.settingOf(request));
  }

  private changeLines<Reply>(...request: CartRequest<Reply>): Promise<Reply> {
    return this.active.set({ ...this.settingOf(request), take: () => this.active.getCurrentCartLines() });
  }

  private settingOf<Reply>([path, body, hasWorked, replyOf]: CartRequest<Reply>) {
    return {
      cartId: body.cartId,
      content: [path, body],
      send: () => this.backend.apex<Reply>('POST', path, body),
      find: async () => {
        const cart = await this.active.readStored();
        return hasWorked(cart) ? replyOf(cart.contents) : undefined;
      },
      canBeDoneByOthers: true,
    };
  }
}

/** By calendar day on this device; a discount without a first or last day never counts. */
export function isValidOn(today: Date, { Start_Date__c: start, End_Date__c: end }: Discount): boolean {
  const day = format(today, 'yyyy-MM-dd');
  return !!start && !!end && start.slice(0, 10) <= day && day <= end.slice(0, 10);
}

/** What the cart is sent of a product or a line. */
export function lineItemOf(product: OrderableProduct, quantity: number, origin: LineOrigin = {}): CartLineItemRequest {
  const { quoteId, quoteLineId, isFromProductBuilder, pbMatchupMfrCat } = origin;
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
    pbMatchupMfrCat,
    isFromProductBuilder,
    ...(quoteId && { quoteId, quoteLineId }),
  };
}

const contentsOf = (contents: CartReply) => contents;
const cartOf = (contents: CartReply) => contents.currentCart;
const lineOf = (lines: readonly StoredLine[], id: string) => lines.find((line) => line.Id === id);
const hasQuantity = (lines: readonly StoredLine[], id: string, quantity: unknown) =>
  Number(lineOf(lines, id)?.Quantity_Ordered__c) === Number(quantity);

/** Lines of these products, and those that are of no product in the catalog. */
const holds =
  (products: readonly (string | undefined)[]) =>
  ({ Product_ID__c: product }: StoredLine) =>
    !product || products.includes(product);
