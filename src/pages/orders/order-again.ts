/*
 * Asks the backend to put a former order into the cart, makes the returned cart the active one,
 * and then goes to it. A failure can come as a thrown error or as a reply without success; either
 * shows an alert and leaves the active cart alone.
 */
import { Injectable, inject } from '@angular/core';
import type { CartLineItemRequest } from '../../models/add-to-cart-request';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { failureText } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../../services/organisation/google-analytics.service';
import { CartRequests } from '../cart/cart-requests';

const FAILED = 'There was an error processing the reorder';

/** Puts what was ordered once into the cart again, and shows the cart. */
@Injectable({ providedIn: 'root' })
export class OrderAgain {
  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly cart = inject(CartRequests);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  /**
   * The backend works from the order's id alone; the items serve only the analytics.
   */
  async orderAgain(orderId: string, items: readonly CartLineItemRequest[]): Promise<void> {
    let reply;
    try {
      reply = await this.messages.whileLoading('Processing reorder…', () => this.cart.reorderOrder(orderId));
    } catch (error) {
      await this.messages.alert({ message: failureText(error, FAILED) });
      return;
    }
    if (!reply.success) {
      // Messages go on separate lines; if there are none, or only blank ones, the general text is
      // shown.
      await this.messages.alert({ message: (reply.errorMessages ?? []).join('\n').trim() || FAILED });
      return;
    }
    // The cart must be active before the event that leads to it.
    this.generalData.setActiveCart(reply.currentCart);
    this.events.publish('go:to:cart');
    this.analytics.sendAddToCartAction(items);
  }
}
