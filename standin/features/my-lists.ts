/*
 * Serves the named product lists of the portal, which are stored as Cart__c rows that carry a
 * Catalog_Name__c, with their items as cart lines. The argument checks hand each handler whole
 * rows instead of ids, so a handler starts from lists that listOfUser has let through. Both ways
 * of adding items take the same steps: test the room, let target pick or open the list, then call
 * addItems. That order matters, because target may write a new list, and a refusal after it would
 * leave an empty one behind.
 */
import type { FastifyInstance } from 'fastify';
import { linesOf, shownLine } from '../carts';
import { belongs, filled, list, oneOf, optional, own, record, text } from '../checks';
import { Refusal } from '../errors';
import {
  addItems,
  colleaguesOf,
  hasRoomFor,
  isListable,
  itemSources,
  openList,
  seesList,
  share,
  sharedWith,
} from '../lists';
import type { Check, Org } from '../org';
import type { Visibility } from '../records';
import type { Row } from '../store';
import { displayContext, quantity } from './cart';

export { seedLists as seed } from '../seed/lists';

/**
 * hasRoomFor decides when a list is full and this is only the wording of the answer, so the number
 * has to be kept in step with that function by hand.
 */
const LIST_FULL = 'A list holds at most 250 items.';

/** The id of a list that the user sees. */
const listOfUser: Check<Row<'Cart__c'>> = (value, name, caller) => {
  // Lists and carts share one table, so passing own is not enough: a row whose Catalog_Name__c is
  // null or empty is an ordinary cart and is refused.
  const cart = own('Cart__c')(value, name, caller);
  if (!cart.Catalog_Name__c) throw new Refusal(400, 'INVALID_INPUT', `${name} is not the id of a list`);
  return cart;
};

const newList = {
  parentId: optional(listOfUser),
  catalogName: optional(filled),
  activeAccountId: optional(own('PC_Customer_Account__c')),
};

/**
 * The keys are the values that sortBy accepts, so a new sort order needs an entry here and in the
 * oneOf of MyListDetail.
 */
const sortFields = {
  catalogNumber: 'Catalog_Number__c',
  manufacturer: 'Manufacturer_Code__c',
  description: 'Product_Name__c',
} as const;

/** Named lists of products that users keep, share and order from. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;

  apex.post('/Mobile/MyListTree', {}, ({ user }) =>
    org.store
      .find('Cart__c', (cart) => !!cart.Catalog_Name__c && seesList(org.store, user, cart))
      .sort((a, b) => a.Catalog_Name__c!.localeCompare(b.Catalog_Name__c!)),
  );

  apex.post(
    '/Mobile/MyListDetail',
    {
      listId: listOfUser,
      sortBy: oneOf('catalogNumber', 'manufacturer', 'description'),
      manufacturerFilter: optional(text),
      catalogFilter: optional(text),
      websiteId: record('Website__c'),
      ...displayContext,
    },
    ({ user, body, origin }) => {
      const { store } = org;
      const { listId: myList, sortBy, manufacturerFilter, catalogFilter } = body;
      const [permissions] = store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
      const field = sortFields[sortBy as keyof typeof sortFields];
      // The manufacturer must match exactly, while the catalog filter is trimmed and matches part
      // of the number in either case: " ab1 " finds "XAB12". Lines without a value in the sort
      // field compare as '' and come first.
      const lines = linesOf(store, myList.Id)
        .filter((line) => !manufacturerFilter || line.Manufacturer_Code__c === manufacturerFilter)
        .filter((line) => line.Catalog_Number__c?.toLowerCase().includes((catalogFilter ?? '').trim().toLowerCase()))
        .sort((a, b) => (a[field] ?? '').localeCompare(b[field] ?? ''));
      return {
        myList,
        lsiCartLines: lines.map((line) => shownLine(store, line, permissions.showPrices, origin)),
        isCurrentListOwner: myList.Cart_Owner__c === user.Id,
        selectedUserIds: sharedWith(store, myList.Id),
      };
    },
  );

  apex.post(
    '/Mobile/MyListCreate',
    {
      accountSalesforceId: own('PC_Customer_Account__c'),
      newCatalogName: filled,
      newCatalogParentId: optional(listOfUser),
    },
    ({ user, body }) => openList(org.store, user, body.newCatalogName, body.newCatalogParentId?.Id).Id,
  );

  apex.post('/Mobile/DeleteMyList', { myListId: listOfUser, websiteId: record('Website__c') }, ({ body }) => {
    const { store } = org;
    const { Id } = body.myListId;
    for (const line of linesOf(store, Id)) store.delete('Cart_Line__c', line.Id);
    // Child lists survive the deletion: they lose their parent and become top-level lists.
    for (const child of store.find('Cart__c', (cart) => cart.Catalog_Parent__c === Id))
      store.update('Cart__c', child.Id, { Catalog_Parent__c: null });
    store.delete('Cart__c', Id);
    return 'success';
  });

  apex.post(
    '/Mobile/AddToMyList',
    {
      ...newList,
      productId: record('Product'),
      partNumber: optional(text),
      partDescription: optional(text),
      quantityOrdered: quantity,
      salesQuote: optional(own('Sales_Quote__c')),
      cart: optional(listOfUser),
    },
    ({ user, body }) => {
      const item = {
        Product_ID__c: body.productId.Id,
        Quantity_Ordered__c: body.quantityOrdered,
        Sales_Quote__c: body.salesQuote?.Id ?? null,
        Customer_Part_Number__c: body.partNumber || null,
        Customer_Part_Description__c: body.partDescription || null,
      };
      // Without a cart the id is undefined, and the question is whether a list still to be opened
      // has room. A full list is answered with a text in place of 'success', not with a Refusal.
      if (!hasRoomFor(org.store, body.cart?.Id, 1)) return LIST_FULL;
      addItems(org.store, target(user, body.cart, body).Id, [item]);
      return 'success';
    },
  );

  apex.post(
    '/Mobile/MyListAddAll',
    { ...newList, idToAdd: filled, catalogId: optional(listOfUser) },
    ({ user, body }) => {
      const { store } = org;
      // The id alone has to tell the kind of record. An unknown id, a kind that itemSources lacks
      // and a row that belongs rejects all end in the same message.
      const source = store.refer(body.idToAdd);
      if (!source || !(source.object in itemSources) || !belongs({ org, user }, source.object, source.row))
        throw new Refusal(400, 'INVALID_INPUT', 'idToAdd is not the id of a record with items');
      const refuse = (errorMessage: string) => ({ success: false, hasCustom: false, errorMessage });
      const all = itemSources[source.object](store, source.row.Id);
      // Of five items with two that isListable rejects, three are added and hasCustom is true.
      // With all five rejected nothing is added, and the answer is ALL_CUSTOM_PRODUCTS.
      const items = all.filter((item) => isListable(store, item));
      if (!all.length) return refuse('NO_PRODUCTS');
      if (!items.length) return refuse('ALL_CUSTOM_PRODUCTS');
      if (!hasRoomFor(store, body.catalogId?.Id, items.length)) return refuse(LIST_FULL);
      addItems(store, target(user, body.catalogId, body).Id, items);
      return { success: true, hasCustom: items.length < all.length, errorMessage: null };
    },
  );

  // An existing list wins, and a name or parent sent along with it is ignored. Otherwise the name
  // is required and a new list is written at once.
  function target(
    user: Row<'User'>,
    existing: Row<'Cart__c'> | undefined,
    { catalogName, parentId }: { catalogName?: string; parentId?: Row<'Cart__c'> },
  ): Row<'Cart__c'> {
    if (existing) return existing;
    if (!catalogName) throw new Refusal(400, 'INVALID_INPUT', 'A new list needs a name');
    return openList(org.store, user, catalogName, parentId?.Id);
  }

  apex.post('/Mobile/MyListUsers', { listId: listOfUser, websiteId: record('Website__c') }, ({ user, body }) => {
    const chosen = sharedWith(org.store, body.listId.Id);
    return colleaguesOf(org.store, user).map((colleague) => ({
      user: { ...colleague, Contact: org.store.get('Contact', colleague.ContactId) },
      selected: chosen.includes(colleague.Id),
    }));
  });

  apex.post(
    '/Mobile/MyListVisibility',
    {
      listId: listOfUser,
      visibility: oneOf('All Users', 'Only Me', 'Select Users'),
      selectedUserIds: list(record('User')),
    },
    ({ user, body }) => {
      // Passing listOfUser does not settle who may share, so the owner is compared here before
      // anything is written.
      if (body.listId.Cart_Owner__c !== user.Id)
        throw new Refusal(400, 'INSUFFICIENT_ACCESS', 'Only its owner shares a list');
      const chosen = body.selectedUserIds.map(({ Id }) => Id);
      // The cast rests on the oneOf above, whose three values have to stay within Visibility.
      share(org.store, body.listId.Id, body.visibility as Visibility, chosen);
      return 'success';
    },
  );
}
