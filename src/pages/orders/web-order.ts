import { parseISO } from 'date-fns';
import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';
import { StringUtil } from '../../models/string-util';

/** What the organisation answers for one web order. */
export interface WebOrderReply {
  webOrder: SObject;
  webOrderItemWrappers?: WrapperReply[];
  srMap?: SrMap;
  showApproveRejectButtons?: boolean;
}
interface WrapperReply {
  line?: SObject;
  isNote?: boolean;
  isCODeliveryFee?: boolean;
  note?: { Notes__c?: string };
}
/** The sales orders made from a web order, by their SR numbers. */
type SrMap = Record<string, { orderId?: string; trackingUrl?: string; trackingNumber?: string }>;

export type WebOrderDetail = ReturnType<typeof webOrderDetail>;
export type WebOrderLineWrapper = WebOrderDetail['webOrderLines'][number];
export type WebOrderLine = ReturnType<typeof webOrderLine>;
type WebOrderLineAcknowledgement = ReturnType<typeof acknowledgement>;

/** A part of a web order that its carrier lets the user follow. */
export interface SalesOrderShipment {
  orderNumber: string;
  trackingUrl: string;
  trackingNumber?: string;
  shipDate?: string;
  /** The last item in the shipment. */
  webOrderItemId?: string;
}

/** Cancelled items are left out. */
export function webOrderDetail(reply: WebOrderReply) {
  const srMap = reply.srMap ?? {};
  const webOrderLines = linesOf(reply.webOrderItemWrappers ?? []);
  return {
    webOrder: webOrder(reply.webOrder),
    webOrderLines,
    srMap,
    showApproveRejectButtons: reply.showApproveRejectButtons === true,
    shipments: shipmentsOf(webOrderLines, srMap),
  };
}

function webOrder(record: SObject) {
  const { text, number, flag, date } = read(record);
  const buyer = read(record['CreatedBy']);
  return {
    merchandiseDeliveryFeeTotal: number('Merchandise_Delivery_Fee_Total__c'),
    orderNumber: text('Generated_Reference_ID__c'),
    shippingCharges: number('Ship_Charges__c'),
    orderTax: number('Tax_Amount__c'),
    orderTotal: number('Order_Total__c'),
    discountAmount: number('Discount_Amount__c'),
    customerPoNumber: text('Customer_PO_Number__c'),
    isProductBuilder: flag('Is_Product_Builder__c'),
    orderDate: date('Order_Date__c'),
    shippingMethod: text('Ship_Method_Code__c'),
    shipAddress1: text('Ship_Address_Line_1__c'),
    shipAddress2: text('Ship_To_Address_Line_2__c'),
    shipCity: text('Ship_Address_City__c'),
    shipState: text('Ship_Address_State__c'),
    shipZip: text('Ship_Address_Zip__c'),
    accountNumber: read(record['PC_Customer_Account__r']).text('Account_Number_for_Display__c'),
    requiredBy: text('Required_By_Date_Field__c'),
    orderStatus: text('Display_Status__c'),
    shipContactName: text('Ship_To_Contact_Name__c'),
    shipContactPhone: text('Ship_To_Contact_Phone__c'),
    placedBy: [buyer.text('FirstName'), buyer.text('LastName')].filter(Boolean).join(' '),
    carrierAccountNumber: text('Carrier_Account_Number__c'),
    carrier: text('Carrier__c'),
    serviceLevel: text('Ship_Service_Level_Code__c'),
    orderId: record['Id'] as string,
    shippingInstructions: text('Ship_Instructions__c'),
  };
}

/** Puts the note about the discount code first, and shows it only once. */
function linesOf(wrappers: WrapperReply[]) {
  const namesCode = ({ note }: WrapperReply) => note?.Notes__c?.includes('discount code') === true;
  return [...wrappers.filter(namesCode).slice(0, 1), ...wrappers.filter((wrapper) => !namesCode(wrapper))]
    .filter(({ line }) => !line?.['Is_Cancelled__c'])
    .map(({ line, isNote, isCODeliveryFee, note }) => ({
      line: line ? webOrderLine(line) : undefined,
      isNote: isNote === true,
      isCODeliveryFee: isCODeliveryFee === true,
      note: note?.Notes__c ?? '',
    }));
}

function webOrderLine(record: SObject) {
  const { text, number, flag, children } = read(record);
  const isCustom = flag('Is_Custom__c');
  const extPrice = number('Ext_Price__c');
  const acknowledgements = children('Web_Order_Item_Acknowledgements__r');
  return {
    id: text('Id'),
    quantityOrdered: number('Quantity_Ordered__c'),
    price: number('Price__c'),
    manufacturerCode: text('Manufacturer_Code__c'),
    /** A quote that was ordered as a whole has a name only. */
    catalogNumber: text('Catalog_Number__c') ?? text('Description__c'),
    description: text('Description__c'),
    /** Special items have no price until the branch sets one. */
    extPrice: isCustom && !extPrice ? ('TBD' as const) : extPrice,
    customerPartDescription: text('Customer_Part_Description__c'),
    customerPartNumber: text('Customer_Part_Number__c'),
    priceUnitMeasure: text('Price_UOM__c'),
    productId: text('Product_ID__c'),
    isCustom,
    acknowledgements: acknowledgements.map(acknowledgement),
  };
}

/** What the order system reports about an item, or about part of its quantity. */
function acknowledgement(record: SObject) {
  const { text, number } = read(record);
  return {
    srNum: text('SRNum__c'),
    status: text('Status__c'),
    shipDate: text('Ship_Date__c'),
    quantity: number('Quantity__c'),
    webOrderItemId: text('Web_Order_Item__c'),
    salesOrderId: text('Sales_Order_Id__c'),
    salesOrderLineId: text('Sales_Order_Line_Id__c'),
  };
}

function shipmentsOf(lines: readonly { line?: WebOrderLine }[], srMap: SrMap): SalesOrderShipment[] {
  const acknowledged = new Map(
    lines.flatMap(({ line }) => line?.acknowledgements ?? []).map((each) => [each.srNum, each]),
  );
  const place = ({ orderNumber }: SalesOrderShipment) => Number.parseFloat(orderNumber) || Number.MAX_VALUE;
  return Object.entries(srMap)
    .flatMap(([orderNumber, { trackingUrl, trackingNumber }]) => {
      const { shipDate, webOrderItemId } = acknowledged.get(orderNumber) ?? {};
      return trackingUrl ? { orderNumber, trackingUrl, trackingNumber, shipDate, webOrderItemId } : [];
    })
    .sort((a, b) => place(a) - place(b));
}

/** Once part of an item is on a sales order, only such parts count. */
export function relevantAcknowledgements({ acknowledgements }: WebOrderLine): WebOrderLineAcknowledgement[] {
  const ordered = acknowledgements.filter((each) => each.salesOrderId || each.salesOrderLineId);
  return ordered.length ? ordered : acknowledgements;
}

/** The item's state; "Split" if its parts differ. */
export function getLineItemAckStatus(line: WebOrderLine, shippingMethod: string | undefined): string {
  const states = [...new Set(relevantAcknowledgements(line).map(({ status }) => status ?? ''))];
  if (!states.length) return 'Pending';
  if (states.length > 1) return 'Split';
  const isPickup = StringUtil.lowercaseEquals(shippingMethod, 'will call');
  return isShipped(states[0]) && isPickup ? 'Ready for Pickup' : states[0];
}

/** The state of one part of an item. */
export function parseAckStatus(
  { status = '', shipDate }: WebOrderLineAcknowledgement,
  shippingMethod: string | undefined,
): string {
  if (!isShipped(status) || !shippingMethod) return status;
  if (shippingMethod === 'Will Call') return 'Ready for Pickup';
  if (!shipDate) return '';
  return parseISO(shipDate) > new Date() ? 'Shipping On' : 'Shipped On';
}

const isShipped = (status: string) => status.toLowerCase() === 'shipped';

/** The id of the sales order for part of an item, if there is one to open. */
export function relatedOrderId({ srMap }: WebOrderDetail, { srNum }: WebOrderLineAcknowledgement): string | undefined {
  const orderId = srMap[srNum ?? '']?.orderId;
  return orderId && orderId !== '(NULL)' ? orderId : undefined;
}
