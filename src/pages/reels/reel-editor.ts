import { inject } from '@angular/core';
import { StringUtil } from '../../models/string-util';
import { Messages } from '../../services/messages';
import { injectPageStack } from '../../services/navigation/page-stack';
import { injectOpenMyOrder } from '../builder/open-my-order';
import type { ReelKind, StoredReels } from '../builder/reel-records';
import { ReelStore } from '../builder/reel-store';
import { ReelCart } from './reel-cart';

/** What the editors of both kinds of reels have in common. A page creates its own, which guards it, too. */
export class ReelEditor<Kind extends ReelKind> {
  private readonly cart = inject(ReelCart);
  private readonly messages = inject(Messages);
  private readonly openOrder = injectOpenMyOrder();
  private readonly stack = injectPageStack();
  private readonly store = inject(ReelStore);

  constructor(private readonly kind: Kind) {
    const message = 'Are you sure you want to leave? Your wire reel will not be saved.';
    this.stack.askBeforeLeaving(
      () => true,
      () => this.messages.confirm({ message }, 'Yes, Leave', 'Cancel'),
    );
  }

  async find(reelId: string): Promise<StoredReels[Kind]> {
    const reel = await this.store.find(this.kind, reelId);
    if (!reel) throw new Error('The reel is no longer on this device');
    return reel;
  }

  /** The name that the user gives it; the same one after a change of mind. */
  async rename(name: string): Promise<string> {
    const alert = await this.messages.alert({
      header: 'Edit reel name',
      inputs: [{ name: 'reelName', value: name, attributes: { 'aria-label': 'Reel name' } }],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        {
          text: 'Save',
          role: 'save',
          handler: ({ reelName }) => {
            if (StringUtil.isNotBlank(reelName)) return true;
            void this.messages.alert({ message: 'Please enter a valid reel name.' });
            return false;
          },
        },
      ],
    });
    const { role, data } = await alert.onDidDismiss();
    return role === 'save' ? data.values.reelName.trim() : name;
  }

  async save(reel: StoredReels[Kind], isKnown: boolean): Promise<void> {
    try {
      await this.cart.put(this.kind, reel, isKnown);
    } catch {
      return; // the user has been told, and finds the reel as it was
    }
    await this.stack.replaceAboveFirst('WireReelExistingReelListPage');
    this.confirm(isKnown ? 'Order has been updated.' : 'Product added to order.');
  }

  /** From this device; the cart keeps what it has. */
  async delete(reelId: string): Promise<void> {
    const message = 'Are you sure you want to delete this reel?';
    if (await this.messages.confirm({ message }, 'Yes, Delete', 'Cancel')) await this.deleteAndLeave(reelId);
  }

  async openMyOrder(reelId: string): Promise<void> {
    if (await this.openOrder(reelId)) await this.deleteAndLeave(reelId);
  }

  private async deleteAndLeave(reelId: string): Promise<void> {
    try {
      await this.store.delete(this.kind, reelId);
      const hasOthers = (await this.store.read(this.kind)).length > 0;
      if (hasOthers) await this.stack.replaceAboveFirst('WireReelExistingReelListPage');
      else await this.stack.closeToRoot();
    } catch {
      await this.messages.alert({ message: 'The reel could not be deleted. Please try again.' });
      return;
    }
    this.confirm('Reel has been deleted.');
  }

  private confirm(message: string): void {
    void this.messages.toast({ message, duration: 5000, buttons: ['OK'] });
  }
}
