import { Injectable, inject } from '@angular/core';
import type { CartLine } from '../../models/general-data';
import { StringUtil } from '../../models/string-util';
import { logFault } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { ActiveCart } from '../cart/active-cart';
import { CartRequests } from '../cart/cart-requests';
import type { BuilderOrderLine, ProductMatchup } from './builder-records';
import { matchupKey } from './catalog-offers';
import type { CatalogOffer } from './catalog-offers';

/** Puts products of the builder into the cart. */
@Injectable({ providedIn: 'root' })
export class BuilderCart {
  private readonly active = inject(ActiveCart);
  private readonly cart = inject(CartRequests);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);

  /**
   * As the catalog's product where it has one. False if the line is in the cart, but perhaps without its note; the user
   * has been told.
   */
  async add(line: BuilderOrderLine, matchup?: ProductMatchup, offer?: CatalogOffer): Promise<boolean> {
    const key = matchup && offer && matchupKey(matchup);
    if (!key) {
      await this.cart.addBuilderItemToCart(line);
      void this.active.getCurrentCartLines();
      return true;
    }
    // A catalog line has no place for the variant but its note.
    const note = [line.productVariantName, line.notes.trim()].filter(Boolean).join(': ');
    const { selectedQuantity: quantity, productVariantId: variant } = line;
    await this.cart.addMatchupToCart(offer.product, quantity, key, variant, () => void this.addLateNote(note, key));
    return this.addNote(note, key);
  }

  /** Whoever looks at the cart by then sees it there. */
  private async addLateNote(note: string, key: string): Promise<void> {
    await this.addNote(note, key);
    this.events.publish('cartLines:updated');
  }

  /** To the line that was just added. */
  private async addNote(note: string, key: string): Promise<boolean> {
    const reading = this.active.getCurrentCartLines();
    if (!note) return true;
    const isNew = (line: CartLine) => StringUtil.lowercaseEquals(line.PB_Matchup_Mfr_Cat__c, key) && !line.Notes__c;
    try {
      const added = (await reading).findLast(isNew);
      if (!added) throw new Error('The line that was added is not there');
      await this.cart.saveCartLineNote(note, added.Id);
      return true;
    } catch (error) {
      logFault(error);
      const message = 'The product was added to your cart, but its note may be missing. Please check it in the cart.';
      void this.messages.alert({ message });
      return false;
    }
  }
}
