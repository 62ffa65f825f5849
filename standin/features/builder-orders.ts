/*
 * Takes orders and quote requests made up of built products and wire reels, without a cart. Both
 * submitting routes hand their JSON strings to linesOf, which checks them and returns partial cart
 * lines. One route then writes a web order with its items, the other a quote request that gets its
 * items and is submitted last. The lines are parsed before the first row is written, so a
 * malformed string leaves no half-made order behind.
 */
import type { FastifyInstance } from 'fastify';
import { shippingOptions } from '../carts';
import { filled, flag, list, optional, own, record, shape, text } from '../checks';
import type { Caller, Org } from '../org';
import type { CartLine } from '../records';
import { builtItem, builtLine } from './cart';
import { displayDate, shippingContacts, startOrder } from './checkout';
import { addItem, emptyRequest, submit } from '../quote-requests';
import { comingDay, delivery, deliveryOf } from './repair';

/**
 * Only the name is used here. The cart checks reels with fuller shapes that include their wires.
 */
const reel = shape({ id: filled, reelName: filled });
/**
 * Each field is JSON inside a string, so this check sees only text, and linesOf has to parse and
 * check what is in it.
 */
const contents = { lineString: text, parallelReels: optional(text), singleReels: optional(text) };

/** What the product builder sends of an order of its own: its products, and the wire reels by their names. */
function linesOf(
  { lineString, parallelReels = '[]', singleReels = '[]' }: Record<keyof typeof contents, string | undefined>,
  caller: Caller,
): Partial<CartLine>[] {
  const lines = list(builtItem)(JSON.parse(lineString!), 'lineString', caller).map(builtLine);
  // Parallel reels come before single ones, and a list that was not sent is read as an empty
  // array.
  const reels = [parallelReels, singleReels].flatMap((reels) => list(reel)(JSON.parse(reels), 'reels', caller));
  // Reels get no quantity, so the callers fall back to 1. A product with quantity 3 and two reels
  // become three lines with quantities 3, 1 and 1.
  return [...lines, ...reels.map(({ reelName }) => ({ Product_Name__c: reelName, Catalog_Number__c: 'wire reel' }))];
}

/** The builder's own orders and quote requests, apart from the cart. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;

  // There is no cart to take a subtotal from, so the options are worked out for a subtotal of 0
  // paid on account.
  apex.post('/Mobile/GetShippingMatrix', { websiteId: record('Website__c') }, ({ contact, origin }) => ({
    shippingMatrixEntryWrappers: shippingOptions(org.store, { Subtotal__c: 0, Payment_Method__c: 'On Account' }),
    shippingContacts: shippingContacts(org.store, contact),
    defaultAddress: org.store.get('PC_Customer_Account__c', contact.Active_Account__c),
    termsAndConditionsUrl: `${origin}/terms`,
  }));

  apex.post(
    '/Mobile/PbOrderSubmit',
    {
      request: shape({
        ...contents,
        ...delivery,
        accountId: own('PC_Customer_Account__c'),
        websiteId: record('Website__c'),
        additionalEmails: text,
        contactEmail: filled,
        allowSms: flag,
        requiredByDate: comingDay,
      }),
    },
    ({ user, body: { request } }) => {
      const { store } = org;
      // This must stay ahead of startOrder, because it throws on bad input.
      const lines = linesOf(request, { org, user });
      const webOrder = startOrder(store, user, {
        PC_Customer_Account__c: request.accountId.Id,
        Is_Submitted__c: true,
        Is_Product_Builder__c: true,
        Display_Status__c: 'Submitted',
        Order_Date__c: new Date().toISOString(),
        ...deliveryOf(request),
        Required_By_Date_Field__c: displayDate(request.requiredByDate),
        Guest_Email__c: request.contactEmail,
        Additional_Recipients__c: request.additionalEmails || null,
      });
      // Built products have no catalog product and no price here, so the product id is null and
      // the prices are 0. The fallback to 1 applies to a missing quantity only, and a 0 that was
      // sent stays 0.
      for (const line of lines)
        store.insert('Web_Order_Item__c', {
          Web_Order__c: webOrder.Id,
          Product_ID__c: null,
          Manufacturer_Code__c: null,
          Catalog_Number__c: line.Catalog_Number__c ?? null,
          Description__c: line.Product_Name__c ?? null,
          Customer_Part_Number__c: null,
          Customer_Part_Description__c: null,
          Quantity_Ordered__c: line.Quantity_Ordered__c ?? 1,
          Price__c: 0,
          Price_UOM__c: 'each',
          Ext_Price__c: 0,
          Is_Custom__c: true,
          Is_Cancelled__c: false,
          Notes__c: line.Notes__c ?? null,
          Sales_Quote_Line__c: null,
        });
      return { success: true, webOrder };
    },
  );

  apex.post(
    '/ProductBuilderSubmit',
    {
      ...contents,
      accountId: own('PC_Customer_Account__c'),
      cartId: own('Cart__c'),
      additionalEmails: text,
      additionalNotes: text,
      contactEmail: filled,
      contactFax: text,
      contactName: filled,
      contactPhone: filled,
      poNumber: filled,
      quoteExpectedDate: filled,
      requiredByDate: filled,
      jobName: optional(text),
    },
    ({ user, body }) => {
      const { store } = org;
      const lines = linesOf(body, { org, user });
      // The request is inserted before its items because they need its Id.
      const { Id } = store.insert('Quote_Request__c', {
        ...emptyRequest,
        CreatedById: user.Id,
        PC_Customer_Account__c: body.accountId.Id,
      });
      // PB_Item_Data__c is passed on here, so the attributes chosen in the builder stay with the
      // quote item.
      for (const line of lines)
        addItem(store, Id, {
          Catalog_Number__c: line.Catalog_Number__c ?? null,
          Description__c: line.Product_Name__c ?? null,
          Quantity_Ordered__c: line.Quantity_Ordered__c ?? 1,
          Is_Custom__c: true,
          Notes__c: line.Notes__c ?? null,
          PB_Item_Data__c: line.PB_Item_Data__c ?? null,
        });
      // The count is of lines, not pieces, so one line with quantity 5 counts as 1. Blank fax,
      // email and note fields are stored as null.
      const request = submit(store, Id, {
        Items_Count__c: lines.length,
        Order_Required_By_Date__c: body.requiredByDate,
        Quote_Expected_Date__c: body.quoteExpectedDate,
        Request_For_Quote_Contact_Name__c: body.contactName,
        Customer_Email_Address__c: body.contactEmail,
        Customer_Phone_Number__c: body.contactPhone,
        Customer_Fax_Number__c: body.contactFax || null,
        Additional_Emails__c: body.additionalEmails || null,
        Job_Name__c: body.jobName ?? null,
        Notes__c: body.additionalNotes || null,
      });
      return { quoteRequestId: Id, quoteRequestNumber: request.Generated_Reference_ID__c };
    },
  );
}
