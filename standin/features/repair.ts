/*
 * Takes a repair from the customer's request through its quote to an order for one line of that
 * quote. Lists and details come from the code for ordinary requests and quotes, with a flag that
 * switches the lists to repairs. Before an order is made, its route checks the quote, the account,
 * the tax and the email addresses against stored data and its own rules, so a refusal leaves no
 * order behind. The delivery fields and their conversion are exported as a pair, for orders that
 * don't come from a cart.
 */
import type { FastifyInstance } from 'fastify';
import { format } from 'date-fns';
import { shippingOptions } from '../carts';
import {
  day,
  demand,
  filled,
  flag,
  isEmail,
  number,
  oneOf,
  optional,
  own,
  permissibleAccounts,
  record,
  text,
} from '../checks';
import { refuse, Refusal } from '../errors';
import type { Check, Checked, Org } from '../org';
import { orderRepair, requestRepair, taxOn } from '../repairs';
import { seedRepairs } from '../seed/repair';
import type { Row, Store } from '../store';
import { state } from './addresses';
import { displayDate, shippingContacts } from './checkout';
import type { WebOrder } from './checkout';
import { partSizes } from './data-api';
import { orderFilter, orderQueries } from './orders';
import { listRequests, requestDetail, requestFilter } from './quote-requests';
import { listQuotes, quoteDetail, quoteFilter } from './quotes';

/**
 * Used twice, as the key for the part size and as the condition put into the order query, so both
 * places keep the same text.
 */
const REPAIR_ORDERS = 'Is_Repair_Warranty__c = true';
/** So few that a list comes in several parts. */
const ORDERS_A_PART = 5;

export const comingDay: Check<string> = (value, name, caller) => {
  // Dates written as yyyy-MM-dd compare correctly as text. Today itself passes: on 2025-03-10,
  // 2025-03-09 is refused and 2025-03-10 is not. Today is taken in the server's time zone.
  const date = day(value, name, caller);
  return date < format(new Date(), 'yyyy-MM-dd') ? refuse(`${name} is in the past`) : date;
};

const repairQuote: Check<Row<'Sales_Quote__c'>> = (value, name, caller) => {
  // The check by own comes first, so the kind of quote is looked at only once the id has passed
  // it.
  const quote = own('Sales_Quote__c')(value, name, caller);
  return quote.Is_Repair_Warranty__c ? quote : refuse(`${name} is not the id of a quote for a repair`);
};

/**
 * Shared by the tax route and the delivery fields, so both accept the same addresses.
 */
const address = {
  shipAddressLine1: filled,
  shipAddressLine2: optional(text),
  shipAddressCity: filled,
  shipAddressState: state,
  shipAddressZip: filled,
};

/** What an order that doesn't come from a cart says about its delivery. */
export const delivery = {
  ...address,
  shippingMatrixEntryId: record('Shipping_Matrix_Entry__c'),
  carrier: optional(text),
  carrierAccountNumber: optional(text),
  poNumber: text,
  jobName: text,
  shippingInstructions: text,
  contactName: filled,
  contactPhone: optional(text),
};

export function deliveryOf(body: Checked<typeof delivery>): Partial<WebOrder> {
  // The required texts poNumber, jobName and shippingInstructions may be empty, and || turns that
  // into null. The optional fields use ??, which replaces only a missing value. Method and service
  // level are read from the chosen shipping entry, not from the request.
  return {
    Ship_Address_Line_1__c: body.shipAddressLine1,
    Ship_To_Address_Line_2__c: body.shipAddressLine2 ?? null,
    Ship_Address_City__c: body.shipAddressCity,
    Ship_Address_State__c: body.shipAddressState,
    Ship_Address_Zip__c: body.shipAddressZip,
    Customer_PO_Number__c: body.poNumber || null,
    Job_Name__c: body.jobName || null,
    Ship_Instructions__c: body.shippingInstructions || null,
    Ship_To_Contact_Name__c: body.contactName,
    Ship_To_Contact_Phone__c: body.contactPhone ?? null,
    Ship_Method_Code__c: body.shippingMatrixEntryId.Label__c,
    Ship_Service_Level_Code__c: body.shippingMatrixEntryId.Service_Level__c,
    Carrier__c: body.carrier ?? null,
    Carrier_Account_Number__c: body.carrierAccountNumber ?? null,
  };
}

/** From the request for the quote of a repair to its order. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;
  partSizes.set(REPAIR_ORDERS, ORDERS_A_PART);

  apex.post(
    '/Mobile/RepairWarrantySubmit',
    {
      websiteId: record('Website__c'),
      locationId: text,
      name: filled,
      phone: filled,
      email: filled,
      fax: optional(text),
      additionalEmails: optional(text),
      accountId: own('PC_Customer_Account__c'),
      relatedToExistingJob: flag,
      jobName: optional(text),
      requiredByDate: comingDay,
      quoteExpectedDate: comingDay,
      productId: optional(text),
      catalogNumber: filled,
      manufacturerCode: optional(text),
      serialNumber: optional(text),
      notes: optional(text),
      filename: optional(filled),
      fileBody: optional(filled),
    },
    ({ user, body }) => {
      // Comes before requestRepair, so a wrong address is refused before a request is made.
      const emails = addresses(body.email, body.additionalEmails);
      // The job name is kept only if relatedToExistingJob is set. A photo needs both filename and
      // fileBody; one without the other is dropped without an error.
      const request = requestRepair(
        org.store,
        {
          CreatedById: user.Id,
          PC_Customer_Account__c: body.accountId.Id,
          Order_Required_By_Date__c: body.requiredByDate,
          Quote_Expected_Date__c: body.quoteExpectedDate,
          Request_For_Quote_Contact_Name__c: body.name,
          Customer_Email_Address__c: body.email,
          Customer_Phone_Number__c: body.phone,
          Customer_Fax_Number__c: body.fax || null,
          Additional_Emails__c: body.additionalEmails || null,
          Job_Name__c: (body.relatedToExistingJob && body.jobName) || null,
        },
        { ...body, photo: body.filename && body.fileBody ? { Name: body.filename, Body: body.fileBody } : undefined },
      );
      return { requestId: request.Id, requestNumber: request.Generated_Reference_ID__c, emails };
    },
  );

  apex.post('/Mobile/RepairPendingList', requestFilter, ({ user, body }) => listRequests(org, user, body, true));

  apex.post('/Mobile/RepairPendingDetail', { quoteRequestId: own('Quote_Request__c') }, ({ body }) =>
    repairRequest(org.store, body.quoteRequestId),
  );

  apex.post('/Mobile/RepairProcessedList', quoteFilter, ({ user, body }) => listQuotes(org, user, body, true));

  apex.post('/Mobile/ProcessedRepairDetail', { salesQuoteId: repairQuote }, ({ body: { salesQuoteId: quote } }) => {
    const { store } = org;
    // The link is stored on the request, so it is searched for by the quote's id. If none points
    // to this quote, quoteRequest is undefined in the answer.
    const [request] = store.find('Quote_Request__c', (each) => each.Sales_Quote__c === quote.Id);
    return {
      salesQuoteData: quoteDetail(store, quote),
      quoteRequest: request && repairRequest(store, request),
      webOrderItem: orderedItem(store, quote),
    };
  });

  // There is no cart to take a subtotal from, so the shipping options are worked out for 0, paid
  // on account.
  apex.post('/Mobile/RepairAddress', { websiteId: record('Website__c'), version: oneOf(2) }, ({ contact, origin }) => ({
    shippingMatrixEntryWrappers: shippingOptions(org.store, { Subtotal__c: 0, Payment_Method__c: 'On Account' }),
    shippingContacts: shippingContacts(org.store, contact),
    termsAndConditionsUrl: `${origin}/terms`,
  }));

  // The address goes only into taxCode: state NY and zip 12345-6789 give NY-12345. The amount
  // depends on the subtotal alone.
  apex.post(
    '/Mobile/RepairWarrantyTax',
    {
      websiteId: record('Website__c'),
      locationId: text,
      accountId: own('PC_Customer_Account__c'),
      shipServiceLevelCode: text,
      shipMethodCode: record('Shipping_Matrix_Entry__c'),
      ...address,
      subtotal: number,
      paymentMethod: oneOf('On Account'),
      mfrCode: optional(text),
    },
    ({ body }) => ({
      isDefaultTaxRate: false,
      taxCode: `${body.shipAddressState}-${body.shipAddressZip.slice(0, 5)}`,
      taxAmount: taxOn(body.subtotal),
    }),
  );

  apex.post(
    '/Mobile/RepairSubmitOrder',
    {
      websiteId: record('Website__c'),
      accountId: own('PC_Customer_Account__c'),
      ...delivery,
      isDefaultTaxRate: optional(flag),
      taxCode: optional(text),
      taxAmount: optional(number),
      orderRequiredByDate: comingDay,
      emailAddress: filled,
      selectedSalesQuoteLineId: record('Sales_Quote_Line__c'),
      additionalEmails: optional(text),
      allowSms: flag,
      showPrices: flag,
      version: oneOf(2),
    },
    ({ user, body }) => {
      const { store } = org;
      const line = body.selectedSalesQuoteLineId;
      // The quote is reached through the chosen line and must pass the same check as in
      // ProcessedRepairDetail. An error names selectedSalesQuoteLineId, the field the caller
      // really sent.
      const quote = repairQuote(line.Sales_Quote__c, 'selectedSalesQuoteLineId', { org, user });
      // The quote must belong to the very account in the request, as a user may have several. A
      // note is a line too, but can't be ordered.
      if (quote.PC_Customer_Account__c !== body.accountId.Id || line.Is_Note__c)
        refuse('selectedSalesQuoteLineId is not an option of a quote for this account');
      // Has a code of its own, so a caller can tell a repeated order from bad input.
      if (quote.Is_Repair_Warranty_Ordered__c)
        throw new Refusal(400, 'ALREADY_ORDERED', 'This quote has already been ordered');
      // Spaces alone don't count as a PO number. Other accounts may leave it empty, and deliveryOf
      // then stores null.
      if (body.accountId.Is_Customer_PO_Required__c && !body.poNumber.trim()) refuse('poNumber must not be empty');
      if (body.jobName.length > 60) refuse('jobName is too long');
      // RepairWarrantyTax answers with the same taxOn, so its amount passes here if it was asked
      // with this line's Ext_Price__c as the subtotal. The match is exact, and a request without
      // taxAmount skips the test.
      if (body.taxAmount !== undefined && body.taxAmount !== taxOn(line.Ext_Price__c))
        refuse('taxAmount is not the tax on this option');

      // The last check: a wrong address stops here, before orderRepair makes the order.
      const emailsToDisplay = addresses(body.emailAddress, body.additionalEmails);
      const order = orderRepair(store, user, line, {
        ...deliveryOf(body),
        Required_By_Date_Field__c: displayDate(body.orderRequiredByDate),
        Guest_Email__c: body.emailAddress,
        Additional_Recipients__c: body.additionalEmails ?? null,
      });
      return {
        orderRefId: order.Generated_Reference_ID__c,
        quoteNotes: quote.Notes__c ?? '',
        webOrderId: order.Id,
        emailsToDisplay,
      };
    },
  );

  apex.post('/Mobile/RepairOrderListQuery', orderFilter, ({ user, body }) => {
    demand({ org, user }, 'showOrdersAndInvoices');
    const { webOrderQuery } = orderQueries(permissibleAccounts(org, user), body);
    // Answers with the text of a query, not with orders. Given a string, replace changes just the
    // first ' WHERE ', so the repair condition goes ahead of the existing ones, joined by AND.
    return { webOrderQuery: webOrderQuery.replace(' WHERE ', ` WHERE ${REPAIR_ORDERS} AND `) };
  });
}

/** Everyone who gets a confirmation. */
function addresses(email: string, others = ''): string {
  // Commas and semicolons both separate addresses, and filter(Boolean) drops the empty pieces that
  // a trailing or doubled one leaves. A single wrong address refuses the whole list.
  const all = [email, ...others.split(/[,;]/)].filter(Boolean);
  const wrong = all.find((address) => !isEmail(address));
  return wrong ? refuse(`${wrong} is not an email address`) : all.join(',');
}

function repairRequest(store: Store, request: Row<'Quote_Request__c'>) {
  // Passes on three parts of the detail, with quoteRequestItems renamed to items.
  const { quoteRequest, quoteRequestItems: items, notes } = requestDetail(store, request);
  return { quoteRequest, items, notes };
}

function orderedItem(store: Store, quote: Row<'Sales_Quote__c'>) {
  const lines = new Map(
    store.find('Sales_Quote_Line__c', (line) => line.Sales_Quote__c === quote.Id).map((line) => [line.Id, line]),
  );
  // Works back from ordered items to the quote: the first item that points to one of its lines is
  // taken.
  const [item] = store.find('Web_Order_Item__c', (each) => lines.has(each.Sales_Quote_Line__c ?? ''));
  const order = store.get('Web_Order__c', item?.Web_Order__c);
  // Undefined as long as no order is found. Once there is one, the item exists too, and its line
  // is in the map because the item was found by that key.
  return (
    order && {
      ...item,
      SRP_Sales_Quote_Line_ID__c: lines.get(item.Sales_Quote_Line__c!)!.SRP_Sales_Quote_Line_ID__c,
      Web_Order__r: { Tax_Amount__c: order.Tax_Amount__c, Generated_Reference_ID__c: order.Generated_Reference_ID__c },
    }
  );
}

export const seedLast = seedRepairs;
