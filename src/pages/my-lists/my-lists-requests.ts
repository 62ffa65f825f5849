import { Injectable, inject } from '@angular/core';
import type { LsiCartLine } from '../../models/cart';
import type { Contact } from '../../models/general-data';
import type { ProductSearchResult } from '../../models/product-search-result';
import { BackendClient, BackendError } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { orFindOut } from '../../services/lost-reply';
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

type ListedProduct = Pick<
  ProductSearchResult,
  'zuvProductId' | 'partNumber' | 'partDescription' | 'catalogNumber' | 'manufacturerCode' | 'stockIndicator'
>;

/** Works out a lost reply by comparing the lists; undefined if the change was not made, or nobody can tell. */
type Outcome<Reply> = (now: ListRecord[], before: ListRecord[] | undefined) => Reply | undefined;

/** Reads and changes the user's product lists. */
@Injectable({ providedIn: 'root' })
export class MyListsRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);

  /** The lists as last read; cleared by each change. */
  private known?: ListRecord[];
  /** A change that was reported as failed but may have worked. */
  private inDoubt?: string;

  async getMyListTree(): Promise<MyListNode[]> {
    this.known = await this.readLists();
    this.inDoubt = undefined;
    return treeOf(this.known);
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
    return this.changeOnce(
      '/Mobile/MyListCreate',
      body,
      (now, before) => newList(now, before, name, parentId)?.Id,
      requireId,
    );
  }

  renameMyList(listId: string, name: string): Promise<void> {
    return this.backend.update('Cart__c', { Id: listId, Catalog_Name__c: name });
  }

  /** "success", or another text when the list is still there. */
  deleteMyList(myListId: string): Promise<string> {
    const body = { myListId, websiteId: this.generalData.getWebsite().Id };
    return this.changeOnce('/Mobile/DeleteMyList', body, (now) =>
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
    return this.addProduct(product, quantity, salesQuote, target, (now, before) =>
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
    return this.addProduct(product, quantity, salesQuote, target, (now, before) =>
      newList(now, before, catalogName, parentId) ? 'success' : undefined,
    );
  }

  private addProduct(
    product: ListedProduct,
    quantityOrdered: number,
    salesQuote: string | undefined,
    { cart, ...newList }: { cart: string | null } & Record<string, string | null | undefined>,
    outcome: Outcome<string>,
  ): Promise<string> {
    const body = {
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
    };
    return this.changeOnce('/Mobile/AddToMyList', body, outcome);
  }

  /** Takes either an existing list or a new one's name and parent. */
  addAllItemsToMyList(
    idToAdd: string,
    catalogId: string | null,
    catalogName: string | null,
    parentId: string | null | undefined,
  ): Promise<AddAllReply> {
    const body = { idToAdd, catalogId, parentId, catalogName, activeAccountId: this.accountId() };
    return this.changeOnce<AddAllReply>('/Mobile/MyListAddAll', body, (now, before) => {
      const isDone = catalogId ? hasGrown(now, before, catalogId) : newList(now, before, catalogName!, parentId);
      return isDone ? { success: true } : undefined;
    });
  }

  private accountId = () => this.generalData.requireActiveAccount().Id;

  private readLists(): Promise<ListRecord[]> {
    return this.backend.apex('POST', '/Mobile/MyListTree', {});
  }

  /**
   * Makes a change only once. If the reply is lost, the lists show whether it was made; another try first looks there,
   * too.
   */
  private async changeOnce<Reply>(
    path: string,
    body: object,
    outcome: Outcome<Reply>,
    check: (reply: Reply) => Reply = (reply) => reply,
  ): Promise<Reply> {
    const before = this.known;
    const change = JSON.stringify([path, body]);
    const find = async (): Promise<Reply | undefined> => {
      this.inDoubt = change;
      return outcome(await this.readLists(), before);
    };
    const found = this.inDoubt === change ? await find() : undefined;
    const send = () => this.backend.apex<Reply>('POST', path, body).then(check);
    const reply = found ?? (await orFindOut(send, find));
    this.inDoubt = undefined;
    this.known = undefined;
    return reply;
  }
}

/** The reply is the new record's id, or else says why there is none. */
function requireId(reply: string): string {
  if (!/^[a-z0-9]{15,18}$/i.test(reply)) throw new Error(reply);
  return reply;
}

function newList(
  now: ListRecord[],
  before: ListRecord[] | undefined,
  name: string,
  parentId: string | null | undefined,
) {
  const old = before && new Set(before.map((list) => list.Id));
  return now.find(
    (list) =>
      old?.has(list.Id) === false &&
      list.Catalog_Name__c.trim() === name.trim() &&
      (list.Catalog_Parent__c ?? null) === (parentId ?? null),
  );
}

function hasGrown(now: ListRecord[], before: ListRecord[] | undefined, listId: string): boolean {
  const size = (lists: ListRecord[]) => lists.find((list) => list.Id === listId)?.Total_Cart_Lines__c ?? 0;
  return !!before && size(now) > size(before);
}
