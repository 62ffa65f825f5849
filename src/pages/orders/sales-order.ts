import type { SObject, Website } from '../../models/general-data';
import { read } from '../../models/record-reader';

/** What the organisation answers for one sales order. */
export interface SalesOrderReply {
  salesOrder: SObject;
  salesOrderLines?: { line: SObject; isNote?: boolean }[];
  trackingNumberUrl?: string;
  webOrderNumber?: string;
  webOrderId?: string;
  backOrderedFrom?: string;
  backOrderedTo?: string;
  proofs?: ProofOfDelivery[];
}

/** A file with an address of its own, or a record of the organisation. */
export interface ProofOfDelivery {
  filePath?: string;
  pod?: { Id: string };
}

export type SalesOrderDetail = ReturnType<typeof salesOrderDetail>;
export type SalesOrderLineWrapper = SalesOrderDetail['salesOrderLines'][number];
export type SalesOrderLine = ReturnType<typeof salesOrderLine>;

export function salesOrderDetail(reply: SalesOrderReply, website?: Pick<Website, 'Doing_Business_As_Name__c'>) {
  return {
    /** Items, and notes between them. */
    salesOrderLines: (reply.salesOrderLines ?? []).map(({ line, isNote = false }) => ({
      line: salesOrderLine(line),
      isNote,
    })),
    salesOrder: salesOrder(reply.salesOrder, website),
    trackingNumberUrl: reply.trackingNumberUrl,
    webOrderNumber: reply.webOrderNumber,
    webOrderId: reply.webOrderId,
    /** Ids to open; the order itself has the numbers to show. */
    backOrderedFrom: reply.backOrderedFrom,
    backOrderedTo: reply.backOrderedTo,
    proofs: reply.proofs ?? [],
  };
}

/** Reads any record with the fields of a line. The order's state is set only if the record includes its order. */
export function salesOrderLine(record: SObject) {
  const { text, number, flag } = read(record);
  const order = read(record['Sales_Order__r']);
  return {
    /** For a note, its text. */
    description: text('Description__c'),
    quantityOrdered: number('Qty_Ordered__c'),
    quantityShipped: number('Qty_Shipped__c'),
    /** As counted by the warehouse, before the order is billed. */
    wmsQuantityShipped: number('WMS_Ship_Qty__c'),
    price: number('Price__c'),
    extPrice: number('Ext_Price__c'),
    manufacturerCode: text('Manufacturer_Code__c'),
    catalogNumber: text('Catalog_Number__c'),
    /** 0.05 is 5%. */
    cashDiscountPercent: number('Cash_Discount_Percent__c'),
    customerPartDescription: text('Customer_Part_Description__c'),
    customerPartNumber: text('Customer_Part_Number__c'),
    priceUnitMeasure: text('Price_Unit_of_Measure__c'),
    productId: text('Product_ID__c'),
    isCustom: flag('Is_Custom__c'),
    id: text('Id'),
    zuvJobManagementLineId: text('ZUVweb_JM_Line_ID__c'),
    salesOrderId: text('Sales_Order__c'),
    salesOrderStatus: order.text('Status_Description__c'),
    salesOrderShipDate: order.text('Ship_Date__c'),
    salesOrderSrNumber: order.text('SR_Number__c'),
  };
}

function salesOrder(record: SObject, website?: Pick<Website, 'Doing_Business_As_Name__c'>) {
  const { text, number, date } = read(record);
  return {
    salesOrderNumber: text('SR_Number__c'),
    merchandiseTotal: number('Merchandise_Total__c'),
    shippingCharges: number('Ship_Charges__c'),
    orderTax: number('Order_Tax_Amount__c'),
    orderTotal: number('Order_Total__c'),
    customerPoNumber: text('Customer_PO_Number__c'),
    accountNumber: text('Account_Number__c'),
    orderDate: date('Created_On__c'),
    orderStatus: text('Status_Description__c'),
    taxExempt: text('Tax_Exempt__c'),
    // The dot is part of the field's name here.
    jobId: text('Job__r.ZUV_Job_Management_Number__c'),
    insideSpNumber: text('Inside_Sales_Person_Number_Text__c'),
    insideSpName: text('Inside_Sales_Person_Name__c'),
    outsideSpNumber: text('Outside_Sales_Person_Number_Text__c'),
    outsideSpName: text('Outside_Sales_Person_Name__c'),
    shipDate: date('Ship_Date__c'),
    shipTime: text('Ship_Time__c'),
    shippingMethod: text('Ship_Method__c'),
    shipAddress1: text('Ship_To_Address_Line_1__c'),
    shipAddress2: text('Ship_To_Address_Line_2__c'),
    shipCity: text('Ship_To_Address_City__c'),
    shipState: text('Ship_To_Address_State__c'),
    shipZip: text('Ship_To_Address_Zip__c'),
    shipCountry: text('Country__c'),
    jobName: text('Job_Name__c'),
    invoiceDate: date('Invoice_Date__c'),
    notes: text('Notes__c'),
    // Orders that no portal user placed were taken by the distributor.
    placedBy: text('Placed_By__c') ? read(record['Placed_By__r']).text('Name') : website?.Doing_Business_As_Name__c,
    carrier: text('Ship_Via_Type__c'),
    serviceLevel: text('Service_Level__c'),
    orderId: record['Id'] as string,
    serviceCharges: number('Service_Charges__c'),
    trackingNumber: text('Tracking_Number__c'),
    backOrderedFrom: text('Back_Order_From_Number__c'),
    backOrderedTo: text('Back_Order_To_Number__c'),
  };
}

/** Until an order is billed, the warehouse's count is the right one. */
export function getShipQtyForDisplay(line: SalesOrderLine, orderStatus: string | undefined): number | undefined {
  return ['Back Ordered', 'In Process', 'Voided'].includes(orderStatus ?? '')
    ? (line.wmsQuantityShipped ?? 0)
    : line.quantityShipped;
}
