/*
 * Takes a cart through checkout to a placed order, over endpoints that share one Web_Order__c row
 * per cart. The first call that needs the row creates it. Later steps fill in the addresses, copy
 * the amounts from the cart, and finally mark the order as submitted while the cart's lines become
 * order items. Payment details sit in a row of their own that points at the order. An order is
 * placed only while the cart is active and unchanged since the client read it, so the client has
 * to send back the cart's latest modification date.
 */
import type { FastifyInstance } from 'fastify';
import { cartContents, cents, linesOf, openNextCart, recount, shippingOptions } from '../carts';
import { filled, flag, oneOf, optional, own, record, shape, text } from '../checks';
import { Refusal, TextRefusal } from '../errors';
import type { Org } from '../org';
import type { Records } from '../records';
import type { Row, Store } from '../store';
import { roleOf } from '../users';
import { remember, state } from './addresses';
import { cartContext } from './cart';
import { redeemToken } from './payment-gateway';

type Text = string | null;

/**
 * Merges these objects into the shared Records interface, which is what lets store calls and Row
 * types name them with their fields checked.
 */
declare module '../records' {
  interface Records {
    Shipping_Contact__c: { Customer__c: string; Full_Name__c: string; Phone: Text };
    Web_Order__c: WebOrder;
    Web_Order_Item__c: WebOrderItem;
    Web_Order_Payment__c: {
      Web_Order__c: string;
      Payment_Type__c: string;
      Expiration_Date__c: string;
      Name__c: string;
    };
  }
}

/** Begun with the checkout of a cart; `Is_Submitted__c` tells a placed order from one under way. */
export interface WebOrder {
  /** None for the order of a repair. */
  Cart__c: Text;
  Web_Order_Number__c: string;
  /**
   * Given the same value as the order number by startOrder, unless the caller's details say
   * otherwise.
   */
  Generated_Reference_ID__c: string;
  CreatedById: string;
  PC_Customer_Account__c: Text;
  Is_Submitted__c: boolean;
  /**
   * Starts as 'In Checkout', and placeOrder turns it into 'Submitted' or PENDING_APPROVAL.
   */
  Display_Status__c: string;
  Order_Date__c: Text;
  Ship_Address_Line_1__c: Text;
  Ship_To_Address_Line_2__c: Text;
  Ship_Address_City__c: Text;
  Ship_Address_State__c: Text;
  Ship_Address_Zip__c: Text;
  Ship_Address_Country__c: Text;
  Bill_To_Address_Line_1__c: Text;
  Bill_To_Address_Line_2__c: Text;
  Bill_To_Address_City__c: Text;
  Bill_To_Address_State__c: Text;
  Bill_To_Address_Zip__c: Text;
  /**
   * Saved from the shipping form as month/day/year text, not in the form that the client sends.
   */
  Required_By_Date_Field__c: Text;
  Customer_PO_Number__c: Text;
  Job_Name__c: Text;
  Guest_Email__c: Text;
  Ship_Instructions__c: Text;
  Ship_To_Contact_Name__c: Text;
  Ship_To_Contact_Phone__c: Text;
  Ship_Method_Code__c: Text;
  Ship_Service_Level_Code__c: Text;
  Carrier__c: Text;
  Carrier_Account_Number__c: Text;
  /**
   * The totals start at 0 and are snapshots: price overwrites them from the cart when the order is
   * reviewed and again when it is placed, so in between they can lag behind the cart. Service
   * charges are not among the amounts that price sets.
   */
  Merchandise_Total__c: number;
  Merchandise_Delivery_Fee_Total__c: number;
  Discount_Amount__c: number;
  Ship_Charges__c: number;
  Service_Charges__c: number;
  Tax_Amount__c: number;
  Order_Total__c: number;
  Is_Product_Builder__c: boolean;
  Additional_Recipients__c: Text;
  Discount_Code__c: Text;
  Is_Repair_Warranty__c: boolean;
  /** What the approver wrote with the decision. */
  Approved_Rejected_Notes__c: Text;
}

/**
 * A copy of a cart line as it stood when the order was placed.
 */
interface WebOrderItem {
  Web_Order__c: string;
  Product_ID__c: Text;
  Manufacturer_Code__c: Text;
  Catalog_Number__c: Text;
  Description__c: Text;
  Customer_Part_Number__c: Text;
  Customer_Part_Description__c: Text;
  Quantity_Ordered__c: number;
  Price__c: number;
  Price_UOM__c: string;
  Ext_Price__c: number;
  Is_Custom__c: boolean;
  Is_Cancelled__c: boolean;
  Notes__c: Text;
  /** The line of a quote that it was ordered from. */
  Sales_Quote_Line__c: Text;
}

/**
 * An order with this status has been placed and counts as submitted, but still waits for a
 * decision.
 */
export const PENDING_APPROVAL = 'Pending Approval';
/**
 * A fraction, not a percentage: 100.00 of taxable goods gives 7.25 of tax.
 */
export const TAX_RATE = 0.0725;
/** Colorado's fee on deliveries. */
const DELIVERY_FEE = 0.29;

/**
 * Serves twice: as the checks on the submitted form and, through its keys, as the list of fields
 * that startOrder sets to null. A field added here is accepted from the client and present on new
 * orders at once, though WebOrder has to declare it as well.
 */
const orderFields = {
  Ship_Address_Line_1__c: filled,
  Ship_To_Address_Line_2__c: optional(text),
  Ship_Address_City__c: filled,
  Ship_Address_State__c: state,
  Ship_Address_Zip__c: filled,
  Bill_To_Address_Line_1__c: optional(text),
  Bill_To_Address_Line_2__c: optional(text),
  Bill_To_Address_City__c: optional(text),
  Bill_To_Address_State__c: optional(text),
  Bill_To_Address_Zip__c: optional(text),
  Required_By_Date_Field__c: optional(text),
  Customer_PO_Number__c: optional(text),
  Job_Name__c: optional(text),
  Guest_Email__c: optional(text),
  Ship_Instructions__c: optional(text),
  Ship_To_Contact_Name__c: filled,
  Ship_To_Contact_Phone__c: optional(text),
};

/** From the cart to the placed order. */
export default function (app: FastifyInstance, org: Org): void {
  const { apex } = org;

  // Can write although it looks like a read, because orderOf starts an order if the cart has none
  // yet.
  apex.post('/Mobile/ShippingInfo', cartContext, ({ user, body, origin, contact }) => {
    const { store } = org;
    const { currentCart, anyItemsHidePrice } = cartContents(org, user, body.cartId, origin);
    return {
      currentCart,
      currentWebOrder: orderOf(org, currentCart, user),
      shippingMatrixEntryWrappers: shippingOptions(store, currentCart),
      shippingContacts: shippingContacts(store, contact),
      anyItemsHidePrice,
      termsAndConditionsUrl: `${origin}/terms`,
    };
  });

  app.get('/terms', async (_request, reply) =>
    reply
      .type('text/html; charset=utf-8')
      .send('<title>Terms</title><h1>Standard Terms and Conditions</h1><p>Net 30 days. Returns within 60 days.</p>'),
  );

  apex.post(
    '/Mobile/SaveShippingInfo',
    {
      cartId: own('Cart__c'),
      websiteId: record('Website__c'),
      accountId: own('PC_Customer_Account__c'),
      webOrderJson: filled,
      locationId: text,
      carrierName: optional(text),
      carrierAccountNumber: optional(text),
    },
    ({ user, body }) => {
      const { store } = org;
      const sent = JSON.parse(body.webOrderJson);
      // The order travels as JSON text inside the body, so the endpoint's own checks see only a
      // filled string. The fields are checked here, before anything is stored.
      const fields = shape(orderFields)(sent, 'webOrderJson', { org, user });
      // Sixty characters pass and 61 are refused. A name that was not sent counts as empty.
      if ((fields.Job_Name__c ?? '').length > 60) throw new Refusal(400, 'STRING_TOO_LONG', 'Job_Name__c');
      const order = orderOf(org, body.cartId, user);
      // The order of the spreads matters: sentOnly supplies the date as it was sent, and the later
      // key replaces it with the display form. Without a date in the request the last spread adds
      // nothing, so the stored date stays.
      store.update('Web_Order__c', order.Id, {
        ...sentOnly(fields, sent),
        PC_Customer_Account__c: body.accountId.Id,
        ...('Required_By_Date_Field__c' in sent && {
          Required_By_Date_Field__c: displayDate(fields.Required_By_Date_Field__c),
        }),
      });
      remember(org, user, 'Shipping', {
        Address_Line_1__c: fields.Ship_Address_Line_1__c,
        Address_Line_2__c: fields.Ship_To_Address_Line_2__c ?? null,
        City__c: fields.Ship_Address_City__c,
        State__c: fields.Ship_Address_State__c,
        Zip__c: fields.Ship_Address_Zip__c,
      });
      // The first line decides whether there is a billing address at all. With one, a missing
      // city, state or zip is remembered as an empty string, but a missing second line as null.
      if (fields.Bill_To_Address_Line_1__c)
        remember(org, user, 'Billing', {
          Address_Line_1__c: fields.Bill_To_Address_Line_1__c,
          Address_Line_2__c: fields.Bill_To_Address_Line_2__c ?? null,
          City__c: fields.Bill_To_Address_City__c ?? '',
          State__c: fields.Bill_To_Address_State__c ?? '',
          Zip__c: fields.Bill_To_Address_Zip__c ?? '',
        });
      // The carrier waits on the cart until placeOrder copies it to the order. Unlike an order
      // field, a carrier that is left out of the request is cleared.
      store.update('Cart__c', body.cartId.Id, {
        Carrier__c: body.carrierName ?? null,
        Carrier_Account_Number__c: body.carrierAccountNumber ?? null,
      });
      const cart = recount(store, body.cartId.Id);
      // The order is looked up again instead of reusing the row from above, so that the delivery
      // fee follows the state that was just saved.
      return { ...cart, ...taxed(cart, orderOf(org, cart, user)) };
    },
  );

  apex.post(
    '/Mobile/Payment',
    {
      cartId: own('Cart__c'),
      cardType: oneOf('Amex', 'Disc', 'MC', 'Visa'),
      expirationDate: filled,
      creditCardHolderName: filled,
    },
    ({ user, body }) => {
      const { store } = org;
      const order = orderOf(org, body.cartId, user);
      const payment = {
        Web_Order__c: order.Id,
        Payment_Type__c: body.cardType,
        Expiration_Date__c: body.expirationDate,
        Name__c: body.creditCardHolderName,
      };
      // Keeps one payment row per order: paying again with other details overwrites the first row
      // instead of adding a second.
      const known = paymentOf(org, order);
      if (known) store.update('Web_Order_Payment__c', known.Id, payment);
      else store.insert('Web_Order_Payment__c', payment);
      return 'success';
    },
  );

  apex.post('/Mobile/RetrieveOrderVerification', cartContext, ({ user, body, origin }) => {
    const { store } = org;
    const { currentCart, lsiCartLines, quoteItemsMap } = cartContents(org, user, body.cartId, origin);
    // Stores the current amounts on the order before answering, so that the order and the cart
    // show the client the same total.
    const order = price(store, orderOf(org, currentCart, user), currentCart);
    // Absent values take different forms here: an empty map becomes null, a missing label an empty
    // string, and a missing payment an empty object.
    return {
      lsiCartLines,
      currentCart: { ...currentCart, ...taxed(currentCart, order) },
      currentWebOrder: order,
      quoteItemsMap: Object.keys(quoteItemsMap).length ? quoteItemsMap : null,
      selectedShippingLabel:
        store.get('Shipping_Matrix_Entry__c', currentCart.Shipping_Matrix_Entry__c)?.Label__c ?? '',
      webOrderPayment: paymentOf(org, order) ?? {},
    };
  });

  // The checks run in a fixed order: the cart's state, then whether it has lines to order, then
  // the card, so a cart that cannot be ordered never gets as far as its token. A stale cart is
  // thrown as a refusal, while the other two cases are ordinary answers with success set to false.
  apex.post(
    '/Mobile/OrderVerification',
    {
      cartId: own('Cart__c'),
      websiteId: record('Website__c'),
      tokenId: optional(filled),
      additionalOrderConfirmationRecipients: text,
      allowSms: flag,
      profitCenterId: record('Profit_Center__c'),
      locationId: text,
      accountId: text,
      isCpnEnabled: flag,
      showPrices: flag,
      showColumn3Prices: flag,
      cartLastModifiedDate: filled,
      version: oneOf('2'),
    },
    ({ user, body }) => {
      const { store } = org;
      const cart = body.cartId;
      // An ordered cart is no longer 'Active', so sending the same order twice ends here. The
      // dates are compared as exact text, so the client must return the value just as it received
      // it.
      if (cart.Status__c !== 'Active' || cart.LastModifiedDate !== body.cartLastModifiedDate)
        throw new TextRefusal('Cart LastModifiedDate mismatch');
      const lines = linesOf(store, cart.Id);
      const refuse = (errorMessage: string) => ({ success: false, errorMessage });
      // This also covers a cart without lines, since every is true for an empty list.
      if (lines.every((line) => line.Is_Saved_For_Later__c)) return refuse('There is nothing in your cart to order.');
      if (cart.Payment_Method__c === 'Credit Card') {
        // A missing token and a declined one get the same answer. For other payment methods
        // tokenId is not looked at.
        const token = redeemToken(org, cart, body.tokenId);
        if (!token || token.Declined__c) return refuse('Your card was declined. Please use another card.');
      }

      placeOrder(org, user, cart, body.additionalOrderConfirmationRecipients);
      // Has to follow placeOrder, which has by now marked the old cart as ordered. The client goes
      // on with the cart returned here.
      return { success: true, currentCart: openNextCart(store, user, cart, () => true) };
    },
  );
}

/** The user first, then the others of the customer who take deliveries. */
export function shippingContacts(store: Store, user: Row<'Contact'>) {
  const others = store.find('Shipping_Contact__c', (each) => each.Customer__c === user.AccountId);
  // Puts the user's own contact into the shape of the stored rows, so that one pass can add Name
  // to them all.
  return [{ Id: user.Id, Full_Name__c: `${user.FirstName} ${user.LastName}`, Phone: user.Phone }, ...others].map(
    (contact) => ({ ...contact, Name: contact.Full_Name__c }),
  );
}

/** Makes the cart an order, which waits if it needs someone's approval. */
export function placeOrder(org: Org, user: Row<'User'>, cart: Row<'Cart__c'>, recipients = ''): Row<'Web_Order__c'> {
  const { store } = org;
  // Lines saved for later do not become order items.
  const ordered = linesOf(store, cart.Id).filter((line) => !line.Is_Saved_For_Later__c);
  // Prices the order one last time, and starts it if no earlier step did. The amounts come from
  // the cart's own totals and not from the lines, so a caller that has changed lines must recount
  // the cart and pass the fresh row.
  const order = price(store, orderOf(org, cart, user), cart);
  const entry = store.get('Shipping_Matrix_Entry__c', cart.Shipping_Matrix_Entry__c);
  for (const line of ordered) store.insert('Web_Order_Item__c', itemOf(order, line));
  store.update('Cart__c', cart.Id, { Status__c: 'Ordered' });
  // Empty recipients are stored as null, and so are the shipping and discount fields of a cart
  // that has no such entry.
  return store.update('Web_Order__c', order.Id, {
    Is_Submitted__c: true,
    Display_Status__c: needsApproval(store, user, cart) ? PENDING_APPROVAL : 'Submitted',
    Order_Date__c: new Date().toISOString(),
    Ship_Method_Code__c: entry?.Label__c ?? null,
    Ship_Service_Level_Code__c: entry?.Service_Level__c ?? null,
    Carrier__c: cart.Carrier__c,
    Carrier_Account_Number__c: cart.Carrier_Account_Number__c,
    Is_Product_Builder__c: ordered.some((line) => !!line.PB_Item_Data__c),
    Additional_Recipients__c: recipients || null,
    Discount_Code__c: store.get('Discount__c', cart.Discount__c)?.Discount_Code__c ?? null,
  });
}

/** The order that a cart is on its way to become. */
export function orderOf({ store }: Org, cart: Row<'Cart__c'>, user: Row<'User'>): Row<'Web_Order__c'> {
  // The lookup ignores the order's status, so it also finds one that has been placed. Repeated
  // calls for a cart give the same order and do not start another.
  const [known] = store.find('Web_Order__c', (each) => each.Cart__c === cart.Id);
  return known ?? startOrder(store, user, { Cart__c: cart.Id, PC_Customer_Account__c: cart.Account__c });
}

/**
 * Fills in a default for each field and spreads details last, so a caller can override any of
 * them. That is how an order can be started without a cart.
 */
export function startOrder(store: Store, user: Row<'User'>, details: Partial<WebOrder>): Row<'Web_Order__c'> {
  // The count includes orders still in checkout: with 8 orders stored, the next number is 3104520.
  const number = String(3_104_512 + store.find('Web_Order__c').length);
  // Object.fromEntries loses the names of the keys, and the cast restores them so that the
  // compiler can see these fields are supplied.
  const empty = Object.fromEntries(Object.keys(orderFields).map((name) => [name, null])) as Record<
    keyof typeof orderFields,
    null
  >;
  return store.insert('Web_Order__c', {
    ...empty,
    Cart__c: null,
    Web_Order_Number__c: number,
    Generated_Reference_ID__c: number,
    CreatedById: user.Id,
    PC_Customer_Account__c: null,
    Is_Submitted__c: false,
    Display_Status__c: 'In Checkout',
    Order_Date__c: null,
    Ship_Address_Country__c: null,
    Ship_Method_Code__c: null,
    Ship_Service_Level_Code__c: null,
    Carrier__c: null,
    Carrier_Account_Number__c: null,
    Merchandise_Total__c: 0,
    Merchandise_Delivery_Fee_Total__c: 0,
    Discount_Amount__c: 0,
    Ship_Charges__c: 0,
    Service_Charges__c: 0,
    Tax_Amount__c: 0,
    Order_Total__c: 0,
    Is_Product_Builder__c: false,
    Additional_Recipients__c: null,
    Discount_Code__c: null,
    Is_Repair_Warranty__c: false,
    Approved_Rejected_Notes__c: null,
    ...details,
  });
}

/**
 * Undefined until a payment has been saved, so callers have to handle an order without one.
 */
function paymentOf({ store }: Org, order: Row<'Web_Order__c'>): Row<'Web_Order_Payment__c'> | undefined {
  return store.find('Web_Order_Payment__c', (each) => each.Web_Order__c === order.Id)[0];
}

/** Tax is known once the place of delivery is. */
function taxed(cart: Row<'Cart__c'>, order: Row<'Web_Order__c'>) {
  // The discount comes off before tax, and shipping is not taxed: a subtotal of 200.00 with a
  // discount of 20.00 gives 180.00 * 0.0725 = 13.05.
  const Tax__c = cents((cart.Subtotal__c - cart.Discount_Amount__c) * TAX_RATE);
  // An order that has no state yet gets no fee.
  const Delivery_Fee__c = order.Ship_Address_State__c === 'CO' ? DELIVERY_FEE : 0;
  // Adds to the cart's own total, so a cart that already carries this result must not be passed in
  // again. A total of 195.00 with 13.05 of tax and the fee of 0.29 comes to 208.34.
  return { Tax__c, Delivery_Fee__c, Total__c: cents(cart.Total__c + Tax__c + Delivery_Fee__c) };
}

function price(store: Store, order: Row<'Web_Order__c'>, cart: Row<'Cart__c'>): Row<'Web_Order__c'> {
  const { Tax__c, Delivery_Fee__c, Total__c } = taxed(cart, order);
  // The delivery fee total is the subtotal before discount plus the fee: 200.00 becomes 200.29 in
  // Colorado.
  return store.update('Web_Order__c', order.Id, {
    Merchandise_Total__c: cart.Subtotal__c,
    Merchandise_Delivery_Fee_Total__c: cart.Subtotal__c + Delivery_Fee__c,
    Discount_Amount__c: cart.Discount_Amount__c,
    Ship_Charges__c: cart.Shipping__c,
    Tax_Amount__c: Tax__c,
    Order_Total__c: Total__c,
  });
}

/** What an administrator has set about it holds while the user is a limited one. */
function needsApproval(store: Store, user: Row<'User'>, cart: Row<'Cart__c'>): boolean {
  // Relies on the user having a contact; the assertion only quiets the compiler.
  const contact = store.get('Contact', user.ContactId)!;
  // The limit itself still passes: with an approval amount of 500, a subtotal of 500.00 goes
  // through and 500.01 waits. A limit that is not set counts as 0. The subtotal is compared before
  // discount, tax and shipping.
  return (
    roleOf(store, user) === 'Limited' &&
    contact.Require_Approval_For_Web_Orders__c &&
    (contact.Approval_Required_All__c || cart.Subtotal__c > (contact.Approval_Amount__c ?? 0))
  );
}

/**
 * Several names change on the way: the product name becomes the description, the unit cost the
 * price, and the total cost the extended price. Amounts are taken as the line holds them and not
 * multiplied out again.
 */
function itemOf(order: Row<'Web_Order__c'>, line: Row<'Cart_Line__c'>): Records['Web_Order_Item__c'] {
  return {
    Web_Order__c: order.Id,
    Product_ID__c: line.Product_ID__c,
    Manufacturer_Code__c: line.Manufacturer_Code__c,
    Catalog_Number__c: line.Catalog_Number__c,
    Description__c: line.Product_Name__c,
    Customer_Part_Number__c: line.Customer_Part_Number__c,
    Customer_Part_Description__c: line.Customer_Part_Description__c,
    Quantity_Ordered__c: line.Quantity_Ordered__c,
    Price__c: line.Cost_Per_Unit__c,
    Price_UOM__c: line.Cost_Unit_of_Measure__c,
    Ext_Price__c: line.Total_Cost__c,
    Is_Custom__c: line.Is_Custom__c,
    Is_Cancelled__c: false,
    Notes__c: line.Notes__c,
    Sales_Quote_Line__c: line.Sales_Quote_Line__c,
  };
}

/**
 * Matches just the start of the text, so a time after the date is dropped: '2024-03-09T10:00'
 * becomes '03/09/2024'. An empty, missing or differently written date gives null.
 */
export function displayDate(date: string | undefined): Text {
  const [, year, month, day] = /^(\d{4})-(\d\d)-(\d\d)/.exec(date ?? '') ?? [];
  return year ? `${month}/${day}/${year}` : null;
}

/** A field that was not sent keeps its value; only null clears it. */
function sentOnly(fields: Record<string, unknown>, sent: object): Partial<WebOrder> {
  // Looks for the name in what was sent and not at the checked value, because a field sent as null
  // and one left out could otherwise look alike.
  const entries = Object.entries(fields).filter(([name]) => name in sent);
  return Object.fromEntries(entries.map(([name, value]) => [name, value ?? null]));
}

export function seed({ store }: Org): void {
  for (const object of ['Web_Order__c', 'Web_Order_Item__c', 'Web_Order_Payment__c']) store.define(object);

  const people = {
    'Fenwright Electrical Contractors': [
      ['Gus Palmgren', '(614) 555-0161'],
      ['Ines Marchetti', '(614) 555-0162'],
      ['Warehouse Receiving', null],
      ['Tobias Wren', '(614) 555-0164'],
    ],
    'Tillman & Rourke Electric': [['Rosalind Achebe', '(614) 555-0171']],
    'Osterby Power & Light Services': [['Night Dispatch', '(614) 555-0181']],
  } as const;
  for (const [customer, contacts] of Object.entries(people)) {
    // The accounts have to be in the store before this runs, since taking the Id of a customer
    // that is not found throws.
    const [{ Id }] = store.find('Account', (each) => each.Name === customer);
    for (const [Full_Name__c, Phone] of contacts)
      store.insert('Shipping_Contact__c', { Customer__c: Id, Full_Name__c, Phone });
  }
}
