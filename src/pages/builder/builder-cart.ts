import { Injectable, inject } from '@angular/core';
import type { CartLine } from '../../models/general-data';
import { StringUtil } from '../../models/string-util';
import { logFault } from '../../services/backend-error';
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

  /** As the catalog's product where it has one. False if the line is in the cart, but perhaps without its note. */
  async add(line: BuilderOrderLine, matchup?: ProductMatchup, offer?: CatalogOffer): Promise<boolean> {
    const key = matchup && offer && matchupKey(matchup);
    if (key)
      await this.cart.addItemToCart(offer.product, line.selectedQuantity, {
        isFromProductBuilder: true,
        pbMatchupMfrCat: key,
      });
    else await this.cart.addBuilderItemToCart(line);
    const refreshed = this.active.getCurrentCartLines();
    // A catalog line has no place for the variant but its note.
    const note = key && [line.productVariantName, line.notes.trim()].filter(Boolean).join(': ');
    if (!note) return true;
    await refreshed;
    return this.addNote(note, key).then(
      () => true,
      (error) => {
        logFault(error);
        return false;
      },
    );
  }

  private async addNote(note: string, key: string): Promise<void> {
    const isNew = (line: CartLine) => StringUtil.lowercaseEquals(line.PB_Matchup_Mfr_Cat__c, key) && !line.Notes__c;
    const added = this.active.getCartLines().findLast(isNew);
    if (!added) throw new Error('The line that was added is not there');
    await this.cart.saveCartLineNote(note, added.Id);
  }
}
