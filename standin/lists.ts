import { addLine, linesOf, openCart, productLine, quotedItems, quotedLine, recount } from './carts';
import type { CartLine, Visibility } from './records';
import type { Row, Store } from './store';

declare module './records' {
  interface Records {
    /** Lets a user see a list whose visibility is "Select Users". */
    Catalog_User__c: { Catalog__c: string; User__c: string };
  }
}

/** Items in a list. */
const MAX_ITEMS = 250;

/** The records whose items can all go into a list, by object. A feature adds its own. */
export const itemSources: Record<string, (store: Store, id: string) => Partial<CartLine>[]> = {
  Cart__c: (store, id) => linesOf(store, id).filter((line) => !line.Is_Saved_For_Later__c),
  Sales_Quote__c: (store, id) => quotedItems(store, id).map((line) => quotedLine(store, line)),
};

export function openList(
  store: Store,
  owner: Row<'User'>,
  name: string,
  parent: string | null = null,
  visibility: Visibility = 'Only Me',
): Row<'Cart__c'> {
  return openCart(store, owner, {
    Status__c: 'Saved',
    Shipping_Matrix_Entry__c: null,
    Catalog_Name__c: name,
    Catalog_Parent__c: parent,
    Catalog_Visibility__c: visibility,
  });
}

/** A list for all is for all of the owner's company, but for limited users who see just those chosen for them. */
export function seesList(store: Store, user: Row<'User'>, list: Row<'Cart__c'>): boolean {
  if (list.Cart_Owner__c === user.Id) return true;
  if (list.Catalog_Visibility__c === 'Select Users') return sharedWith(store, list.Id).includes(user.Id);
  if (list.Catalog_Visibility__c !== 'All Users' || companyOf(store, list.Cart_Owner__c) !== companyOf(store, user.Id))
    return false;
  const isChosen = (each: Row<'Contact_Catalog__c'>) =>
    each.Contact__c === user.ContactId && each.Catalog__c === list.Id;
  return (
    !!store.get('Contact', user.ContactId)?.Share_Catalog__c || !!store.find('Contact_Catalog__c', isChosen).length
  );
}

export const companyOf = (store: Store, userId: string) =>
  store.get('Contact', store.get('User', userId)?.ContactId)?.AccountId;

export function sharedWith(store: Store, listId: string): string[] {
  return store.find('Catalog_User__c', (share) => share.Catalog__c === listId).map((share) => share.User__c);
}

export function colleaguesOf(store: Store, user: Row<'User'>): Row<'User'>[] {
  const company = companyOf(store, user.Id);
  return store.find('User', (other) => other.Id !== user.Id && companyOf(store, other.Id) === company);
}

export function share(store: Store, listId: string, visibility: Visibility, userIds: string[]): void {
  for (const old of store.find('Catalog_User__c', (each) => each.Catalog__c === listId))
    store.delete('Catalog_User__c', old.Id);
  for (const User__c of userIds) store.insert('Catalog_User__c', { Catalog__c: listId, User__c });
  store.update('Cart__c', listId, { Catalog_Visibility__c: visibility });
}

export function hasRoomFor(store: Store, listId: string | undefined, items: number): boolean {
  return (listId ? linesOf(store, listId).length : 0) + items <= MAX_ITEMS;
}

/** Only what the catalog knows can stand in a list. */
export const isListable = (store: Store, item: Partial<CartLine>) => !!store.get('Product', item.Product_ID__c);

/** Takes over the products and where they come from, not what an order or a quote has made of them. */
export function addItems(store: Store, listId: string, items: Partial<CartLine>[]): void {
  for (const item of items)
    addLine(store, listId, {
      ...productLine(store.get('Product', item.Product_ID__c)!, item.Quantity_Ordered__c ?? 1),
      Sales_Quote__c: item.Sales_Quote__c ?? null,
      Customer_Part_Number__c: item.Customer_Part_Number__c ?? null,
      Customer_Part_Description__c: item.Customer_Part_Description__c ?? null,
    });
  recount(store, listId);
}
