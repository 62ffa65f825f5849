import { Injectable, inject } from '@angular/core';
import { logFault } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import type { ReelKind, StoredReels } from '../builder/reel-records';
import { ReelStore } from '../builder/reel-store';
import { ActiveCart } from '../cart/active-cart';
import { CartRequests } from '../cart/cart-requests';

/** Puts reels into the cart. The device keeps those that are there, to be changed until they are ordered. */
@Injectable({ providedIn: 'root' })
export class ReelCart {
  private readonly active = inject(ActiveCart);
  private readonly cart = inject(CartRequests);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly store = inject(ReelStore);

  /** The user is told when it fails; then the device keeps what it had. */
  async put<Kind extends ReelKind>(kind: Kind, reel: StoredReels[Kind], isKnown: boolean): Promise<void> {
    const message = isKnown ? `Updating ${kind} reel in cart…` : `Adding ${kind} reel to cart…`;
    await this.messages.whileLoading(message, async () => {
      await this.cart.addReelToCart(kind, reel, () => void this.followLate(kind, reel));
      await this.follow(kind, reel);
    });
  }

  /** Whoever looks at the list by then sees it there. */
  private async followLate<Kind extends ReelKind>(kind: Kind, reel: StoredReels[Kind]): Promise<void> {
    await this.follow(kind, reel);
    this.events.publish('cartLines:updated');
  }

  /** The reel has reached the cart: it takes the place of its earlier version, there and here. */
  private async follow<Kind extends ReelKind>(kind: Kind, reel: StoredReels[Kind]): Promise<void> {
    await this.orTell(
      this.store.keep(kind, reel),
      'Your reel is in your cart, but it could not be saved on this device for later changes.',
    );
    await this.orTell(
      this.cart.replaceOutdatedLines(reel.id),
      'Your reel is in your cart, but its earlier version may be there too. Please check your cart.',
    );
    void this.active.getCurrentCartLines();
  }

  private async orTell(work: Promise<void>, message: string): Promise<void> {
    try {
      await work;
    } catch (error) {
      logFault(error);
      void this.messages.alert({ message });
    }
  }
}
