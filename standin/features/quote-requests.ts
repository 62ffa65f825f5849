import { written } from '../apex';
import type { FastifyInstance } from 'fastify';
import { activeCart, linesOf, openNextCart } from '../carts';
import {
  day,
  flag,
  isEmail,
  list,
  number,
  oneOf,
  optional,
  own,
  permissibleAccounts,
  record,
  shape,
  text,
} from '../checks';
import { Refusal } from '../errors';
import { isBetween, matches } from '../filters';
import { itemSources } from '../lists';
import type { Check, Checked, Org } from '../org';
import { addItem, catalogItem, emptyRequest, submit } from '../quote-requests';
import type { Product } from '../records';
import { seedQuoteRequests } from '../seed/quote-requests';
import type { Row, Store } from '../store';
import { pageOf } from './quotes';

type Text = string | null;

declare module '../records' {
  interface Records {
    Quote_Request__c: QuoteRequest;
    Quote_Request_Line__c: QuoteRequestLine;
    Quote_Request_Note__c: { Quote_Request__c: string; Notes__c: Text };
    /** What a customer calls a product. */
    Customer_Part__c: { Customer__c: string; Product_ID__c: string; Part_Number__c: string; Description__c: string };
  }
}

interface QuoteRequest {
  CreatedById: string;
  PC_Customer_Account__c: string;
  /** False for a draft, which only its author sees. */
  Is_Submitted__c: boolean;
  Generated_Reference_ID__c: Text;
  Items_Count__c: number;
  Order_Required_By_Date__c: Text;
  Quote_Expected_Date__c: Text;
  Request_For_Quote_Contact_Name__c: Text;
  Customer_Email_Address__c: Text;
  Customer_Phone_Number__c: Text;
  Customer_Fax_Number__c: Text;
  Additional_Emails__c: Text;
  Job_Name__c: Text;
  Notes__c: Text;
  Is_Repair_Warranty__c: boolean;
  /** The quote that answers the request for a repair. */
  Sales_Quote__c: Text;
}

interface QuoteRequestLine {
  Quote_Request__c: string;
  /** The cart line that it was made from. */
  Cart_Line__c: Text;
  Product_ID__c: Text;
  Manufacturer_Code__c: Text;
  Catalog_Number__c: Text;
  Description__c: Text;
  Long_Description__c: Text;
  Quantity_Ordered__c: number;
  Customer_Part_Number__c: Text;
  Customer_Part_Description__c: Text;
  Line_Type__c: string;
  Is_Custom__c: boolean;
  Is_Attachment__c: boolean;
  Notes__c: Text;
  PB_Item_Data__c: Text;
}

const context = {
  websiteId: record('Website__c'),
  profitCenterId: record('Profit_Center__c'),
  locationId: text,
  accountId: text,
  isCpnEnabled: flag,
};

const ownRequest: Check<Row<'Quote_Request__c'>> = (value, name, caller) => {
  const request = record('Quote_Request__c')(value, name, caller);
  if (request.CreatedById === caller.user.Id) return request;
  throw new Refusal(400, 'INVALID_INPUT', `${name} is not the id of a quote request of yours`);
};

const draft: Check<Row<'Quote_Request__c'>> = (value, name, caller) => {
  const request = ownRequest(value, name, caller);
  if (!request.Is_Submitted__c) return request;
  throw new Refusal(400, 'ALREADY_SUBMITTED', 'This quote request has already been submitted');
};

const typedRow = shape({
  productId: optional(text),
  catalogNumber: text,
  notes: optional(text),
  quantity: number,
  customerPartNumber: optional(text),
  previousValues: optional(text),
  isCustom: optional(flag),
});
type TypedRow = ReturnType<typeof typedRow>;

/** What users ask the branch to quote: a draft first, then a request that the branch answers. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;

  apex.post(
    '/Mobile/StartQuoteRequest',
    { cartId: optional(own('Cart__c')), ...context, showColumn3Prices: flag },
    ({ user, contact, body }) => {
      const { store } = org;
      const request = store.insert('Quote_Request__c', {
        ...emptyRequest,
        CreatedById: user.Id,
        PC_Customer_Account__c: contact.Active_Account__c!,
      });
      for (const line of body.cartId ? linesOf(store, body.cartId.Id) : []) {
        if (line.Is_Saved_For_Later__c) continue;
        const quote = store.get('Sales_Quote__c', line.Sales_Quote__c);
        const product = store.get('Product', line.Product_ID__c);
        const { Id } = addItem(store, request.Id, {
          Cart_Line__c: line.Id,
          Product_ID__c: line.Product_ID__c,
          Manufacturer_Code__c: line.Manufacturer_Code__c,
          Catalog_Number__c: line.Catalog_Number__c ?? (quote ? `Quote ${quote.SR_Num__c}` : line.Product_Name__c),
          Description__c: line.Product_Name__c,
          Long_Description__c: product?.description ?? null,
          Quantity_Ordered__c: line.Quantity_Ordered__c,
          Customer_Part_Number__c: line.Customer_Part_Number__c,
          Customer_Part_Description__c: line.Customer_Part_Description__c,
          Is_Custom__c: line.Is_Custom__c,
          Is_Attachment__c: line.Is_Attachment__c,
          Notes__c: line.Notes__c,
          PB_Item_Data__c: line.PB_Item_Data__c,
        });
        for (const photo of store.find('Attachment', (each) => each.ParentId === line.Id))
          store.insert('Attachment', { ...photo, Id: undefined, ParentId: Id });
      }
      return { quoteRequestId: request.Id, items: includedItems(store, request.Id) };
    },
  );

  apex.post('/Mobile/RetrieveQuoteRequest', { quoteRequestId: draft, ...context }, ({ body }) => ({
    items: includedItems(org.store, body.quoteRequestId.Id),
  }));

  apex.post(
    '/Mobile/QuoteRequestRemoveItem',
    { quoteRequestItemId: record('Quote_Request_Line__c') },
    ({ user, body: { quoteRequestItemId: line } }) => {
      draft(line.Quote_Request__c, 'quoteRequestItemId', { org, user });
      org.store.delete('Quote_Request_Line__c', line.Id);
      return 'success';
    },
  );

  apex.post(
    '/Mobile/QuoteRequestAddLines',
    {
      quoteId: draft,
      lineStr: text,
      cartId: own('Cart__c'),
      siteId: record('Website__c'),
      location: text,
      accountId: text,
      isCpnEnabled: flag,
      showColumn3Prices: flag,
    },
    ({ user, contact, body }) => {
      const { store } = org;
      const rows = list(typedRow)(JSON.parse(body.lineStr), 'lineStr', { org, user });
      const known = knownNumbers(store, contact.AccountId);
      const lines = rows.map((row) => ({ row, ...resolve(store, known, row) }));
      if (!rows.length || lines.some(({ problem }) => problem))
        return { success: false, lines: lines.map(({ row, product, problem }) => shownAgain(row, product, problem)) };
      for (const { row, product } of lines)
        addItem(store, body.quoteId.Id, {
          ...(product ? catalogItem(product, row.quantity) : { Catalog_Number__c: row.catalogNumber.trim() }),
          ...known.partOf(product),
          Quantity_Ordered__c: row.quantity,
          Is_Custom__c: !product,
          Notes__c: row.notes || null,
        });
      return { success: true, lines: [] };
    },
  );

  apex.post(
    '/Mobile/SubmitQuoteRequest',
    {
      quoteRequestId: ownRequest,
      name: text,
      email: text,
      phone: text,
      fax: text,
      additionalEmails: text,
      jobName: text,
      orderRequiredByDate: day,
      quoteExpectedDate: day,
      notes: text,
      ...context,
      showPrices: flag,
      fromCart: optional(flag),
    },
    ({ user, body }) => {
      const { store } = org;
      const { quoteRequestId: request } = body;
      const items = itemsOf(store, request.Id);
      const refuse = (...errorMessages: string[]) => ({ success: false, quoteRequestNumber: null, errorMessages });
      if (request.Is_Submitted__c) return refuse('This quote request has already been submitted.');
      if (!items.length) return refuse('Please add at least one item.');
      const others = body.additionalEmails.split(/[,;\n]/).filter((address) => address.trim());
      const problems = [
        ...(isEmail(body.email.trim()) ? [] : ['email: not a valid address']),
        ...(others.every((address) => isEmail(address.trim())) ? [] : ['additionalEmails: not a list of addresses']),
      ];
      if (problems.length) return refuse(...problems);

      const { Generated_Reference_ID__c } = submit(store, request.Id, {
        Items_Count__c: items.length,
        Order_Required_By_Date__c: body.orderRequiredByDate,
        Quote_Expected_Date__c: body.quoteExpectedDate,
        Request_For_Quote_Contact_Name__c: body.name,
        Customer_Email_Address__c: body.email,
        Customer_Phone_Number__c: body.phone,
        Customer_Fax_Number__c: body.fax || null,
        Additional_Emails__c: body.additionalEmails || null,
        Job_Name__c: body.jobName || null,
        Notes__c: body.notes || null,
      });
      const taken = new Set(items.map((item) => item.Cart_Line__c));
      const cart = activeCart(store, user);
      if (body.fromCart && linesOf(store, cart.Id).some((line) => taken.has(line.Id))) {
        store.update('Cart__c', cart.Id, { Status__c: 'Quote Requested' });
        openNextCart(store, user, cart, (line) => taken.has(line.Id));
      }
      return { success: true, quoteRequestNumber: Generated_Reference_ID__c, errorMessages: [] };
    },
  );

  apex.get('/Mobile/QuoteRequest/Jobs', ({ contact }) =>
    org.store.find('Job__c', (job) => job.PC_Customer__c === contact.AccountId),
  );

  apex.post(
    '/Mobile/QuoteRequestList',
    {
      ...requestPaging,
      pendingQuoteNumberFilter: optional(text),
      pendingAccountNumber: optional(own('PC_Customer_Account__c')),
      pendingCatalogNumberFilter: optional(text),
      pendingDateRequestedStart: optional(day),
      pendingDateRequestedEnd: optional(day),
      pendingJobNameFilter: optional(text),
    },
    ({ user, body }) => {
      const filter = {
        ...body,
        quoteNumberFilter: body.pendingQuoteNumberFilter,
        accountNumber: body.pendingAccountNumber,
        catalogNumberFilter: body.pendingCatalogNumberFilter,
        dateRequestedStart: body.pendingDateRequestedStart,
        dateRequestedEnd: body.pendingDateRequestedEnd,
        jobNameFilter: body.pendingJobNameFilter,
      };
      return written(listRequests(org, user, filter, false));
    },
  );

  apex.post('/Mobile/QuoteRequestDetails', { quoteRequestId: own('Quote_Request__c') }, ({ body }) =>
    requestDetail(org.store, body.quoteRequestId),
  );
}

const requestPaging = {
  pageNumber: number,
  pageSize: number,
  sortBy: oneOf('Generated_Reference_ID__c'),
  sortDir: oneOf('ASC', 'DESC'),
};

export const requestFilter = {
  ...requestPaging,
  quoteNumberFilter: optional(text),
  accountNumber: optional(own('PC_Customer_Account__c')),
  catalogNumberFilter: optional(text),
  dateRequestedStart: optional(day),
  dateRequestedEnd: optional(day),
  jobNameFilter: optional(text),
};

/** One page of what was asked for the user's accounts: the repairs that wait for a quote, or all other requests. */
export function listRequests(org: Org, user: Row<'User'>, filter: Checked<typeof requestFilter>, isRepair: boolean) {
  const { store } = org;
  const accounts = new Set(permissibleAccounts(org, user).map(({ Id }) => Id));
  const asksFor = ({ Id }: Row<'Quote_Request__c'>) =>
    itemsOf(store, Id).some((item) => matches(item.Catalog_Number__c, filter.catalogNumberFilter));
  const sign = filter.sortDir === 'ASC' ? 1 : -1;
  const requests = store
    .find(
      'Quote_Request__c',
      (request) => request.Is_Submitted__c && !request.Sales_Quote__c && accounts.has(request.PC_Customer_Account__c),
    )
    .filter((request) => request.Is_Repair_Warranty__c === isRepair)
    .filter((request) => [undefined, request.PC_Customer_Account__c].includes(filter.accountNumber?.Id))
    .filter((request) => matches(request.Generated_Reference_ID__c, filter.quoteNumberFilter))
    .filter((request) => matches(request.Job_Name__c, filter.jobNameFilter))
    .filter(({ CreatedDate }) => isBetween(CreatedDate, filter.dateRequestedStart, filter.dateRequestedEnd))
    .filter((request) => !filter.catalogNumberFilter?.trim() || asksFor(request))
    .sort((a, b) => sign * a.Generated_Reference_ID__c!.localeCompare(b.Generated_Reference_ID__c!))
    .map((request) => ({ ...request, PC_Customer_Account__r: accountOf(store, request) }));
  return pageOf(requests, filter);
}

export function requestDetail(store: Store, request: Row<'Quote_Request__c'>) {
  const creator = store.get('User', request.CreatedById);
  return {
    quoteRequest: {
      ...request,
      CreatedBy: creator && { FirstName: creator.FirstName, LastName: creator.LastName, Id: creator.Id },
      PC_Customer_Account__r: accountOf(store, request),
    },
    quoteRequestItems: itemsOf(store, request.Id).map((item) => {
      const records = store
        .find('Attachment', (each) => each.ParentId === item.Id)
        .map(({ Id, ParentId }) => ({ Id, ParentId }));
      return { ...item, Attachments: records.length ? { records } : null };
    }),
    notes: store.find('Quote_Request_Note__c', (note) => note.Quote_Request__c === request.Id),
  };
}

function itemsOf(store: Store, requestId: string): Row<'Quote_Request_Line__c'>[] {
  return store.find('Quote_Request_Line__c', (line) => line.Quote_Request__c === requestId);
}

function includedItems(store: Store, requestId: string) {
  return itemsOf(store, requestId).map((quoteRequestLine) => ({
    catalogNumber: quoteRequestLine.Catalog_Number__c,
    partNumber: quoteRequestLine.Customer_Part_Number__c,
    quoteRequestLine,
  }));
}

function accountOf(store: Store, { PC_Customer_Account__c }: Row<'Quote_Request__c'>) {
  const account = store.get('PC_Customer_Account__c', PC_Customer_Account__c);
  return account && { Account_Number_for_Display__c: account.Account_Number_for_Display__c };
}

itemSources['Quote_Request__c'] = (store, id) =>
  itemsOf(store, id).map((item) => ({
    Product_ID__c: item.Product_ID__c,
    Quantity_Ordered__c: item.Quantity_Ordered__c,
    Customer_Part_Number__c: item.Customer_Part_Number__c,
    Customer_Part_Description__c: item.Customer_Part_Description__c,
  }));

// Rows that users type

type Problem = Partial<
  Record<'isCustom' | 'isQuantityError' | 'notFoundWarning', true> & {
    errorMsg: string;
    alternativeProductsMobile: { id: string; prodName: string }[];
  }
>;

/** Products by every number that the customer may type for them. */
function knownNumbers(store: Store, customerId: string) {
  const products = store.find('Product');
  const parts = store.find('Customer_Part__c', (part) => part.Customer__c === customerId);
  const byNumber = new Map<string, Row<'Product'>>();
  for (const product of products)
    for (const number of [product.localCatalogNumber, product.catalogNumber])
      byNumber.set(number.toUpperCase(), product);
  for (const part of parts) {
    const product = store.get('Product', part.Product_ID__c);
    if (product) byNumber.set(part.Part_Number__c.toUpperCase(), product);
  }
  return {
    find: (number: string) => byNumber.get(number),
    like: (start: string) => products.filter((product) => product.catalogNumber.toUpperCase().startsWith(start)),
    partOf: (product: Row<'Product'> | undefined) => {
      const part = parts.find((each) => each.Product_ID__c === product?.Id);
      return (
        part && { Customer_Part_Number__c: part.Part_Number__c, Customer_Part_Description__c: part.Description__c }
      );
    },
  };
}

/** Finds the row's product, or says what is wrong with the row. */
function resolve(
  store: Store,
  known: ReturnType<typeof knownNumbers>,
  row: TypedRow,
): { product?: Row<'Product'>; problem?: Problem } {
  const typed = row.catalogNumber.trim().toUpperCase();
  const isUnchanged = row.previousValues === row.catalogNumber;
  const product = (isUnchanged && store.get('Product', row.productId)) || known.find(typed);
  if (product) return { product, problem: quantityProblem(row.quantity, product) };
  if (typed.length < 3) return { problem: { notFoundWarning: true } };
  const similar = known.like(typed).slice(0, 8);
  if (similar.length) {
    const alternativeProductsMobile = similar.map(({ Id, name, catalogNumber }) => ({
      id: Id,
      prodName: `${catalogNumber} - ${name}`,
    }));
    return { problem: { alternativeProductsMobile, errorMsg: 'Please choose one of these products.' } };
  }
  if (isUnchanged && row.isCustom) return { problem: quantityProblem(row.quantity) };
  const errorMsg = 'Not in our catalog. Add it as it is to have it quoted as a custom item.';
  return { problem: { isCustom: true, notFoundWarning: true, errorMsg } };
}

function quantityProblem(quantity: number, product?: Product): Problem | undefined {
  const { minimum = 1, multiple = 1 } = product ?? {};
  if (quantity >= minimum && (quantity - minimum) % multiple === 0) return undefined;
  const errorMsg =
    minimum > 1 || multiple > 1
      ? `Order in multiples of ${multiple} with a minimum of ${minimum}`
      : 'Please enter a quantity.';
  return { isQuantityError: true, errorMsg };
}

function shownAgain(row: TypedRow, product: Row<'Product'> | undefined, problem: Problem | undefined) {
  const catalogNumber = product?.catalogNumber ?? row.catalogNumber;
  return {
    productId: product?.Id ?? '',
    catalogNumber,
    notes: row.notes ?? '',
    quantity: row.quantity,
    customerPartNumber: row.customerPartNumber ?? '',
    previousValues: catalogNumber,
    alternativeProductsMobile: [],
    isCustom: !product && !!row.isCustom,
    isQuantityError: false,
    notFoundWarning: false,
    errorMsg: '',
    ...problem,
  };
}

export function seed(org: Org): void {
  org.store.define('Quote_Request_Note__c');
  seedQuoteRequests(org);
}
