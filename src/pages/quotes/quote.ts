import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';

/** Asked before items quoted for another account go into the cart. */
export const ACCOUNT_QUESTION =
  'Proceeding with this quote will change your current account and remove items from other quotes. Is this OK?';

/** One entry of the list of quotes. */
export type QuoteListItem = ReturnType<typeof quoteListItem>;

export function quoteListItem(record: SObject) {
  const { text, number, date } = read(record);
  return {
    id: record['Id'] as string,
    srNumber: number('SR_Num__c'),
    custAcctNumForDisplay: read(record['PC_Customer_Account__r']).text('Account_Number_for_Display__c'),
    quoteDate: date('Quote_Date_Converted__c'),
    quoteTotal: number('Quote_Total__c'),
    status: text('Status__c'),
  };
}

/** What the organisation answers for one quote. */
export interface QuoteReply {
  quote: { quote: SObject };
  lines?: QuoteLineReply[];
}

interface QuoteLineReply {
  line: SObject;
  isNote?: boolean;
  isUnitHeader?: boolean;
}

export type QuoteDetail = ReturnType<typeof quoteDetail>;
export type QuoteLineItem = ReturnType<typeof quoteLineItem>;

export interface QuoteLotGroup {
  desc?: string;
  extPrice?: number;
  lineItems: QuoteLineItem[];
}

export function quoteDetail({ quote: { quote: record }, lines = [] }: QuoteReply) {
  const { text, number, flag, date } = read(record);
  const isMultiLot = flag('Is_Multi_Lot__c');
  return {
    isMultiLot,
    /** Sold only as a whole, like a quote of several lots. */
    isLotQuote: flag('Lot_Quote__c'),
    isRepairWarrantyOrdered: flag('Is_Repair_Warranty_Ordered__c'),
    /** Empty if the quote has several lots: then the lines are in `multiLots`. */
    lineItems: isMultiLot ? [] : lines.map(quoteLineItem),
    multiLots: isMultiLot ? lotsOf(lines) : [],
    /** Without the notes. */
    lineCount: number('Line_Count__c') ?? 0,
    srNumber: String(record['SR_Num__c'] ?? ''),
    notes: text('Notes__c'),
    total: number('Quote_Amount__c'),
    shippingHandling: number('Ship_Charges__c'),
    estimatedTax: number('Quote_Amount_Tax__c'),
    subTotal: number('Merchandise_Total__c'),
    accountNumber: text('Account_Number__c'),
    customerPO: text('Customer_PO__c'),
    quoteType: text('Display_Type__c'),
    status: text('Status__c'),
    jobName: text('Job_Name__c'),
    placedBy: text('Placed_By__c') && read(record['Placed_By__r']).text('Name'),
    deliveryDate: date('Delivery_Date__c'),
    revisionNumber: text('Revision_Number__c'),
    revisionDate: date('Revision_Date__c'),
    expirationDate: date('Quote_Expiration_Date__c'),
    insideSalesPersonNum: text('Inside_Sales_Person_Number_Text__c'),
    insideSalesPersonName: text('Inside_Sales_Person_Name__c'),
    accountManagerNum: text('Outside_Sales_Person_Number_Text__c'),
    accountManagerName: text('Outside_Sales_Person_Name__c'),
    /** The id of the one account for which the quote can be ordered. */
    PCCustomerAccount: text('PC_Customer_Account__c'),
    shipMethod: text('Ship_Method__c'),
    shipToName: text('Ship_To_Address_Name__c'),
    shipPayType: text('Ship_Pay_Type__c'),
    serviceLevel: text('Service_Level__c'),
    fobType: text('FOB_Type__c'),
    carrier: text('Ship_Via__c'),
    shipAddressLine1: text('Ship_To_Address_Line_1__c'),
    shipAddressLine2: text('Ship_To_Address_Line_2__c'),
    shipAddressCity: text('Ship_To_Address_City__c'),
    shipAddressState: text('Ship_To_Address_State__c'),
    shipAddressZip: text('Ship_To_Address_Zip__c'),
    shipPhone: text('Ship_To_Address_Telephone_Number__c'),
    shipFax: text('Ship_To_Address_Fax__c'),
    shipContactName: text('Ship_To_Contact_Name__c'),
    shipContactPhone: text('Ship_Contact_Phone__c'),
  };
}

/** Each unit header begins a lot. Lines before the first header form a lot without a name. */
function lotsOf(lines: QuoteLineReply[]): QuoteLotGroup[] {
  const lots: QuoteLotGroup[] = [];
  for (const entry of lines) {
    const { text, number } = read(entry.line);
    if (entry.isUnitHeader)
      lots.push({ desc: text('Description__c'), extPrice: number('Ext_Price__c'), lineItems: [] });
    else {
      if (!lots.length) lots.push({ lineItems: [] });
      lots.at(-1)!.lineItems.push(quoteLineItem(entry));
    }
  }
  return lots;
}

/** A note has only a description. */
function quoteLineItem({ line, isNote = false }: QuoteLineReply) {
  const description = read(line).text('Description__c');
  const { text, number } = read(isNote ? undefined : line);
  return {
    description,
    isNote,
    quantityOrdered: number('Qty_Ordered__c'),
    extPrice: number('Ext_Price__c'),
    /** 5 is 5%. */
    cashDiscountPercent: number('Cash_Discount_Percent__c'),
    catalogNumber: text('Catalog_Number__c'),
    costUOM: text('Cost_Unit_of_Measurement__c'),
    manufacturerCode: text('Manufacturer_Code__c'),
    priceUOM: text('Price_Unit_Of_Measurement__c'),
    price: number('Price__c'),
    /** The id in the catalog; "0" if the catalog doesn't have the item. */
    productId: text('Product_ID__c'),
    sqLineType: text('SQ_Line_Type__c'),
    salesQuote: text('Sales_Quote__c'),
    quoteLineId: text('Id'),
    customerPartNumber: text('Customer_Part_Number__c'),
    customerPartDescription: text('Customer_Part_Description__c'),
    srpSalesQuoteLineId: text('SRP_Sales_Quote_Line_ID__c'),
  };
}
