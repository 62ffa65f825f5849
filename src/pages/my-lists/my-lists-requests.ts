import { Injectable, inject } from '@angular/core';
import type { LsiCartLine } from '../../models/cart';
import type { Contact, SObject } from '../../models/general-data';
import { hasSameMembers } from '../../models/list-util';
import type { ProductSearchResult } from '../../models/product-search-result';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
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
  myList: ListRecord & { Catalog_Visibility__c?: Visibility };
  lsiCartLines: LsiCartLine[];
  isCurrentListOwner?: boolean;
  selectedUserIds?: string[];
}

export interface ListUser {
  user: { Id: string; Contact?: Contact };
  /** May see the list. */
  selected?: boolean;
}

export interface AddAllReply {
  success: boolean;
  /** Custom products were left out. */
  hasCustom?: boolean;
  errorMessage?: string;
}

type ListedProduct = Pick<
  ProductSearchResult,
  'zuvProductId' | 'partNumber' | 'partDescription' | 'catalogNumber' | 'manufacturerCode' | 'stockIndicator'
>;

const ADDITION = 'this was added to your list';

export const wholeDetail: ListDetailFilter = { sortBy: 'catalogNumber', manufacturerFilter: '', catalogFilter: null };

/** What came into a list from a quote is ordered like the rest of it: a quoted price doesn't hold there. */
function atCatalogPrice(line: LsiCartLine): LsiCartLine {
  return { ...line, cartLine: { ...line.cartLine, Sales_Quote__c: undefined } };
}

/** Reads and changes the user's product lists. */
@Injectable({ providedIn: 'root' })
export class MyListsRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  async getMyListTree(): Promise<MyListNode[]> {
    return treeOf(await this.readLists());
  }

  /** For the user to see: what is added again from then on is wanted once more. */
  async getMyListDetail(listId: string, filter: ListDetailFilter): Promise<ListDetail> {
    await this.changes.review(`list ${listId}`);
    return this.readDetail(listId, filter);
  }

  private async readDetail(listId: string, filter: ListDetailFilter): Promise<ListDetail> {
    const { sortBy, manufacturerFilter, catalogFilter } = filter;
    const detail = await this.backend.apex<Partial<ListDetail> & Pick<ListDetail, 'myList'>>(
      'POST',
      '/Mobile/MyListDetail',
      {
        listId,
        sortBy,
        manufacturerFilter,
        catalogFilter,
        ...this.generalData.cartContext(),
        cartId: undefined, // the list takes its place
      },
    );
    return { ...detail, lsiCartLines: (detail.lsiCartLines ?? []).map(atCatalogPrice) };
  }

  /** Gives the new list's id. `form` is where it was entered. */
  createMyList(form: object, name: string, parentId: string | undefined): Promise<string> {
    const body = { accountSalesforceId: this.accountId(), newCatalogName: name, newCatalogParentId: parentId };
    const change = this.listChange<string>({ newName: name }, '/Mobile/MyListCreate', body);
    return this.changes.create({
      ...change,
      what: `the list “${name}” was saved`,
      before: this.readLists,
      send: async () => requireId(await change.send()),
      find: async (before) => findNewList(await this.readLists(), before, name, parentId)?.Id,
      form,
      amend: async (listId) => {
        const made = (await this.readLists()).find((list) => list.Id === listId);
        if (!made || !isBelow(made, parentId)) return undefined;
        await this.renameMyList(listId, name);
        return listId;
      },
    });
  }

  async renameMyList(listId: string, name: string): Promise<void> {
    await this.changes.set<unknown>({
      about: `name of list ${listId}`,
      content: name,
      send: () => this.backend.update('Cart__c', { Id: listId, Catalog_Name__c: name }),
      find: async () => (await this.readLists()).some((list) => list.Id === listId && isNamed(list, name)) || undefined,
      late: this.tellLate,
    });
  }

  /** "success", or another text when the list is still there. */
  deleteMyList(myListId: string): Promise<string> {
    const body = { myListId, websiteId: this.generalData.getWebsite().Id };
    return this.changes.set({
      ...this.listChange<string>({ id: myListId }, '/Mobile/DeleteMyList', body),
      find: async () => ((await this.readLists()).some((list) => list.Id === myListId) ? undefined : 'success'),
      canBeDoneByOthers: true,
    });
  }

  async getMyListAvailableUsers(listId: string): Promise<ListUser[]> {
    const body = { listId, websiteId: this.generalData.getWebsite().Id };
    return (await this.backend.apex<ListUser[] | null>('POST', '/Mobile/MyListUsers', body)) ?? [];
  }

  async updateMyListVisibility(listId: string, visibility: Visibility, selectedUserIds: string[]): Promise<void> {
    await this.changes.set<unknown>({
      about: `visibility of list ${listId}`,
      content: [visibility, selectedUserIds],
      send: () => this.backend.apex('POST', '/Mobile/MyListVisibility', { listId, visibility, selectedUserIds }),
      find: async () => {
        const { myList, selectedUserIds: users } = await this.readDetail(listId, wholeDetail);
        const isSameChoice = visibility !== 'Select Users' || hasSameMembers(users ?? [], selectedUserIds);
        return (myList.Catalog_Visibility__c === visibility && isSameChoice) || undefined;
      },
    });
  }

  /** `late` is called if the quantity is stored after all, though this has failed. */
  async updateMyListItemQuantity(cartLineId: string, quantity: number, late: () => void): Promise<void> {
    await this.changes.set<unknown>({
      about: `list item ${cartLineId}`,
      content: quantity,
      send: () => this.backend.update('Cart_Line__c', { Id: cartLineId, Quantity_Ordered__c: quantity }),
      find: async () => (await this.readItem(cartLineId))?.['Quantity_Ordered__c'] === quantity || undefined,
      late,
    });
  }

  /** `late` is called if the item is gone after all, though this has failed. */
  async deleteMyListItem(cartLineId: string, late: () => void): Promise<void> {
    await this.changes.set<unknown>({
      about: `list item ${cartLineId}`,
      content: 'removed',
      send: () => this.backend.remove('Cart_Line__c', cartLineId),
      find: async () => !(await this.readItem(cartLineId)) || undefined,
      canBeDoneByOthers: true,
      late,
    });
  }

  private async readItem(cartLineId: string): Promise<SObject | undefined> {
    const { records } = await this.backend.query(
      `SELECT Id, Quantity_Ordered__c FROM Cart_Line__c WHERE Id = ${quoted(cartLineId)}`,
    );
    return records[0];
  }

  /** "success", or another text when the product was not added. */
  addProductToMyList(listId: string, product: ListedProduct, quantity: number, salesQuote?: string): Promise<string> {
    const target = { cart: listId, parentId: null, catalogName: null, activeAccountId: null };
    const count = () => this.countAdded(listId, ` AND Product_ID__c = ${quoted(product.zuvProductId)}`);
    return this.changes.once({
      ...this.addition(product, quantity, salesQuote, target),
      what: ADDITION,
      before: count,
      find: async (before) => ((await count()) > before ? 'success' : undefined),
    });
  }

  addProductToNewList(
    product: ListedProduct,
    quantity: number,
    salesQuote: string | undefined,
    parentId: string | undefined,
    catalogName: string,
  ): Promise<string> {
    const target = { cart: null, parentId, catalogName, activeAccountId: this.accountId() };
    return this.changes.once({
      ...this.addition(product, quantity, salesQuote, target),
      what: ADDITION,
      before: this.readLists,
      find: async (before) =>
        findNewList(await this.readLists(), before, catalogName, parentId) ? 'success' : undefined,
    });
  }

  /** The items that this user has put into a list: others may add to a shared one. */
  private async countAdded(listId: string, condition = ''): Promise<number> {
    const added = `Cart__c = ${quoted(listId)} AND CreatedById = ${quoted(this.generalData.getUserId())}`;
    return (await this.backend.query(`SELECT COUNT() FROM Cart_Line__c WHERE ${added}${condition}`)).totalSize;
  }

  private addition(
    product: ListedProduct,
    quantityOrdered: number,
    salesQuote: string | undefined,
    { cart, ...newList }: { cart: string | null } & Record<string, string | null | undefined>,
  ) {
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
    const list = cart ? { id: cart } : { newName: newList['catalogName'] };
    return this.listChange<string>(list, '/Mobile/AddToMyList', body);
  }

  /** Takes either an existing list or a new one's name and parent. */
  addAllItemsToMyList(
    idToAdd: string,
    catalogId: string | null,
    catalogName: string | null,
    parentId: string | null | undefined,
  ): Promise<AddAllReply> {
    const body = { idToAdd, catalogId, parentId, catalogName, activeAccountId: this.accountId() };
    const list = catalogId ? { id: catalogId } : { newName: catalogName };
    const change = this.listChange<AddAllReply>(list, '/Mobile/MyListAddAll', body);
    const replyIf = (isDone: boolean): AddAllReply | undefined => (isDone ? { success: true } : undefined);
    if (catalogId) {
      const before = () => this.countAdded(catalogId);
      const find = async (count: number) => replyIf((await before()) > count);
      return this.changes.once({ ...change, what: ADDITION, before, find });
    }
    return this.changes.once({
      ...change,
      what: ADDITION,
      before: this.readLists,
      find: async (before) => replyIf(!!findNewList(await this.readLists(), before, catalogName!, parentId)),
    });
  }

  private accountId = () => this.generalData.requireActiveAccount().Id;

  private readonly readLists = async () =>
    (await this.backend.apex<ListRecord[] | null>('POST', '/Mobile/MyListTree', {})) ?? [];

  private listChange<Reply>(list: { id?: string; newName?: string | null }, path: string, body: object) {
    return {
      about: list.id ? `list ${list.id}` : 'new list',
      content: [path, body],
      send: () => this.backend.apex<Reply>('POST', path, body),
      late: () => {
        this.tellLate();
        if (list.newName) void this.messages.savedLate(list.newName);
      },
    };
  }

  private readonly tellLate = () => this.events.publish('myLists:changed:late');
}

/** The reply is the new record's id, or else says why there is none. */
function requireId(reply: string): string {
  if (!/^[a-z0-9]{15,18}$/i.test(reply)) throw new Error(reply);
  return reply;
}

function findNewList(now: ListRecord[], before: ListRecord[], name: string, parentId: string | null | undefined) {
  const old = new Set(before.map((list) => list.Id));
  return now.find((list) => !old.has(list.Id) && isNamed(list, name) && isBelow(list, parentId));
}

function isBelow(list: ListRecord, parentId: string | null | undefined): boolean {
  return (list.Catalog_Parent__c ?? null) === (parentId ?? null);
}

function isNamed(list: ListRecord, name: string): boolean {
  return list.Catalog_Name__c?.trim() === name.trim();
}
