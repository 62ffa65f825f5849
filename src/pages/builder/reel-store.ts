import { Injectable, inject } from '@angular/core';
import { CacheStore } from '../../services/cache-store';
import { GeneralDataService } from '../../services/general-data.service';
import { Messages } from '../../services/messages';
import { CartRequests } from '../cart/cart-requests';
import type { ReelKind, StoredReels } from './reel-records';

const keys: Record<ReelKind, string> = { parallel: 'PARALLEL_REELS', single: 'SINGLE_REELS' };

/** The wire reels that the user has composed. They stay on this device until they are ordered. */
@Injectable({ providedIn: 'root' })
export class ReelStore {
  private readonly cache = inject(CacheStore);
  private readonly cart = inject(CartRequests);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  async read<Kind extends ReelKind>(kind: Kind): Promise<StoredReels[Kind][]> {
    return (await this.cache.read<StoredReels[Kind][]>(this.key(kind))) ?? [];
  }

  async hasReels(): Promise<boolean> {
    const reels = await Promise.all([this.read('parallel'), this.read('single')]);
    return reels.flat().length > 0;
  }

  /** Keeps the reel in place of the one with its id, and puts it into the cart. */
  async save<Kind extends ReelKind>(kind: Kind, reel: StoredReels[Kind]): Promise<void> {
    const isKnown = (await this.read(kind)).some(({ id }) => id === reel.id);
    const message = isKnown ? `Updating ${kind} reel in cart…` : `Adding ${kind} reel to cart…`;
    await this.messages.whileLoading(message, async () => {
      await this.change(kind, (reels) =>
        isKnown ? reels.map((each) => (each.id === reel.id ? reel : each)) : [...reels, reel],
      );
      if (kind === 'single') await this.cart.addSingleReelToCart(reel);
      else await this.cart.addParallelReelToCart(reel);
    });
  }

  /** Leaves the cart alone. */
  async delete(kind: ReelKind, id: string): Promise<void> {
    await this.change(kind, (reels) => reels.filter((reel) => reel.id !== id));
  }

  async clear(): Promise<void> {
    await this.cache.remove({ keys: [this.key('parallel'), this.key('single')] });
  }

  private async change<Kind extends ReelKind>(
    kind: Kind,
    change: (reels: StoredReels[Kind][]) => StoredReels[Kind][],
  ): Promise<void> {
    await this.cache.change<StoredReels[Kind][]>(this.key(kind), (reels) => change(reels ?? []));
  }

  private key(kind: ReelKind): string {
    return keys[kind] + this.generalData.getUserId();
  }
}
