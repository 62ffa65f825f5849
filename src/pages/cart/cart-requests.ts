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
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import type { ReelKind } from '../builder/reel-records';
import { ActiveCart } from './active-cart';
import type { StoredCart, StoredLine } from './active-cart';

/** Lines in a cart, those saved for later included. */
const MAX_LINES = 250;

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
type LineTest = (line: StoredLine) => boolean;

/** What is sent; and, in case the reply is lost, whether it has worked and a reply made of the cart's contents. */
type LineChange<Reply> = [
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
    const body = () => ({ quoteId, websiteId: this.generalData.getWebsite().Id });
    const isQuoted = (line: StoredLine) => line.Sales_Quote__c === quoteId;
    await this.telling(this.addWith('/Mobile/QuoteAddAllItemsToCart', body, quoteId, isQuoted, room));
    this.events.publish('quote:added:cart');
    void this.showAdded('Item(s) added to your cart.');
  }

  private async add(lines: Lines, room: number, late?: () => void, variant?: string): Promise<void> {
    const body = () => ({ cartId: this.active.id, siteId: this.generalData.getWebsite().Id, ...lines });
    const products = lines.lineItems.map(({ productId }) => productId);
    await this.telling(this.addWith('/CartLine', body, [lines, variant], holds(products), room, late));
    this.events.publish('analytics:addToCart', body());
  }

  private addWith(
    path: string,
    body: () => object,
    content: unknown,
    canHoldIt: LineTest,
    room: number,
    late?: () => void,
  ): Promise<Cart> {
    return this.active.inTurn(async () => {
      const cart = await this.insert(
        [path, content],
        () => this.backend.apex<Cart>('POST', path, body()),
        cartOf,
        canHoldIt,
        room,
        late,
      );
      this.generalData.setActiveCart(cart);
      return cart;
    });
  }

  /**
   * Sends new lines, `room` of which must still fit into the cart, and makes sure that they are there. Another window may
   * add something else meanwhile, to lines that can't hold these.
   */
  private insert<Reply>(
    content: unknown,
    send: () => Promise<Reply>,
    replyOf: (contents: CartReply) => Reply,
    canHoldIt: LineTest,
    room = 0,
    late?: () => void,
  ): Promise<Reply> {
    return this.active.once({
      content,
      before: async () => {
        const lines = await this.active.findWithLines();
        if (lines.length + room > MAX_LINES && room) this.refuseFullCart();
        return { id: this.active.id, lines };
      },
      send,
      find: async (before) => {
        const { contents, lines } = await this.active.readStored();
        const isThere = before.id === this.active.id && hasGrown(before.lines, lines.filter(canHoldIt));
        return isThere ? replyOf(contents) : undefined;
      },
      late: () => {
        // Who has read it, and adds the same again, wants more of it.
        void this.showAdded(ADDED_LATE, 10_000, () => void this.active.review());
        late?.();
      },
    });
  }

  private refuseFullCart(): never {
    void this.active.showTooManyItemsAlert();
    throw new Error('Error adding to cart! Item(s) not added.  No more than 250 items can be added to the cart.');
  }

  /**
   * Tells the user, and fails, if not even one more line fits into the cart after a change of account: what was quoted
   * for the present one leaves the cart with it.
   */
  async checkRoomWithoutQuotes(): Promise<void> {
    const count = this.active.upToDate(() => this.countLines('', ' AND Sales_Quote__c = NULL'));
    if ((await this.telling(count)) >= MAX_LINES) this.refuseFullCart();
  }

  /** Tells the user when adding has failed: the user must know what the cart holds. */
  private async telling<T>(adding: Promise<T>): Promise<T> {
    try {
      return await adding;
    } catch (error) {
      if (error instanceof ExplainedFailure) void this.messages.alert({ message: error.message });
      else if (error instanceof BackendError)
        void this.messages.alert({ header: 'Error adding to cart!', subHeader: 'Item(s) not added.' });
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

  retrieveCart(): Promise<CartReply> {
    return this.active.upToDate(() => this.active.readCart('/Mobile/RetrieveCart'));
  }

  retrieveCartSavedItems(): Promise<SavedItemsReply> {
    return this.active.upToDate(() => this.active.readCart('/Mobile/RetrieveCartSavedItems'));
  }

  /** Looks for the cart that is active now, such as after the old one has become a quote request. */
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
    const isStored = ({ lines }: StoredCart) =>
      Number(lineOf(lines, cartLineId)?.Quantity_Ordered__c) === Number(quantity);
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
  saveCartLineNote(note: string, cartLineId: string): Promise<void> {
    return this.active.inTurn(async () => {
      await this.active.set<unknown>({
        content: ['note', cartLineId, note],
        send: () => this.backend.update('Cart_Line__c', { Id: cartLineId, Notes__c: note }),
        find: async () => {
          const { records } = await this.backend.query<Pick<CartLine, 'Notes__c'>>(
            `SELECT Notes__c FROM Cart_Line__c WHERE Id = ${quoted(cartLineId)}`,
          );
          return records.some((line) => (line.Notes__c ?? '').trim() === note.trim()) || undefined;
        },
      });
    });
  }

  /** `fileBody` is the photo as Base64 without a data address around it. */
  saveCartLineByPhoto(notes: string, quantity: number, filename: string, fileBody: string): Promise<Cart> {
    // The page tells of a failure itself.
    const send = () => {
      const body = { cartId: this.active.id, notes, quantity, filename, fileBody };
      return this.backend.apex<Cart>('POST', '/Mobile/PhotoUpload', body, LONG_REQUEST_TIME);
    };
    return this.active.inTurn(() => this.insert([filename, notes, quantity], send, cartOf, holds([])));
  }

  reorderOrder(orderId: string): Promise<ReorderReply> {
    const send = () => this.backend.apex<ReorderReply>('POST', '/Mobile/Reorder', { orderId, cartId: this.active.id });
    const replyOf = ({ currentCart }: CartReply) => ({ success: true, currentCart });
    return this.active.inTurn(() => this.insert(['reorder', orderId], send, replyOf, () => true));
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
    const body = { cart, websiteId, showCarrierNumber, lsiCartLinesJson };
    return this.inCart(cart.Id, () => this.backend.apex('POST', '/Mobile/CartProceedNext', body));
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
    return (result?.records ?? []).filter((discount) => isValidOn(new Date(), discount));
  }

  // Turns

  private cartAndWebsite() {
    return { cartId: this.active.id, websiteId: this.generalData.getWebsite().Id };
  }

  /** A change of something that only the cart with this id has. */
  private inCart<Reply>(cartId: string, change: () => Promise<Reply>): Promise<Reply> {
    return this.active.inTurn(async () => {
      await this.active.require(cartId);
      return change();
    });
  }

  private change<Reply>(...change: LineChange<Reply>): Promise<Reply> {
    return this.inCart(change[1].cartId, () => this.send(...change));
  }

  private changeLines<Reply>(...change: LineChange<Reply>): Promise<Reply> {
    return this.inCart(change[1].cartId, async () => {
      const reply = await this.send(...change);
      await this.active.getCurrentCartLines();
      return reply;
    });
  }

  private send<Reply>(...[path, body, hasWorked, replyOf]: LineChange<Reply>): Promise<Reply> {
    const find = async () => {
      const cart = await this.active.readStored();
      return hasWorked(cart) ? replyOf(cart.contents) : undefined;
    };
    const send = () => this.backend.apex<Reply>('POST', path, body);
    return this.active.set({ content: [path, body], send, find });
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

/** Lines of these products, and those that are of no product in the catalog. */
const holds =
  (products: readonly (string | undefined)[]): LineTest =>
  ({ Product_ID__c: product }) =>
    !product || products.includes(product);

/** Products that are added again may join their line. */
function hasGrown(before: readonly StoredLine[], lines: readonly StoredLine[]): boolean {
  return lines.some(
    ({ Id, Quantity_Ordered__c: quantity }) => Number(quantity) > Number(lineOf(before, Id)?.Quantity_Ordered__c ?? -1),
  );
}
