import { Injectable, inject, signal } from '@angular/core';
import type { CartReply } from '../../models/cart';
import type { Cart, CartLine } from '../../models/general-data';
import { ExplainedFailure, logFault } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { Changes, OutcomeUnknown, mayHaveWorked } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ReelStore } from '../builder/reel-store';

/** How long after a check the cart is assumed to be still the user's, unless there is reason to doubt it. */
const TRUSTED_TIME = 60_000;
/** Lines in a cart, those saved for later included. */
export const MAX_LINES = 250;
/** Changes of the cart, and of the account that it is for. */
const ABOUT = 'cart';

const CART_FIELDS = [
  'Id',
  'Account__c',
  'Account__r.Status__c',
  'Status__c',
  'Total_Cart_Lines__c',
  'Items_In_Cart__c',
  'Total_Cart_Items__c',
  'LastModifiedDate',
  'Session_Id__c',
  'Subtotal__c',
];
/** A reply leaves out those that hold nothing. */
const NO_CART_FIELDS = Object.fromEntries(CART_FIELDS.map((field) => [field.split('.')[0], undefined]));

const CART_LINE_FIELDS = [
  'Id',
  'Catalog_Number__c',
  'Product_Manufacturer__c',
  'Manufacturer_Code__c',
  'Product_Name__c',
  'Price_Source_Details__c',
  'Product_ID__c',
  'Product_Image_URL__c',
  'Sales_Quote_Line__r.SQ_Line_Type__c',
  'Sales_Quote_Line__r.SRP_Sales_Quote_Line_ID__c',
  'Stock_Indicator__c',
  'Is_Custom__c',
  'Is_Attachment__c',
  'Product_Description__c',
  'Cost_Unit_of_Measure__c',
  'Cost_Per_Unit__c',
  'Total_Cost__c',
  'Is_Saved_For_Later__c',
  'Quantity_Ordered__c',
  'Sales_Quote__c',
  'Sales_Quote__r.SR_Num__c',
  'Sales_Quote__r.Quote_Expiration_Date__c',
  'Sales_Quote__r.Lot_Quote__c',
  'Sales_Quote__r.Line_Count__c',
  'Sales_Quote__r.Is_Multi_Lot__c',
  'Sales_Quote__r.Is_Repair_Warranty_Ordered__c',
  'Sales_Quote__r.Is_Repair_Warranty__c',
  'Cart__c',
  'Cart__r.Website__r.Primary_Profit_Center__c',
  'Customer_Part_Description__c',
  'Customer_Part_Number__c',
  'Notes__c',
  'Custom_Ordering_Fixture__c',
  'Custom_Ordering_Fixture__r.Description__c',
  'Custom_Ordering_Fixture__r.Manufacturer__c',
  'Custom_Ordering_Fixture__r.Popup_Notes__c',
  'Wire_Reel_Id__c',
  'PB_Cart_Item_Group__c',
  'PB_Item_Data__c',
  'PB_Matchup_Mfr_Cat__c',
  'Sort_Order__c',
  'Custom_Ordering_Fixture_Item__c',
  'Custom_Ordering_Fixture_Item__r.Description__c',
  'Custom_Ordering_Fixture_Item__r.Suppress_Pricing__c',
  'Custom_Ordering_Fixture__r.Suppress_Pricing__c',
  'Custom_Ordering_Fixture_Item__r.Custom_Ordering_Fixture__r.Custom_Ordering_Page__r.Suppress_Pricing__c',
  'Custom_Ordering_Fixture__r.Custom_Ordering_Page__r.Suppress_Pricing__c',
].join(', ');

/** A line as the organisation holds it, saved for later or not. */
export type StoredLine = Pick<
  CartLine,
  'Id' | 'Quantity_Ordered__c' | 'Is_Saved_For_Later__c' | 'Product_ID__c' | 'Sales_Quote__c'
>;
export interface StoredCart {
  contents: CartReply;
  lines: StoredLine[];
}

interface CartChange<Reply> {
  /** What is to become of it: the same again means a further try. */
  content: unknown;
  send: (cartId: string) => Promise<Reply>;
  /** Takes the reply in before the next change goes out; so a change of the cart in here would wait for ever. */
  take?: (reply: Reply) => unknown;
  /** It has worked after all, though the user was told otherwise. The cart is read anew by itself. */
  late?: (reply: Reply) => void;
}

export interface CartSetting<Reply> extends CartChange<Reply> {
  /** The cart that the user has seen: it fails if theirs is another one by now. Undefined if any will do. */
  cartId: string | undefined;
  /** The reply, if everything is as wanted now; or else undefined. */
  find: () => Promise<Reply | undefined>;
  /** What is refused may be so already, since another window was quicker: then it counts as done. */
  canBeDoneByOthers?: boolean;
}

export interface CartAddition<Reply> extends CartChange<Reply> {
  /** How many lines must still fit into the cart; 0 for what the organisation takes whatever their number. */
  room: number;
  /** Another window may add something else meanwhile, to lines that can't hold this. */
  canHoldIt: (line: StoredLine) => boolean;
  /** Makes the reply of what the cart holds, if that was lost. */
  replyOf: (contents: CartReply) => Reply;
}

/** What the organisation no longer does, since the cart is another one. The message is for the user. */
export class CartReplaced extends ExplainedFailure {
  constructor() {
    super('Your cart has been submitted already. This is your new one.');
  }
}

/**
 * Guards the active cart: changes go one after the other, a cart that has become an order
 * elsewhere is noticed, and where a reply is lost, the cart itself tells what has happened.
 */
@Injectable({ providedIn: 'root' })
export class ActiveCart {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly reels = inject(ReelStore);

  get id(): string {
    return this.generalData.getActiveCart().Id;
  }

  private get accountId(): string | undefined {
    return this.generalData.getActiveAccount()?.Id;
  }

  // One change at a time

  /** Counts the changes begun, so that a reading notices the one that overtakes it. */
  private begun = 0;
  private lastChange: Promise<unknown> = Promise.resolve();

  /** One change after the other: the cart of a reply is never older than the one before it. */
  private inTurn<Reply>(change: () => Promise<Reply>): Promise<Reply> {
    this.begun++;
    const reply = this.lastChange.then(change);
    this.lastChange = reply.catch(() => undefined);
    return reply;
  }

  /** Reads again what a change has overtaken, or what belongs to a cart or account that is no longer the user's. */
  async upToDate<Reply>(read: () => Promise<Reply>, find = () => this.find()): Promise<Reply> {
    for (;;) {
      await this.lastChange;
      const { begun, id, accountId } = this;
      const [reply, search] = await Promise.allSettled([read(), find()]);
      if (begun !== this.begun || id !== this.id || accountId !== this.accountId) continue;
      for (const { status, reason } of [reply, search] as PromiseRejectedResult[])
        if (status === 'rejected') throw reason;
      return (reply as PromiseFulfilledResult<Reply>).value;
    }
  }

  /** A reply with the cart in it, for the account that the cart is for: prices and stock depend on it. */
  async readCart<Reply extends Partial<Pick<CartReply, 'currentCart'>> | null>(path: string): Promise<Reply> {
    for (;;) {
      const reply = await this.backend.apex<Reply>('POST', path, this.generalData.cartContext());
      if (!(await this.generalData.useAccountOf(reply?.currentCart))) return reply;
    }
  }

  // Which cart it is

  /** When the cart was last found to be the user's. */
  private foundAt = -Infinity;
  private isOutdated = false;
  private search?: Promise<void>;
  /** The cart that something submitted without an answer can still take away. */
  private mayHaveEnded?: string;
  /** A cart that was submitted without an answer, and what the user is told once it has become an order. */
  private submitted?: { cartId: string; news: string; modified?: string };

  /** After a submission without an answer: the order may still go through, however long that takes. */
  awaitOrder(news: string): void {
    this.submitted = { cartId: this.id, news };
  }

  /** Whether an order of this cart would be the one submitted here. */
  awaitsOrder(cartId: string): boolean {
    return this.submitted?.cartId === cartId;
  }

  /**
   * The user's order of this cart has gone through, which may be known at once or only much later. Whatever an ordered
   * cart has to clean up on this device belongs here; until the new lines are read, the general data has those ordered.
   */
  async leaveOrdered(cartId: string, next?: Cart): Promise<void> {
    if (cartId !== this.id) return;
    const known = this.getCartLines();
    // An ordered cart had lines: without any, their last reading has failed.
    const reading = known.length ? known : this.getCurrentCartLines();
    this.submitted = undefined;
    if (next) this.generalData.setActiveCart(next);
    else await this.reload();
    const reels = (await reading).flatMap(({ Wire_Reel_Id__c: reel }) => reel || []);
    if (reels.length)
      await Promise.all([this.reels.delete('parallel', ...reels), this.reels.delete('single', ...reels)]).catch(
        logFault,
      );
    this.events.publish('webOrder:changed');
    void this.getCurrentCartLines();
  }

  /** The cart has changed without a reply: its record is read again at once, or else before its next use. */
  async reload(): Promise<void> {
    this.isOutdated = true;
    await this.find().catch(logFault);
  }

  /** Makes sure that the active cart is still the user's, and takes the present one if it is not. */
  find(isTrusted = performance.now() - this.foundAt < TRUSTED_TIME): Promise<void> {
    const isDoubtful = this.isOutdated || this.awaitsOrder(this.id) || this.mayHaveEnded === this.id;
    if (isTrusted && !isDoubtful) return Promise.resolve();
    return (this.search ??= this.read().finally(() => (this.search = undefined)));
  }

  /** For whoever is about to see it: another device may have ordered it just now. A look that fails changes no trust. */
  findAnew(): Promise<void> {
    return this.find(false).catch(() => this.find());
  }

  private async read(): Promise<void> {
    const [websiteId, userId] = [quoted(this.generalData.getWebsite().Id), quoted(this.generalData.getUserId())];
    const { records } = await this.backend.query<Cart>(
      `SELECT ${CART_FIELDS.join(', ')} FROM Cart__c` +
        ` WHERE Website__c = ${websiteId} AND Cart_Owner__c = ${userId} AND Status__c = 'Active'`,
    );
    const known = this.generalData.getActiveCart();
    const same = records.find(({ Id }) => Id === known.Id);
    const cart = same ?? records[0];
    if (!cart) return;
    this.foundAt = performance.now();
    if (!same) return this.takeNext(known, cart);
    // An order is refused once its cart has changed. What is saved for later, or the note of a line, changes no cart.
    if (this.submitted && (this.submitted.modified ??= cart.LastModifiedDate) !== cart.LastModifiedDate)
      this.submitted = undefined;
    // The record held so far has more fields than this reply.
    if (this.isOutdated) this.generalData.setActiveCart({ ...known, ...NO_CART_FIELDS, ...cart });
    else await this.generalData.useAccountOf(cart);
    this.isOutdated = false;
  }

  private async takeNext(known: Cart, next: Cart): Promise<void> {
    const order = this.awaitsOrder(known.Id) ? this.submitted : undefined;
    this.isOutdated = false;
    if (order) await this.leaveOrdered(known.Id, next);
    else this.generalData.setActiveCart(next);
    this.submitted = undefined;
    this.events.publish('cartLines:updated');
    if (order) void this.messages.alert({ message: order.news });
  }

  /** Fails if the user's cart is another one by now; for changes of what only the cart with this id has. */
  async require(id: string, isTrusted?: boolean): Promise<void> {
    await this.find(isTrusted);
    if (this.id !== id) throw new CartReplaced();
  }

  // What is in it

  /** What the user's cart holds just before something is added to it. */
  private async findWithLines(): Promise<StoredLine[]> {
    const { id } = this;
    const [lines] = await Promise.all([this.readLines(), this.find(false)]);
    return id === this.id ? lines : this.readLines();
  }

  private readLines(): Promise<StoredLine[]> {
    return this.backend.queryAll<StoredLine>(
      'SELECT Id, Quantity_Ordered__c, Is_Saved_For_Later__c, Product_ID__c, Sales_Quote__c' +
        ` FROM Cart_Line__c WHERE Cart__c = ${quoted(this.id)}`,
    );
  }

  // What it holds, as the product builder shows it

  private readonly currentLines = signal<CartLine[]>([]);
  /** As they were last read. */
  getCartLines = () => this.currentLines();

  private lineReadings = 0;

  /** Reads the active cart's lines anew, without those saved for later; none when that fails. */
  async getCurrentCartLines(): Promise<CartLine[]> {
    const reading = ++this.lineReadings;
    const result = await this.backend
      .queryAll<CartLine>(
        `SELECT ${CART_LINE_FIELDS} FROM Cart_Line__c WHERE Cart__c = ${quoted(this.id)}` +
          ' AND Is_Saved_For_Later__c = false ORDER BY Sort_Order__c ASC',
      )
      .catch(logFault);
    const lines = result ?? [];
    if (reading === this.lineReadings) this.currentLines.set(lines);
    return lines;
  }

  refuseFullCart(): never {
    void this.showTooManyItemsAlert();
    throw new Error('Error adding to cart! Item(s) not added.  No more than 250 items can be added to the cart.');
  }

  async showTooManyItemsAlert(): Promise<void> {
    await this.messages.alert({
      header: 'Error adding to cart!',
      subHeader: 'Item(s) not added.  No more than 250 items can be added to the cart.',
    });
  }

  // Changing it

  /** Brings the cart, or the account that it is for, into a wanted state. */
  set<Reply>({ cartId, send, take, ...change }: CartSetting<Reply>): Promise<Reply> {
    return this.inTurn(async () => {
      if (cartId) await this.require(cartId);
      else await this.find();
      const sent = this.changes.set({ ...change, ...this.about(change.late), send: () => send(this.id) });
      return this.takeIn(sent, take);
    });
  }

  /** Adds to the cart, whichever is the user's by then. If a reply is lost, it counts as added once the cart has grown. */
  add<Reply>({ room, canHoldIt, send, replyOf, take, ...change }: CartAddition<Reply>): Promise<Reply> {
    return this.inTurn(() => {
      const sent = this.changes.once({
        ...change,
        ...this.about(change.late),
        what: 'this was added to your cart',
        before: async () => {
          const lines = await this.findWithLines();
          if (room && lines.length + room > MAX_LINES) this.refuseFullCart();
          return { id: this.id, lines };
        },
        send: () => send(this.id),
        find: async (before) => {
          const { contents, lines } = await this.readStored();
          const isThere = before.id === this.id && hasGrown(before.lines, lines.filter(canHoldIt));
          return isThere ? replyOf(contents) : undefined;
        },
      });
      return this.takeIn(sent, take);
    });
  }

  /**
   * For what ends the cart, an order or a quote request made of it: all other changes wait, and go to the next cart. It is
   * sent by `Changes` as a matter of its own: while nobody can tell what has become of it, the user goes on with whichever
   * cart `find` gives.
   */
  end<Outcome>(submit: () => Promise<Outcome>): Promise<Outcome> {
    return this.inTurn(async () => {
      const { id } = this;
      try {
        return await submit();
      } catch (error) {
        if (mayHaveWorked(error)) this.mayHaveEnded = id;
        throw error;
      }
    });
  }

  private about<Reply>(late?: (reply: Reply) => void) {
    return {
      about: ABOUT,
      late: (reply: Reply) => {
        void this.showLate();
        late?.(reply);
      },
    };
  }

  /** If nobody can tell whether a change has worked, the cart is read again before its next use. */
  private async takeIn<Reply>(sent: Promise<Reply>, take?: (reply: Reply) => unknown): Promise<Reply> {
    try {
      const reply = await sent;
      await take?.(reply);
      return reply;
    } catch (error) {
      this.isOutdated ||= error instanceof OutcomeUnknown;
      throw error;
    }
  }

  /** Before the user sees the cart: the same again is a new change for those who have seen what the last one has done. */
  async review(): Promise<void> {
    await this.changes.review(ABOUT);
  }

  private async showLate(): Promise<void> {
    await this.reload();
    void this.getCurrentCartLines();
    this.events.publish('cartLines:updated');
    this.events.publish('savedForLater:updated');
  }

  /** What the cart holds now, for those who look for what a change has done. */
  async readStored(): Promise<StoredCart> {
    const [contents, lines] = await Promise.all([this.readCart<CartReply>('/Mobile/RetrieveCart'), this.readLines()]);
    return { contents, lines };
  }
}

/**
 * Whether a request that saves the whole cart has arrived since. Often it changes nothing: then only the date tells, and
 * one that is still on its way would undo what comes next.
 */
export function isSavedSince({ LastModifiedDate: before }: Cart, now: Cart): boolean {
  return !before || now.LastModifiedDate !== before;
}

/** Products that are added again may join their line. */
function hasGrown(before: readonly StoredLine[], lines: readonly StoredLine[]): boolean {
  const known = new Map(before.map((line) => [line.Id, line]));
  return lines.some(
    ({ Id, Quantity_Ordered__c: quantity }) => Number(quantity) > Number(known.get(Id)?.Quantity_Ordered__c ?? -1),
  );
}
