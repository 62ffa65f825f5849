/*
 * Takes a repair or warranty job from a customer's submission to an order, in two separate steps
 * joined by the store. requestRepair writes a quote request with one line, an optional photo and
 * its notes, then submits it. orderRepair starts later, from a sales quote line, and turns that
 * into a submitted web order with one item. Both set Is_Repair_Warranty__c on what they create.
 */
import { cents } from './carts';
import { TAX_RATE, startOrder } from './features/checkout';
import type { WebOrder } from './features/checkout';
import { addItem, catalogItem, emptyRequest, submit } from './quote-requests';
import type { Row, Store } from './store';

export const taxOn = (subtotal: number) => cents(subtotal * TAX_RATE);

/** What a submission says about its product, and the photo that came with it. */
export interface RepairItem {
  catalogNumber: string;
  manufacturerCode?: string;
  serialNumber?: string;
  notes?: string;
  productId?: string;
  photo?: { Name: string; Body: string };
}

/** Makes a request that waits for its quote. What the request itself has no fields for is in its notes. */
export function requestRepair(
  store: Store,
  details: Partial<Row<'Quote_Request__c'>> & { CreatedById: string; PC_Customer_Account__c: string },
  item: RepairItem,
): Row<'Quote_Request__c'> {
  // The flag comes after details so that a caller cannot switch it off.
  const { Id } = store.insert('Quote_Request__c', { ...emptyRequest, ...details, Is_Repair_Warranty__c: true });
  const product = store.get('Product', item.productId);
  // Spread order matters: a known product fills the line first, then the submitted catalog number
  // and manufacturer code replace its own. Without a product the line is custom.
  const line = addItem(store, Id, {
    ...(product && catalogItem(product, 1)),
    Catalog_Number__c: item.catalogNumber,
    Manufacturer_Code__c: item.manufacturerCode || null,
    Is_Custom__c: !product,
    Is_Attachment__c: !!item.photo,
  });
  if (item.photo) store.insert('Attachment', { ...item.photo, ContentType: 'image/jpeg', ParentId: line.Id });
  // Serial 77 with code AB gives "SN: 77 MFR: AB". With neither, the join is an empty string and
  // the loop below stores no note for it.
  const marks = [
    item.serialNumber && `SN: ${item.serialNumber}`,
    item.manufacturerCode && `MFR: ${item.manufacturerCode}`,
  ];
  for (const Notes__c of ['REPAIR/WARRANTY QUOTE', marks.filter(Boolean).join(' '), item.notes])
    if (Notes__c) store.insert('Quote_Request_Note__c', { Quote_Request__c: Id, Notes__c });
  return submit(store, Id, { Items_Count__c: 1 });
}

/** Orders one option of a quote, on account. */
export function orderRepair(
  store: Store,
  user: Row<'User'>,
  line: Row<'Sales_Quote_Line__c'>,
  details: Partial<WebOrder>,
): Row<'Web_Order__c'> {
  const quote = store.get('Sales_Quote__c', line.Sales_Quote__c)!;
  const tax = taxOn(line.Ext_Price__c);
  // details is spread last, so it can replace any default here, totals included.
  const order = startOrder(store, user, {
    PC_Customer_Account__c: quote.PC_Customer_Account__c,
    Is_Repair_Warranty__c: true,
    Is_Submitted__c: true,
    Display_Status__c: 'Submitted',
    Order_Date__c: new Date().toISOString(),
    Ship_Address_Country__c: 'US',
    Merchandise_Total__c: line.Ext_Price__c,
    Merchandise_Delivery_Fee_Total__c: line.Ext_Price__c,
    Tax_Amount__c: tax,
    Order_Total__c: cents(line.Ext_Price__c + tax),
    ...details,
  });
  store.insert('Web_Order_Item__c', {
    Web_Order__c: order.Id,
    Product_ID__c: line.Product_ID__c,
    Manufacturer_Code__c: line.Manufacturer_Code__c,
    Catalog_Number__c: line.Catalog_Number__c,
    Description__c: line.Description__c,
    Customer_Part_Number__c: null,
    Customer_Part_Description__c: null,
    Quantity_Ordered__c: line.Qty_Ordered__c,
    Price__c: line.Price__c,
    Price_UOM__c: line.Price_Unit_Of_Measurement__c.toLowerCase(),
    Ext_Price__c: line.Ext_Price__c,
    Is_Custom__c: true,
    Is_Cancelled__c: false,
    Notes__c: null,
    Sales_Quote_Line__c: line.Id,
  });
  // Runs last, so the quote is marked ordered after the order and its item are stored.
  store.update('Sales_Quote__c', quote.Id, { Is_Repair_Warranty_Ordered__c: true, Status__c: 'Ordered' });
  return order;
}
