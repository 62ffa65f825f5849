import { Injectable, inject } from '@angular/core';
import type { ProductSearchResult } from '../../models/product-search-result';
import { MyListsRequests } from './my-lists-requests';
import type { AddAllReply } from './my-lists-requests';

/** What goes into a list: one product, or all items of a record. */
interface Addition {
  product?: ProductSearchResult;
  qty?: number;
  /** The quote that the product comes from. */
  quoteId?: string;
  idToAdd?: string;
}

/** An existing list, or one that is made for the addition. */
export type Target = { id: string; name: string } | { id?: undefined; name: string; parentId: string | undefined };

/** Puts products into lists. */
@Injectable({ providedIn: 'root' })
export class ListAdditions {
  private readonly requests = inject(MyListsRequests);

  /** Gives the message for the user. Throws only if another try may help. */
  async add({ product, qty, quoteId, idToAdd }: Addition, list: Target): Promise<string> {
    if (product) {
      const reply = await (list.id === undefined
        ? this.requests.addProductToNewList(product, qty!, quoteId, list.parentId, list.name)
        : this.requests.addProductToMyList(list.id, product, qty!, quoteId));
      if (reply !== 'success') throw new Error(reply);
      return 'Item added to list';
    }
    const reply = await (list.id === undefined
      ? this.requests.addAllItemsToMyList(idToAdd!, null, list.name, list.parentId)
      : this.requests.addAllItemsToMyList(idToAdd!, list.id, null, null));
    return newsOf(reply, list.name);
  }
}

const NO_CUSTOM_PRODUCTS = 'Custom products cannot be added to My Lists.';
/** Refusals that another try would not change. */
const refusals: Record<string, string> = {
  ALL_CUSTOM_PRODUCTS: NO_CUSTOM_PRODUCTS,
  NO_PRODUCTS: 'No items to add to a list.',
};

function newsOf({ success, hasCustom, errorMessage }: AddAllReply, listName: string): string {
  if (success)
    return hasCustom ? `Some items were added to '${listName}'. ${NO_CUSTOM_PRODUCTS}` : 'Item(s) added to list';
  const news = refusals[errorMessage ?? ''];
  if (!news) throw new Error(errorMessage ?? 'Not added');
  return news;
}
