import { Injectable, inject } from '@angular/core';
import type { LsiCartLine } from '../../models/cart';
import type { Contact } from '../../models/general-data';
import type { ProductSearchResult } from '../../models/product-search-result';
import { BackendClient, BackendError } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { treeOf } from './my-list-node';
import type { ListRecord, MyListNode } from './my-list-node';

export type Visibility = 'All Users' | 'Only Me' | 'Select Users';

export interface ListDetailFilter {
  sortBy: 'catalogNumber' | 'manufacturer' | 'description';
  /** A manufacturer's code; empty for any. */
  manufacturerFilter: string;
  catalogFilter: string | null;
}

export interface ListDetail {
  myList: ListRecord & { Catalog_Visibility__c?: Visibility | null };
  lsiCartLines: LsiCartLine[];
  isCurrentListOwner: boolean;
  selectedUserIds?: string[] | null;
}

export interface ListUser {
  user: { Id: string; Contact: Contact };
  /** May see the list. */
  selected: boolean;
}

export interface AddAllReply {
  success: boolean;
  /** Custom products were left out. */
  hasCustom?: boolean;
  errorMessage?: string | null;
}

export type ListedProduct = Pick<
  ProductSearchResult,
  'zuvProductId' | 'partNumber' | 'partDescription' | 'catalogNumber' | 'manufacturerCode' | 'stockIndicator'
>;

/** How long the organisation may need for what it did not answer. */
const SETTLING_TIME = 2000;

/** Reads and changes the user's product lists. */
@Injectable({ providedIn: 'root' })
export class MyListsRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);

  /** The lists as they were last read; none once they have changed. */
  private known?: ListRecord[];

  async getMyListTree(): Promise<MyListNode[]> {
    return treeOf(await this.readLists());
  }

  getMyListDetail(listId: string, filter: ListDetailFilter): Promise<ListDetail> {
    const { sortBy, manufacturerFilter, catalogFilter } = filter;
    return this.backend.apex('POST', '/Mobile/MyListDetail', {
      listId,
      sortBy,
      manufacturerFilter,
      catalogFilter,
      ...this.generalData.cartContext(),
      cartId: undefined, // the list takes its place
    });
  }

  /** Gives the new list's id. */
  createMyList(name: string, parentId: string | undefined): Promise<string> {
    const body = { accountSalesforceId: this.accountId(), newCatalogName: name, newCatalogParentId: parentId };
    return this.orFindOut(
      this.backend.apex<string>('POST', '/Mobile/MyListCreate', body).then(requireId),
      (now, before) => newList(now, before, name, parentId)?.Id,
    );
  }

  renameMyList(listId: string, name: string): Promise<void> {
    return this.backend.update('Cart__c', { Id: listId, Catalog_Name__c: name });
  }

  /** "success", or another text when the list is still there. */
  deleteMyList(myListId: string): Promise<string> {
    const body = { myListId, websiteId: this.generalData.getWebsite().Id };
    return this.orFindOut(this.backend.apex<string>('POST', '/Mobile/DeleteMyList', body), (now) =>
      now.some((list) => list.Id === myListId) ? undefined : 'success',
    );
  }

  getMyListAvailableUsers(listId: string): Promise<ListUser[]> {
    return this.backend.apex('POST', '/Mobile/MyListUsers', { listId, websiteId: this.generalData.getWebsite().Id });
  }

  updateMyListVisibility(listId: string, visibility: Visibility, selectedUserIds: string[]): Promise<unknown> {
    return this.backend.apex('POST', '/Mobile/MyListVisibility', { listId, visibility, selectedUserIds });
  }

  updateMyListItemQuantity(cartLineId: string, quantity: number): Promise<void> {
    return this.backend.update('Cart_Line__c', { Id: cartLineId, Quantity_Ordered__c: quantity });
  }

  async deleteMyListItem(cartLineId: string): Promise<void> {
    this.known = undefined;
    try {
      await this.backend.remove('Cart_Line__c', cartLineId);
    } catch (error) {
      // Gone already: the answer to an earlier try was lost, or someone else was quicker.
      if (!(error instanceof BackendError) || error.status !== 404) throw error;
    }
  }

  /** "success", or another text when the product was not added. */
  addProductToMyList(listId: string, product: ListedProduct, quantity: number, salesQuote?: string): Promise<string> {
    const target = { cart: listId, parentId: null, catalogName: null, activeAccountId: null };
    return this.orFindOut(this.addProduct(product, quantity, salesQuote, target), (now, before) =>
      hasGrown(now, before, listId) ? 'success' : undefined,
    );
  }

  addProductToNewList(
    product: ListedProduct,
    quantity: number,
    salesQuote: string | undefined,
    parentId: string | undefined,
    catalogName: string,
  ): Promise<string> {
    const target = { cart: null, parentId, catalogName, activeAccountId: this.accountId() };
    return this.orFindOut(this.addProduct(product, quantity, salesQuote, target), (now, before) =>
      newList(now, before, catalogName, parentId) ? 'success' : undefined,
    );
  }

  private addProduct(
    product: ListedProduct,
    quantityOrdered: number,
    salesQuote: string | undefined,
    { cart, ...newList }: { cart: string | null } & Record<string, string | null | undefined>,
  ): Promise<string> {
    return this.backend.apex('POST', '/Mobile/AddToMyList', {
      productId: product.zuvProductId,
      partNumber: product.partNumber,
      partDescription: product.partDescription,
      catalogNumber: product.catalogNumber,
      manufacturerCode: product.manufacturerCode,
      quantityOrdered,
      salesQuote,
      cart,
      stockIndicator: product.stockIndicator,
      ...newList,
    });
  }

  /** Takes either an existing list or a new one's name and parent. */
  addAllItemsToMyList(
    idToAdd: string,
    catalogId: string | null,
    catalogName: string | null,
    parentId: string | null | undefined,
  ): Promise<AddAllReply> {
    const body = { idToAdd, catalogId, parentId, catalogName, activeAccountId: this.accountId() };
    return this.orFindOut(this.backend.apex<AddAllReply>('POST', '/Mobile/MyListAddAll', body), (now, before) => {
      const isDone = catalogId ? hasGrown(now, before, catalogId) : newList(now, before, catalogName!, parentId);
      return isDone ? { success: true } : undefined;
    });
  }

  private accountId = () => this.generalData.requireActiveAccount().Id;

  private async readLists(): Promise<ListRecord[]> {
    return (this.known = await this.backend.apex<ListRecord[]>('POST', '/Mobile/MyListTree', {}));
  }

  /** Where the answer is lost, the lists tell whether the change was made: nobody should make it twice. */
  private async orFindOut<Reply>(
    request: Promise<Reply>,
    outcome: (now: ListRecord[], before: ListRecord[]) => Reply | undefined,
  ): Promise<Reply> {
    const before = this.known;
    try {
      const reply = await request;
      this.known = undefined;
      return reply;
    } catch (error) {
      if (!before || !(error instanceof BackendError) || error.status >= 400) throw error;
      // The organisation may still be at work.
      await new Promise((passed) => setTimeout(passed, SETTLING_TIME));
      const now = await this.readLists().catch(() => undefined);
      const reply = now && outcome(now, before);
      if (reply === undefined) throw error;
      return reply;
    }
  }
}

/** Any other text says why there is no new record. */
function requireId(reply: string): string {
  if (!/^[a-z0-9]{15,18}$/i.test(reply)) throw new Error(reply);
  return reply;
}

function newList(now: ListRecord[], before: ListRecord[], name: string, parentId: string | null | undefined) {
  const old = new Set(before.map((list) => list.Id));
  return now.find(
    (list) =>
      !old.has(list.Id) &&
      list.Catalog_Name__c.trim() === name.trim() &&
      (list.Catalog_Parent__c ?? null) === (parentId ?? null),
  );
}

function hasGrown(now: ListRecord[], before: ListRecord[], listId: string): boolean {
  const size = (lists: ListRecord[]) => lists.find((list) => list.Id === listId)?.Total_Cart_Lines__c ?? 0;
  return size(now) > size(before);
}
