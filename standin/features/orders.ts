/*
 * Serves the order history and what users do with it, for two kinds of order: web orders placed in
 * the portal and sales orders of the branch's system. The list endpoint returns no orders but the
 * text of two queries, one for each kind, which orderQueries builds from the permitted accounts
 * and the user's filters. A sales order points to its web order through Web_Order__c, while a web
 * order finds its sales orders through the SR numbers in the acknowledgements of its items.
 * orderedItems turns either kind into plain items, which Reorder puts in the cart and which
 * itemSources offers to the product lists.
 */
import type { FastifyInstance } from 'fastify';
import { activeCart, addLine, cents, linesOf, productLine, recount } from '../carts';
import { day, demand, flag, isEmail, oneOf, optional, own, permissibleAccounts, record, text } from '../checks';
import { Refusal } from '../errors';
import { distinct } from '../filters';
import { escapeHtml } from '../html';
import { itemSources } from '../lists';
import type { Caller, Check, Checked, Org } from '../org';
import { pdf } from '../pdf';
import { seedOrders } from '../seed/orders';
import type { Row, Store } from '../store';
import { joinLine, MAX_LINES } from './cart';
import { PENDING_APPROVAL } from './checkout';

type Text = string | null;

/**
 * Merges these tables into the shared Records interface, so that calls to the store are typed for
 * them.
 */
declare module '../records' {
  interface Records {
    Sales_Order__c: SalesOrder;
    Sales_Order_Line__c: SalesOrderLine;
    /**
     * File_Path__c is a path without a host; SalesOrderDetail puts the origin of the request in
     * front of it and leaves a null as it is.
     */
    Proof_Of_Delivery__c: { Sales_Order__c: string; File_Path__c: Text };
    Web_Order_Item_Acknowledgement__c: Acknowledgement;
  }
}

/** An order in the branch's order system, from the portal or elsewhere. */
export interface SalesOrder {
  /**
   * Acknowledgements refer to this number in SRNum__c, and WebOrderDetail joins the two by this
   * text, not by Id.
   */
  SR_Number__c: string;
  PC_Customer_Account__c: string;
  Account_Number__c: string;
  /** CTR for the counter, VMI for managed stock, WEB for the portal, CCS for the branded programme. */
  Order_Source_Code__c: 'CTR' | 'VMI' | 'WEB' | 'CCS';
  /** The web order that it was made from. */
  Web_Order__c: Text;
  Created_On__c: string;
  Status_Description__c: string;
  Customer_PO_Number__c: Text;
  Job_Name__c: Text;
  Job_Management_Number__c: Text;
  Merchandise_Total__c: number;
  Service_Charges__c: number;
  Ship_Charges__c: number;
  Order_Tax_Amount__c: number;
  Order_Total__c: number;
  Tax_Exempt__c: Text;
  /**
   * The Id of a User, whose name SalesOrderDetail adds as Placed_By__r.
   */
  Placed_By__c: Text;
  Inside_Sales_Person_Number_Text__c: Text;
  Inside_Sales_Person_Name__c: Text;
  Outside_Sales_Person_Number_Text__c: Text;
  Outside_Sales_Person_Name__c: Text;
  Ship_Date__c: Text;
  Ship_Time__c: Text;
  Ship_Method__c: Text;
  Ship_Via_Type__c: Text;
  Service_Level__c: Text;
  Tracking_Number__c: Text;
  Ship_To_Address_Line_1__c: Text;
  Ship_To_Address_Line_2__c: Text;
  Ship_To_Address_City__c: Text;
  Ship_To_Address_State__c: Text;
  Ship_To_Address_Zip__c: Text;
  Country__c: Text;
  /** Set once the order is billed; it then counts as an invoice. */
  Invoice_Date__c: Text;
  /** The customer agrees with the invoice. */
  Is_Approved__c: boolean;
  Notes__c: Text;
  /**
   * This field and the next hold the Id of another sales order, not its SR number.
   */
  Back_Order_From__c: Text;
  Back_Order_To__c: Text;
}

export interface SalesOrderLine {
  Sales_Order__c: string;
  /** Free text between the items: only the description counts. */
  Is_Note__c: boolean;
  Description__c: Text;
  /**
   * An item without a product still can be reordered: orderedItems makes a custom item of it,
   * named by the description.
   */
  Product_ID__c: Text;
  Manufacturer_Code__c: Text;
  Catalog_Number__c: Text;
  Customer_Part_Number__c: Text;
  Customer_Part_Description__c: Text;
  /**
   * A null counts as 1 when the line is ordered again.
   */
  Qty_Ordered__c: number | null;
  Qty_Shipped__c: number | null;
  /** What the warehouse has picked and sent before the order is billed. */
  WMS_Ship_Qty__c: number | null;
  Price__c: number | null;
  Price_Unit_of_Measure__c: Text;
  Ext_Price__c: number | null;
  /** 0.02 is two percent. */
  Cash_Discount_Percent__c: number | null;
  Is_Custom__c: boolean;
  ZUVweb_JM_Line_ID__c: Text;
}

/** What the order system says of an item of a web order. */
interface Acknowledgement {
  Web_Order_Item__c: string;
  SRNum__c: Text;
  Status__c: string;
  Ship_Date__c: Text;
  Quantity__c: number | null;
  Purchase_Order_Id__c: Text;
  Sales_Order_Id__c: Text;
  Sales_Order_Line_Id__c: Text;
}

/**
 * Each record has an Id, so this condition matches none. It switches one of the two queries off
 * while the query stays valid.
 */
const NO_ORDERS = 'Id = null';
/**
 * Extra conditions on sales orders for each source. 'store' names the codes to leave out, so CTR
 * and WEB remain; the empty source adds no condition.
 */
const sources = {
  '': [],
  store: ["Order_Source_Code__c NOT IN ('VMI', 'CCS')"],
  VMI: ["Order_Source_Code__c = 'VMI'"],
  CCS: ["Order_Source_Code__c = 'CCS'"],
  web: [NO_ORDERS],
};
type Source = keyof typeof sources;

/**
 * The totals are taken as text, because amount has to strip what users type around the number.
 */
export const orderFilter = {
  sourceFilter: oneOf<Source>('', 'store', 'web', 'VMI', 'CCS'),
  orderFilter: optional(text),
  orderAccountFilter: optional(own('PC_Customer_Account__c')),
  orderDateStart: optional(day),
  orderDateEnd: optional(day),
  totalStart: optional(text),
  statusFilter: optional(text),
  totalEnd: optional(text),
  catalogNumberFilter: optional(text),
  poNumberFilter: optional(text),
  jobNameFilter: optional(text),
};
type OrderFilter = Checked<typeof orderFilter> & { placedByFilter?: string };

/** A web order once it is placed, or a sales order. */
const anyOrder: Check<Row<'Web_Order__c'> | Row<'Sales_Order__c'>> = (value, name, caller) =>
  caller.org.store.get('Web_Order__c', value)
    ? placedOrder(value, name, caller)
    : own('Sales_Order__c')(value, name, caller);

/**
 * anyOrder relies on this check too, so Reorder and ShareOrder refuse an unplaced web order just
 * as the detail and approval endpoints do.
 */
const placedOrder: Check<Row<'Web_Order__c'>> = (value, name, caller) => {
  const order = own('Web_Order__c')(value, name, caller);
  if (order.Is_Submitted__c) return order;
  throw new Refusal(400, 'INVALID_INPUT', `${name} is the id of an order that is not placed yet`);
};

/** The history of orders, each order with its lines, and what users do with it. */
export default function (app: FastifyInstance, org: Org): void {
  const { apex } = org;

  apex.post(
    '/Mobile/OrderListQuery',
    { ...orderFilter, placedByFilter: optional(text), customerId: record('Account') },
    ({ user, body }) => {
      demand({ org, user }, 'showOrdersAndInvoices');
      // customerId narrows the accounts of the two queries, but the names to filter by come from
      // the web orders of all accounts that the user may see.
      return {
        ...orderQueries(
          permissibleAccounts(org, user).filter((account) => account.Customer__c === body.customerId.Id),
          body,
        ),
        placedByFilterOptions: distinct(
          visibleWebOrders(org, user).map((order) => nameOf(org.store, order.CreatedById)),
        ),
      };
    },
  );

  apex.post('/Mobile/OrderStatusList', {}, ({ user }) => {
    demand({ org, user }, 'showOrdersAndInvoices');
    // Limits sales orders to the same accounts that visibleWebOrders applies to web orders. A
    // status that occurs in both kinds is listed once.
    const accounts = new Set(permissibleAccounts(org, user).map(({ Id }) => Id));
    return distinct([
      ...visibleWebOrders(org, user).map((order) => order.Display_Status__c),
      ...org.store
        .find('Sales_Order__c', (order) => accounts.has(order.PC_Customer_Account__c))
        .map((order) => order.Status_Description__c),
    ]);
  });

  apex.post('/Mobile/SalesOrderDetail', { salesOrderId: own('Sales_Order__c') }, ({ body, origin }) => {
    const { store } = org;
    const order = body.salesOrderId;
    // If one of these lookups finds nothing, the answer holds null for the number and '' for the
    // id.
    const from = store.get('Sales_Order__c', order.Back_Order_From__c);
    const to = store.get('Sales_Order__c', order.Back_Order_To__c);
    return {
      salesOrder: {
        ...order,
        Placed_By__r: order.Placed_By__c ? { Name: nameOf(store, order.Placed_By__c) } : null,
        // The dot is part of the field's name here.
        'Job__r.ZUV_Job_Management_Number__c': order.Job_Management_Number__c,
        Back_Order_From_Number__c: from?.SR_Number__c ?? null,
        Back_Order_To_Number__c: to?.SR_Number__c ?? null,
      },
      salesOrderLines: store
        .find('Sales_Order_Line__c', (line) => line.Sales_Order__c === order.Id)
        .map((line) => ({ line, isNote: line.Is_Note__c })),
      trackingNumberUrl: trackingUrl(order, origin),
      webOrderNumber: store.get('Web_Order__c', order.Web_Order__c)?.Generated_Reference_ID__c ?? '',
      webOrderId: order.Web_Order__c ?? '',
      backOrderedFrom: from?.Id ?? '',
      backOrderedTo: to?.Id ?? '',
      proofs: store
        .find('Proof_Of_Delivery__c', (proof) => proof.Sales_Order__c === order.Id)
        .map((proof) => ({ filePath: proof.File_Path__c && origin + proof.File_Path__c, pod: { Id: proof.Id } })),
    };
  });

  apex.post('/Mobile/WebOrderDetail', { webOrderId: placedOrder }, ({ user, body: { webOrderId: order }, origin }) => {
    const { store } = org;
    // Each item is read once with its acknowledgements, and both the item list and srMap are built
    // from these pairs.
    const entries = itemsOf(store, order).map((line) => ({ line, acknowledgements: acknowledgementsOf(store, line) }));
    const numbers = distinct(entries.flatMap((entry) => entry.acknowledgements.map(({ SRNum__c }) => SRNum__c ?? '')));
    const buyer = store.get('User', order.CreatedById);
    const account = store.get('PC_Customer_Account__c', order.PC_Customer_Account__c);
    // The delivery fee is not stored by itself but is the difference of two totals: 112.50 with
    // delivery and 100.00 without give 12.50. It is shown as a last entry of its own, and a
    // difference of zero adds none.
    const fee = cents(order.Merchandise_Delivery_Fee_Total__c - order.Merchandise_Total__c);
    return {
      webOrder: {
        ...order,
        CreatedBy: buyer && { FirstName: buyer.FirstName, LastName: buyer.LastName },
        PC_Customer_Account__r: account && { Account_Number_for_Display__c: account.Account_Number_for_Display__c },
      },
      webOrderItemWrappers: [
        ...entries.flatMap(({ line, acknowledgements: records }) => [
          {
            line: { ...line, Web_Order_Item_Acknowledgements__r: records.length ? { records } : null },
            isNote: false,
            isCODeliveryFee: false,
          },
          ...(line.Notes__c ? [note(line.Notes__c)] : []),
        ]),
        ...(order.Discount_Code__c ? [note(`Order placed with discount code ${order.Discount_Code__c}`)] : []),
        ...(fee > 0 ? [{ line: { Price__c: fee }, isNote: false, isCODeliveryFee: true }] : []),
      ],
      srMap: Object.fromEntries(
        numbers.map((number) => {
          // The first sales order with the number is used. A number without one keeps its key in
          // the map, with the text '(NULL)' as orderId and empty tracking values.
          const [sales] = store.find('Sales_Order__c', (each) => each.SR_Number__c === number);
          const shipment = sales
            ? { trackingUrl: trackingUrl(sales, origin), trackingNumber: sales.Tracking_Number__c }
            : { trackingUrl: '', trackingNumber: '' };
          return [number, { orderId: sales?.Id ?? '(NULL)', ...shipment }];
        }),
      ),
      hasMultiLotQuoteItems: false,
      showApproveRejectButtons: awaits(org, order, user),
    };
  });

  apex.post(
    '/Mobile/ApproveRejectWebOrder',
    { webOrderId: placedOrder, rejected: flag, approvedRejectedNotes: text },
    ({ user, body: { webOrderId: order, rejected, approvedRejectedNotes } }) => {
      // Repeats the test behind showApproveRejectButtons, because the order may have been decided
      // since the detail was read. The update below changes Display_Status__c, one of the values
      // that awaits tests.
      if (!awaits(org, order, user))
        throw new Refusal(400, 'ALREADY_DECIDED', 'This order does not wait for your approval');
      org.store.update('Web_Order__c', order.Id, {
        Display_Status__c: rejected ? 'Rejected' : 'Submitted',
        Approved_Rejected_Notes__c: approvedRejectedNotes || null,
      });
      return 'success';
    },
  );

  apex.post('/Mobile/Reorder', { orderId: anyOrder, cartId: own('Cart__c') }, ({ user, body }) => {
    const { store } = org;
    const cart = body.cartId;
    const items = orderedItems(store, body.orderId.Id);
    // The refusals below all come before the loop that adds lines, so a refused reorder adds none
    // of the items.
    const refuse = (...errorMessages: string[]) => ({ success: false, errorMessages });
    // The request names the cart that the user was looking at. If another one is active by now,
    // nothing is added to either.
    if (cart.Id !== activeCart(store, user).Id) return refuse('Your cart has changed. Please open it and try again.');
    if (!items.length) return refuse('There is nothing in this order that can be ordered again.');
    // Items without a product id pass, as they are custom. A product that is missing from the
    // store stops the whole reorder, with one message for each item concerned.
    const gone = items.filter(({ Product_ID__c }) => Product_ID__c && !store.get('Product', Product_ID__c));
    if (gone.length)
      return refuse(
        ...gone.map((item) => `${item.Manufacturer_Code__c} ${item.Catalog_Number__c} is no longer available.`),
      );
    // Counts each item as a new line, although joinLine may merge some. With 3 lines in the cart
    // and 2 items, 5 is compared with MAX_LINES even if one of the items would join a line.
    if (linesOf(store, cart.Id).length + items.length > MAX_LINES)
      return refuse(`A cart holds at most ${MAX_LINES} items.`);

    for (const item of items) {
      // When joinLine returns true the item needs no line of its own. Custom items skip that
      // attempt and get a new line.
      if (item.Product_ID__c && joinLine(store, cart.Id, item.Product_ID__c, item.Quantity_Ordered__c)) continue;
      addLine(store, cart.Id, item);
    }
    // Runs once after the loop, so that the returned cart takes in all the added lines.
    return { success: true, currentCart: recount(store, cart.Id), errorMessages: [] };
  });

  apex.post('/Mobile/ShareOrder', { orderId: anyOrder, emailList: text }, ({ body }) => {
    // Empty pieces are dropped, so a trailing comma is not reported as a wrong address, and a text
    // of separators alone counts as no address.
    const addresses = body.emailList.split(/[,;]/).filter((address) => address !== '');
    // Stops at the first wrong address, so the message names one even if there are more.
    const wrong = addresses.find((address) => !isEmail(address));
    const refuse = (resultMessage: string) => ({ result: 'failure', resultMessage });
    if (!addresses.length) return refuse('Please enter at least one email address.');
    if (wrong) return refuse(`${wrong} is not a valid email address.`);
    return { result: 'success', resultMessage: '' };
  });

  const document = (order: Row<'Sales_Order__c'>, title: string) =>
    pdf(`${title} ${order.SR_Number__c}`, `Account ${order.Account_Number__c}`, `Total $${order.Order_Total__c}`);

  app.post<{ Querystring: { orderId?: string } }>(
    '/services/apexrest/OrderInvoiceProxy',
    async ({ query, user }, reply) => {
      // Routes on app take no table of checks as those on apex do, so the check is called by hand
      // with the name and caller that it expects.
      const order = own('Sales_Order__c')(query.orderId, 'orderId', { org, user });
      // The status decides the title: CLSD gives 'Invoice', and other orders get 'Sales Register'.
      const title = order.Status_Description__c === 'CLSD' ? 'Invoice' : 'Sales Register';
      return reply.type('application/pdf').send(document(order, title));
    },
  );

  app.post<{ Querystring: { podId?: string } }>(
    '/services/apexrest/ProofOfDeliveryProxy',
    async ({ query, user }, reply) => {
      // Access to a proof follows from its order: after the proof is found, own has to accept the
      // sales order that it points to. Both errors name podId, as that is the parameter the client
      // sent.
      const proof = record('Proof_Of_Delivery__c')(query.podId, 'podId', { org, user });
      const order = own('Sales_Order__c')(proof.Sales_Order__c, 'podId', { org, user });
      return reply.type('application/pdf').send(document(order, 'Proof of Delivery'));
    },
  );

  app.get('/proofs/gate-b.pdf', async (_request, reply) =>
    reply.type('application/pdf').send(pdf('Proof of Delivery', 'Received at Gate B')),
  );

  app.get<{ Params: { number: string } }>('/tracking/:number', async ({ params }, reply) => {
    // The number comes from the URL and goes into the markup, so its special characters are
    // escaped first.
    const number = escapeHtml(params.number);
    return reply
      .type('text/html; charset=utf-8')
      .send(`<title>Shipment ${number}</title><h1>Shipment ${number}</h1><p>On its way to you.</p>`);
  });
}

/**
 * An unknown user gives '' instead of an error, so an order stays readable when its user is not in
 * the store.
 */
function nameOf(store: Store, userId: string): string {
  return store.get('User', userId)?.Name ?? '';
}

/**
 * Has the same two flags as the entries for items, but carries its text under note where they have
 * line. The parameter is named after the field, so the shorthand yields the right key.
 */
function note(Notes__c: string) {
  return { isNote: true, isCODeliveryFee: false, note: { Notes__c } };
}

function trackingUrl({ Tracking_Number__c }: Row<'Sales_Order__c'>, origin: string): string {
  // Encoding keeps the number within the one path segment that the tracking route takes: "A/1"
  // becomes "A%2F1". Without a number there is no link but ''.
  return Tracking_Number__c ? `${origin}/tracking/${encodeURIComponent(Tracking_Number__c)}` : '';
}

function visibleWebOrders(org: Org, user: Row<'User'>): Row<'Web_Order__c'>[] {
  // The set is typed to accept null for the lookup but holds account ids only, so an order without
  // an account is not visible to anyone.
  const accounts = new Set<Text>(permissibleAccounts(org, user).map(({ Id }) => Id));
  return org.store.find('Web_Order__c', (order) => order.Is_Submitted__c && accounts.has(order.PC_Customer_Account__c));
}

function itemsOf(store: Store, order: Row<'Web_Order__c'>): Row<'Web_Order_Item__c'>[] {
  return store.find('Web_Order_Item__c', (item) => item.Web_Order__c === order.Id);
}

function acknowledgementsOf(store: Store, item: Row<'Web_Order_Item__c'>) {
  return store.find('Web_Order_Item_Acknowledgement__c', (each) => each.Web_Order_Item__c === item.Id);
}

/** Whether the order waits for this user's decision. */
function awaits({ store }: Org, order: Row<'Web_Order__c'>, user: Caller['user']): boolean {
  // The decision lies with the approver on the buyer's Contact. If the buyer or the Contact is
  // missing, the comparison is with undefined and the answer is false.
  const buyer = store.get('User', order.CreatedById);
  return (
    order.Display_Status__c === PENDING_APPROVAL && store.get('Contact', buyer?.ContactId)?.Approver__c === user.Id
  );
}

/** What a cart or a list takes over from an order; an item that is no longer sold keeps its name only. */
function orderedItems(store: Store, orderId: string) {
  // The id alone decides the kind: if no sales order has it, it is taken for that of a web order.
  // Notes and cancelled items are left out.
  const ordered = store.get('Sales_Order__c', orderId)
    ? store
        .find('Sales_Order_Line__c', (line) => line.Sales_Order__c === orderId && !line.Is_Note__c)
        .map((line) => ({ ...line, Quantity_Ordered__c: line.Qty_Ordered__c ?? 1 }))
    : store.find('Web_Order_Item__c', (item) => item.Web_Order__c === orderId && !item.Is_Cancelled__c);
  return ordered.map((item) => {
    const product = store.get('Product', item.Product_ID__c);
    // The fields after the spread override those from productLine, so part numbers and quantity
    // stay as they were ordered, while the rest comes from the product as the store has it now.
    return {
      ...(product
        ? productLine(product, item.Quantity_Ordered__c)
        : { Is_Custom__c: true, Product_Name__c: item.Description__c }),
      Product_ID__c: item.Product_ID__c,
      Manufacturer_Code__c: item.Manufacturer_Code__c,
      Catalog_Number__c: item.Catalog_Number__c,
      Customer_Part_Number__c: item.Customer_Part_Number__c,
      Customer_Part_Description__c: item.Customer_Part_Description__c,
      Quantity_Ordered__c: item.Quantity_Ordered__c,
    };
  });
}
// Runs when the module loads, and from then on MyListAddAll accepts the ids of both kinds. One
// function can serve both because it finds out the kind itself.
itemSources['Sales_Order__c'] = itemSources['Web_Order__c'] = orderedItems;

/** A query for web orders and one for all others. Wildcards that the user typed are searched for as plain text. */
export function orderQueries(accounts: Row<'PC_Customer_Account__c'>[], filter: OrderFilter) {
  // The account filter can narrow the given accounts but not add to them: an account outside the
  // list leaves wanted empty.
  const wanted = accounts.filter(({ Id }) => !filter.orderAccountFilter || filter.orderAccountFilter.Id === Id);
  // SOQL does not allow an empty IN list, so having no account becomes a condition that matches
  // nothing. Leaving the condition out instead would open the query to the orders of every
  // account.
  const both = [
    wanted.length ? `PC_Customer_Account__c IN (${wanted.map(({ Id }) => literal(Id)).join(', ')})` : NO_ORDERS,
    contains('Customer_PO_Number__c', filter.poNumberFilter),
    contains('Job_Name__c', filter.jobNameFilter),
    amount('>=', filter.totalStart),
    amount('<=', filter.totalEnd),
  ];
  // The two objects name their date, status, number and lines differently, so the names are passed
  // in. Dates stand without quotes, as SOQL wants them, which relies on the day check in
  // orderFilter.
  const only = (names: { date: string; status: string; number: string; lines: string; parent: string }) => [
    ...both,
    contains(names.number, filter.orderFilter),
    filter.statusFilter && `${names.status} = ${literal(filter.statusFilter)}`,
    filter.orderDateStart && `${names.date} >= ${filter.orderDateStart}`,
    filter.orderDateEnd && `${names.date} <= ${filter.orderDateEnd}`,
    filter.catalogNumberFilter?.trim() &&
      `Id IN (SELECT ${names.parent} FROM ${names.lines} WHERE ${contains('Catalog_Number__c', filter.catalogNumberFilter)})`,
  ];
  // Filters that are not in use arrive as undefined or '' and are dropped before the join, so they
  // leave no stray AND.
  const query = (object: string, fields: string, conditions: (string | undefined)[], order: string) =>
    `SELECT Id, Order_Total__c, Customer_PO_Number__c, ${fields}, PC_Customer_Account__r.Account_Number_for_Display__c` +
    ` FROM ${object} WHERE ${conditions.filter(Boolean).join(' AND ')} ORDER BY ${order} DESC`;

  // Source 'store' switches the web query off and 'web' the sales query; with '' both run. A
  // placed-by name also switches the sales query off, since it is compared with the creator of a
  // web order.
  return {
    webOrderQuery: query(
      'Web_Order__c',
      'Order_Date__c, Display_Status__c, Generated_Reference_ID__c',
      [
        'Is_Submitted__c = true',
        ['', 'web'].includes(filter.sourceFilter) ? '' : NO_ORDERS,
        filter.placedByFilter && `CreatedBy.Name = ${literal(filter.placedByFilter)}`,
        ...only({
          date: 'Order_Date__c',
          status: 'Display_Status__c',
          number: 'Generated_Reference_ID__c',
          lines: 'Web_Order_Item__c',
          parent: 'Web_Order__c',
        }),
      ],
      'Order_Date__c',
    ),
    salesOrderQuery: query(
      'Sales_Order__c',
      'Created_On__c, Status_Description__c, SR_Number__c, Order_Source_Code__c',
      [
        // The list shows the web order instead.
        'Web_Order__c = null',
        ...sources[filter.sourceFilter],
        filter.placedByFilter && NO_ORDERS,
        ...only({
          date: 'Created_On__c',
          status: 'Status_Description__c',
          number: 'SR_Number__c',
          lines: 'Sales_Order_Line__c',
          parent: 'Sales_Order__c',
        }),
      ],
      'Created_On__c',
    ),
  };
}

function literal(value: string): string {
  // Backslashes and quotes get a backslash in front, so the value cannot end the string early:
  // it's becomes 'it\'s'.
  return `'${value.replace(/[\\']/g, '\\$&')}'`;
}

function contains(field: string, typed: string | undefined): string | undefined {
  // Escapes the LIKE wildcards as well as quotes and backslashes: A_1 becomes '%A\_1%' and does
  // not find AB1. Blank input gives a falsy result, which query drops.
  return typed?.trim() && `${field} LIKE '%${typed.trim().replace(/[\\'%_]/g, '\\$&')}%'`;
}

/** Users type amounts as they like: "$1,250" is 1250. */
function amount(comparison: string, typed: string | undefined): string | undefined {
  if (!typed?.trim()) return undefined;
  // Text that is no number, such as "ten", becomes NaN and matches no orders, whereas a blank
  // field has already returned undefined and sets no limit.
  const value = Number(typed.replace(/[$,\s]/g, ''));
  return Number.isFinite(value) ? `Order_Total__c ${comparison} ${value}` : NO_ORDERS;
}

export function seed(org: Org): void {
  // Both tables are defined first, so that they exist by the time seedOrders runs.
  for (const object of ['Proof_Of_Delivery__c', 'Web_Order_Item_Acknowledgement__c']) org.store.define(object);
  seedOrders(org);
}
