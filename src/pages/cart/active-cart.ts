import { Injectable, inject } from '@angular/core';
import type { CartReply } from '../../models/cart';
import type { Cart, CartLine } from '../../models/general-data';
import { BackendClient, quoted } from '../../services/backend-client';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';
import { isReplyLost, settlingTime } from '../../services/lost-reply';
import { Messages } from '../../services/messages';
import { orNothing } from '../../services/request-time';

/** How long after a check the cart is assumed to be still the user's, unless there is reason to doubt it. */
const TRUSTED_TIME = 60_000;

/** A line as the organisation holds it, saved for later or not. */
export type StoredLine = Pick<CartLine, 'Id' | 'Quantity_Ordered__c' | 'Is_Saved_For_Later__c'>;
export interface StoredCart {
  contents: CartReply;
  lines: StoredLine[];
}

/** A failure that trying again may make worse. The message is for the user. */
export class CartProblem extends Error {}

const OUTCOME_UNKNOWN =
  'The connection was lost, and we could not find out whether this has worked. Please check your cart.';
const CART_REPLACED = 'Your cart has been submitted in another window or on another device. This is your new one.';

/**
 * Guards the active cart: changes go one after the other, a cart that has become an order
 * elsewhere is noticed, and where a reply is lost, the cart itself tells what has happened.
 */
@Injectable({ providedIn: 'root' })
export class ActiveCart {
  private readonly backend = inject(BackendClient);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  get id(): string {
    return this.generalData.getActiveCart().Id;
  }

  // One change at a time

  /** Counts the changes begun, so that a reading notices the one that overtakes it. */
  private changes = 0;
  private lastChange: Promise<unknown> = Promise.resolve();

  /** One change after the other: the cart of a reply is never older than the one before it. */
  inTurn<Reply>(change: () => Promise<Reply>): Promise<Reply> {
    this.changes++;
    const reply = this.lastChange.then(change);
    this.lastChange = reply.catch(() => undefined);
    return reply;
  }

  /** Reads again what a change has overtaken, or what belongs to a cart that is no longer the user's. */
  async upToDate<Reply>(read: () => Promise<Reply>): Promise<Reply> {
    for (;;) {
      await this.lastChange;
      const { changes, id } = this;
      const [reply, search] = await Promise.allSettled([read(), this.find()]);
      if (changes !== this.changes || id !== this.id) continue;
      for (const { status, reason } of [reply, search] as PromiseRejectedResult[])
        if (status === 'rejected') throw reason;
      return (reply as PromiseFulfilledResult<Reply>).value;
    }
  }

  // Which cart it is

  /** When the cart was last found to be the user's. */
  private foundAt = -Infinity;
  private isOutdated = false;
  private search?: Promise<void>;
  /** A cart that was submitted without an answer, and what the user is told once it has become an order. */
  private submitted?: { cartId: string; news: string };

  /** After an order without an answer: it may still go through, however long that takes. */
  awaitOrder(news: string): void {
    this.submitted = { cartId: this.id, news };
  }

  /** The cart has changed without a reply: its record is read again at once, or else before its next use. */
  async reload(): Promise<void> {
    this.submitted = undefined;
    this.isOutdated = true;
    await this.find().catch(() => undefined);
  }

  /** Makes sure that the active cart is still the user's, and takes the present one if it is not. */
  find(isTrusted = Date.now() - this.foundAt < TRUSTED_TIME): Promise<void> {
    if (isTrusted && !this.isOutdated && this.submitted?.cartId !== this.id) return Promise.resolve();
    return (this.search ??= this.read().finally(() => (this.search = undefined)));
  }

  private async read(): Promise<void> {
    const [websiteId, userId] = [quoted(this.generalData.getWebsite().Id), quoted(this.generalData.getUserId())];
    const { records } = await this.backend.query<Cart>(
      'SELECT Id, Account__c, Account__r.Status__c, Status__c, Total_Cart_Lines__c, Items_In_Cart__c, Total_Cart_Items__c,' +
        ' LastModifiedDate, Session_Id__c, Subtotal__c FROM Cart__c' +
        ` WHERE Website__c = ${websiteId} AND Cart_Owner__c = ${userId} AND Status__c = 'Active'`,
    );
    const known = this.generalData.getActiveCart();
    const same = records.find(({ Id }) => Id === known.Id);
    const cart = same ?? records[0];
    if (!cart) return;
    this.foundAt = Date.now();
    // For the same cart, the record held so far has more fields than this reply.
    if (!same || this.isOutdated) this.generalData.setActiveCart({ ...(same && known), ...cart });
    this.isOutdated = false;
    if (same) return;
    this.events.publish('cartLines:updated');
    if (this.submitted?.cartId === known.Id) void this.messages.alert({ message: this.submitted.news });
    this.submitted = undefined;
  }

  /** Fails if the user's cart is another one by now; for changes of what only the cart with this id has. */
  async require(id: string): Promise<void> {
    await this.find();
    if (this.id !== id) throw new CartProblem(CART_REPLACED);
  }

  // What is in it

  /** What the user's cart holds just before something is added to it. */
  async findWithLines(): Promise<StoredLine[]> {
    const { id } = this;
    const [lines] = await Promise.all([this.readLines(), this.find(false)]);
    return id === this.id ? lines : this.readLines();
  }

  private async readLines(): Promise<StoredLine[]> {
    const fields = 'SELECT Id, Quantity_Ordered__c, Is_Saved_For_Later__c FROM Cart_Line__c';
    return (await this.backend.query<StoredLine>(`${fields} WHERE Cart__c = ${quoted(this.id)}`)).records;
  }

  /**
   * Sends a change. Where that fails, `hasWorked` tells by the cart whether it has happened all the same, and
   * `replyOf` makes the reply of what the cart holds now.
   */
  async settle<Reply>(
    send: () => Promise<Reply>,
    hasWorked: (cart: StoredCart) => boolean,
    replyOf: (contents: CartReply) => Reply,
  ): Promise<Reply> {
    try {
      return await send();
    } catch (error) {
      const isLost = isReplyLost(error);
      let cart = await orNothing(this.readStored());
      if (isLost && !(cart && hasWorked(cart))) {
        await settlingTime();
        cart = await orNothing(this.readStored());
      }
      if (cart && hasWorked(cart)) return replyOf(cart.contents);
      if (cart || !isLost) throw error;
      this.isOutdated = true;
      throw new CartProblem(OUTCOME_UNKNOWN);
    }
  }

  private async readStored(): Promise<StoredCart> {
    const retrieve = this.backend.apex<CartReply>('POST', '/Mobile/RetrieveCart', this.generalData.cartContext());
    const [contents, lines] = await Promise.all([retrieve, this.readLines()]);
    return { contents, lines };
  }
}
