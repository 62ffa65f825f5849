/*
 * Builds sales orders of past days from products and quantities and puts them in the store.
 * addSalesOrder has itemLine price each item, sums the lines into the order's totals, then inserts
 * the order and after it the lines that point to its Id. The empty records give starting values,
 * which callers override through partial records. One status test decides whether dates and
 * shipped quantities are filled in.
 */
import { cents, lineTotal, unitName } from './carts';
import { TAX_RATE } from './features/checkout';
import type { Records } from './records';
import { pastDay } from './seed/days';
import type { Row, Store } from './store';

type Account = Row<'PC_Customer_Account__c'>;
type Product = Row<'Product'>;
export type SalesOrder = Records['Sales_Order__c'];
type SalesOrderLine = Records['Sales_Order_Line__c'];
/**
 * The third element replaces fields of the finished line, for example its customer part number.
 */
export type OrderedItem = [Product, quantity: number, more?: Partial<SalesOrderLine>];

/** Customers approve their invoices within a month. */
export const isApproved = (daysAgo: number) => daysAgo > 30;

/**
 * Both conditions are needed: an order with an invoice date but another status is not billed, nor
 * is a closed one without the date.
 */
export function isBilled(order: Row<'Sales_Order__c'>): boolean {
  return order.Invoice_Date__c !== null && order.Status_Description__c === 'CLSD';
}

const emptyOrder = {
  Order_Source_Code__c: 'CTR',
  Web_Order__c: null,
  Customer_PO_Number__c: null,
  Job_Name__c: null,
  Job_Management_Number__c: null,
  Service_Charges__c: 0,
  Ship_Charges__c: 0,
  Tax_Exempt__c: 'No',
  Placed_By__c: null,
  Inside_Sales_Person_Number_Text__c: '2207',
  Inside_Sales_Person_Name__c: 'Harriet Blom',
  Outside_Sales_Person_Number_Text__c: '3115',
  Outside_Sales_Person_Name__c: 'Desmond Okafor',
  Ship_Date__c: null,
  Ship_Time__c: null,
  Ship_Method__c: 'Our Truck',
  Ship_Via_Type__c: null,
  Service_Level__c: 'Standard',
  Tracking_Number__c: null,
  Invoice_Date__c: null,
  Notes__c: null,
  Back_Order_From__c: null,
  Back_Order_To__c: null,
} as const;

/** What an order lacks that nobody has looked at yet. */
export const untouched = {
  Tax_Exempt__c: null,
  Inside_Sales_Person_Number_Text__c: null,
  Inside_Sales_Person_Name__c: null,
  Outside_Sales_Person_Number_Text__c: null,
  Outside_Sales_Person_Name__c: null,
  Ship_Method__c: null,
  Service_Level__c: null,
  Ship_To_Address_Line_1__c: null,
  Ship_To_Address_Line_2__c: null,
  Ship_To_Address_City__c: null,
  Ship_To_Address_State__c: null,
  Ship_To_Address_Zip__c: null,
  Country__c: null,
} as const;

export const emptyLine = {
  Is_Note__c: false,
  Description__c: null,
  Product_ID__c: null,
  Manufacturer_Code__c: null,
  Catalog_Number__c: null,
  Customer_Part_Number__c: null,
  Customer_Part_Description__c: null,
  Qty_Ordered__c: null,
  Qty_Shipped__c: null,
  WMS_Ship_Qty__c: null,
  Price__c: null,
  Price_Unit_of_Measure__c: null,
  Ext_Price__c: null,
  Cash_Discount_Percent__c: null,
  Is_Custom__c: false,
  ZUVweb_JM_Line_ID__c: null,
};

/** An order of the given day with its lines. Without another status it is delivered and billed. */
export function addSalesOrder(
  store: Store,
  account: Account,
  daysAgo: number,
  items: OrderedItem[],
  more: Partial<SalesOrder> & Pick<SalesOrder, 'SR_Number__c'>,
): Row<'Sales_Order__c'> {
  const lines = items.map(([product, quantity, line]) => itemLine(product, quantity, line));
  // An override can leave a line without an extended price; it then counts as 0.
  const total = cents(lines.reduce((sum, line) => sum + (line.Ext_Price__c ?? 0), 0));
  // Tax is on merchandise alone; shipping and service charges join the order total untaxed.
  const tax = cents(total * TAX_RATE);
  // A missing status counts as closed, in step with the CLSD default below.
  const closed = !more.Status_Description__c || more.Status_Description__c === 'CLSD';
  // With daysAgo 10 the order is created at pastDay(10), shipped and invoiced at pastDay(9), and
  // not approved, since that takes more than 30. When closed is false, spreading it adds nothing,
  // so both dates stay null unless more gives them.
  const order = store.insert('Sales_Order__c', {
    ...emptyOrder,
    PC_Customer_Account__c: account.Id,
    Account_Number__c: account.Account_Number_for_Display__c,
    Created_On__c: pastDay(daysAgo),
    Is_Approved__c: isApproved(daysAgo),
    Status_Description__c: 'CLSD',
    Merchandise_Total__c: total,
    Order_Tax_Amount__c: tax,
    Order_Total__c: cents(total + tax + (more.Ship_Charges__c ?? 0) + (more.Service_Charges__c ?? 0)),
    Ship_To_Address_Line_1__c: account.Ship_To_Address_Line_1__c,
    Ship_To_Address_Line_2__c: account.Ship_To_Address_Line_2__c,
    Ship_To_Address_City__c: account.Ship_To_Address_City__c,
    Ship_To_Address_State__c: account.Ship_To_Address_State__c,
    Ship_To_Address_Zip__c: account.Ship_To_Address_Zip__c,
    Country__c: account.Ship_To_Address_Country__c,
    ...(closed && { Ship_Date__c: pastDay(daysAgo - 1), Invoice_Date__c: pastDay(daysAgo - 1) }),
    ...more,
  });
  // The shipped quantity comes after the line's own fields, so on a closed order it replaces any
  // given one. Lines of an open order keep what they were given, or null.
  for (const line of lines)
    store.insert('Sales_Order_Line__c', {
      ...line,
      Sales_Order__c: order.Id,
      ...(closed && { Qty_Shipped__c: line.Qty_Ordered__c }),
    });
  return order;
}

function itemLine(
  product: Product,
  quantity: number,
  more?: Partial<SalesOrderLine>,
): Omit<SalesOrderLine, 'Sales_Order__c'> {
  const cost = {
    Cost_Per_Unit__c: product.price,
    Cost_Unit_of_Measure__c: unitName(product.priceUnit),
    Quantity_Ordered__c: quantity,
  };
  // The extended price comes from the product's price and the quantity argument, before more is
  // applied. A Price__c or Qty_Ordered__c in more does not change it, so such an override needs
  // its own Ext_Price__c.
  return {
    ...emptyLine,
    Description__c: product.name,
    Product_ID__c: product.Id,
    Manufacturer_Code__c: product.makerCode,
    Catalog_Number__c: product.stocked ? product.localCatalogNumber : product.catalogNumber,
    Qty_Ordered__c: quantity,
    Price__c: product.price,
    Price_Unit_of_Measure__c: cost.Cost_Unit_of_Measure__c,
    Ext_Price__c: lineTotal(cost),
    Cash_Discount_Percent__c: 0.02,
    ...more,
  };
}
