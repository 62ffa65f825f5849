import { Injectable, inject } from '@angular/core';
import type { Cart } from '../../../models/general-data';
import { BackendError } from '../../../services/backend-client';
import { settlingTime } from '../../../services/lost-reply';
import { ActiveCart } from '../../cart/active-cart';
import { CartRequests } from '../../cart/cart-requests';
import { CART_CHANGED, CheckoutRequests } from '../checkout-requests';

/** What has become of an order that was submitted. */
export type Outcome = 'placed' | 'unknown' | Problem;
type Problem = 'not placed' | 'changed' | { refusal: string | undefined };

/** Submits an order, and finds out what has become of it even where the answer is lost. */
@Injectable({ providedIn: 'root' })
export class OrderPlacement {
  private readonly activeCart = inject(ActiveCart);
  private readonly cartRequests = inject(CartRequests);
  private readonly requests = inject(CheckoutRequests);

  /** `tokenId` stands for the card that pays; an order on account has none. */
  async place(
    cart: Cart,
    orderNumber: string | undefined,
    tokenId: string | undefined,
    recipients: string,
  ): Promise<Outcome> {
    let problem: Problem = 'not placed';
    try {
      const reply = await this.requests.submitOrderVerification(tokenId, recipients, cart.LastModifiedDate);
      if (reply.success) return 'placed';
      problem = { refusal: reply.errorMessage };
    } catch (error) {
      // The order may still go through: then the user must learn of it, whatever they do next.
      this.activeCart.awaitOrder(`Thank you, we have received your order ${orderNumber ?? ''}`.trim() + '.');
      if (error instanceof BackendError && error.responseText === CART_CHANGED) problem = 'changed';
      // The organisation may still be at work on what it did not answer.
      else await settlingTime();
    }
    // A second try is refused, too, when the first one was placed without an answer.
    return this.findOut(cart, problem);
  }

  /** The cart tells whether an order was placed whose confirmation never arrived. */
  async findOut(cart: Cart, problem: Problem = 'not placed'): Promise<Outcome> {
    try {
      if (!(await this.requests.isOrdered(cart.Id))) return problem;
    } catch {
      return typeof problem === 'object' ? problem : 'unknown';
    }
    await this.activeCart.reload();
    void this.cartRequests.refreshLines();
    return 'placed';
  }
}
