import { Injectable, inject } from '@angular/core';
import type { Cart } from '../../../models/general-data';
import { BackendError, isReplyLost, logFault } from '../../../services/backend-error';
import { Changes, NotRepeated, OutcomeUnknown, canLookLater } from '../../../services/organisation/changes';
import { ActiveCart } from '../../cart/active-cart';
import { CART_CHANGED, CheckoutRequests } from '../checkout-requests';
import type { OrderReply } from '../checkout-requests';

/** What has become of an order that was submitted. It is "unknown" until a later look, "unclear" if none will tell. */
export type PlacementOutcome = 'placed' | 'unknown' | 'unclear' | Problem;
type Problem = 'not placed' | 'changed' | { refusal: string | undefined };

/** Submits an order, and finds out what has become of it even where the answer is lost. */
@Injectable({ providedIn: 'root' })
export class OrderPlacement {
  private readonly activeCart = inject(ActiveCart);
  private readonly changes = inject(Changes);
  private readonly requests = inject(CheckoutRequests);

  /** `tokenId` stands for the card that pays; an order on account has none. */
  place(cart: Cart, orderNumber: string | undefined, tokenId: string | undefined, recipients: string) {
    return this.activeCart.end(() => this.submit(cart, orderNumber, tokenId, recipients));
  }

  private async submit(
    cart: Cart,
    orderNumber: string | undefined,
    tokenId: string | undefined,
    recipients: string,
  ): Promise<PlacementOutcome> {
    const name = `your order ${orderNumber ?? ''}`.trim();
    let problem: Problem;
    try {
      const reply = await this.changes.once<OrderReply, void>({
        about: `order of ${cart.Id}`,
        content: cart.LastModifiedDate,
        what: `${name} was sent`,
        before: async () => undefined,
        send: () => this.requests.submitOrderVerification(tokenId, recipients, cart.LastModifiedDate),
        find: async () => ((await this.requests.isOrdered(cart.Id)) ? { success: true } : undefined),
        late: () => void this.activeCart.find(),
      });
      if (reply.success) return await this.leaveOrdered(cart, reply.currentCart);
      void this.activeCart.getCurrentCartLines();
      problem = { refusal: reply.errorMessage };
    } catch (error) {
      const isUnknown = error instanceof OutcomeUnknown;
      if (isUnknown || isReplyLost(error)) {
        // The order may still go through: then the user must learn of it, whatever they do next.
        this.activeCart.awaitOrder(`Thank you, we have received ${name}.`);
        if (error instanceof NotRepeated) return 'unclear';
        return isUnknown ? 'unknown' : 'not placed';
      }
      problem = error instanceof BackendError && error.responseText === CART_CHANGED ? 'changed' : 'not placed';
    }
    // A second try is refused, too, when the first one was placed without an answer.
    if (this.activeCart.awaitsOrder(cart.Id)) return this.findOut(cart, problem);
    if (problem === 'changed') await this.activeCart.reload();
    return problem;
  }

  /** For a submission from here whose answer was lost: the cart tells whether the order was placed. */
  async findOut(cart: Cart, problem: Problem = 'not placed'): Promise<PlacementOutcome> {
    try {
      return (await this.requests.isOrdered(cart.Id)) ? await this.leaveOrdered(cart) : problem;
    } catch (error) {
      logFault(error);
      if (typeof problem === 'object') return problem;
      return canLookLater(error) ? 'unknown' : 'unclear';
    }
  }

  private async leaveOrdered(cart: Cart, next?: Cart): Promise<PlacementOutcome> {
    await this.activeCart.leaveOrdered(cart.Id, next);
    return 'placed';
  }
}
