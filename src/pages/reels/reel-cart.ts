import { Injectable, inject } from '@angular/core';
import { logFault } from '../../services/backend-error';
import { Messages } from '../../services/messages';
import { ActiveCart } from '../cart/active-cart';
import { CartRequests } from '../cart/cart-requests';
import type { ReelKind, StoredReels } from '../builder/reel-records';
import { ReelStore } from '../builder/reel-store';

/** Puts reels into the cart. They stay on the device, where they can be changed until they are ordered. */
@Injectable({ providedIn: 'root' })
export class ReelCart {
  private readonly active = inject(ActiveCart);
  private readonly cart = inject(CartRequests);
  private readonly messages = inject(Messages);
  private readonly store = inject(ReelStore);

  /** The user is told when it fails. */
  async put<Kind extends ReelKind>(kind: Kind, reel: StoredReels[Kind], isKnown: boolean): Promise<void> {
    const message = isKnown ? `Updating ${kind} reel in cart…` : `Adding ${kind} reel to cart…`;
    await this.messages.whileLoading(message, async () => {
      await this.keep(kind, reel);
      if (kind === 'single') await this.cart.addSingleReelToCart(reel);
      else await this.cart.addParallelReelToCart(reel);
      await this.removeOutdated(reel.id);
      void this.active.refreshLines();
    });
  }

  private async keep<Kind extends ReelKind>(kind: Kind, reel: StoredReels[Kind]): Promise<void> {
    try {
      await this.store.keep(kind, reel);
    } catch (error) {
      void this.messages.alert({ message: 'Your reel could not be saved on this device. Please try again.' });
      throw error;
    }
  }

  private async removeOutdated(reelId: string): Promise<void> {
    try {
      await this.cart.removeOutdatedLines(reelId);
    } catch (error) {
      logFault(error);
      const message = 'Your reel is in your cart, but its earlier version may be there too. Please remove that one.';
      void this.messages.alert({ message });
    }
  }
}
