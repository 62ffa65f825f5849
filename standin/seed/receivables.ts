/*
 * Seeds credit memos for part of the billed orders, then monthly statements. creditMemo takes back
 * about half of each item on an order, prices it in proportion, derives fee, tax and total, and
 * stores the memo before the lines that refer to it. Orders, their lines and their accounts must
 * exist beforehand. Memo numbers follow from how many memos the store holds, so each memo must be
 * inserted before the next is numbered.
 */
import { format, parseISO, addDays, subMonths } from 'date-fns';
import { cents } from '../carts';
import { TAX_RATE } from '../features/checkout';
import type { Records } from '../records';
import { isBilled } from '../sales-orders';
import type { Row, Store } from '../store';

const STATEMENT_MONTHS = 24;
const RESTOCKING_RATE = 0.15;

/**
 * restocks decides whether the customer pays the restocking fee. It cannot be read off the
 * disposition code: a wrongly shipped item also returns to stock, but free of charge.
 */
const reasons = [
  { Reason__c: 'Ordered too many', Disposition_Code__c: 'Return to Stock', restocks: true },
  { Reason__c: 'Damaged in transit', Disposition_Code__c: 'Scrap', restocks: false },
  { Reason__c: 'Wrong item shipped', Disposition_Code__c: 'Return to Stock', restocks: false },
];

/** Credit memos for goods of real orders, and a statement for each account and month. */
export function seedReceivables(store: Store): void {
  const orders = store.find('Sales_Order__c', isBilled);
  // Few of the fleet's many orders come back.
  const returned = orders.filter((order, at) => at % (order.Customer_PO_Number__c?.startsWith('TRUCK') ? 60 : 2) === 0);
  // Kept out of the batch below, whether or not it was picked there, so that it gets exactly one
  // memo, made last.
  const first = orders.find((order) => order.Customer_PO_Number__c === 'OPM-1188')!;
  returned.filter((order) => order !== first).forEach((order, at) => creditMemo(store, order, at));
  // Position 0 selects the first reason, so the restocking fee and disposition still apply; the
  // Reason__c given here changes only the text.
  const memo = creditMemo(store, first, 0, {
    Job_Name__c: 'Orchard Point, Wing <B>',
    Reason__c: 'Counted <two> floors twice\nHarriet agreed',
    Payment_Type__c: null,
    Ship_Pay_Type__c: null,
    Written_By_Name__c: null,
  });
  // Two notes after the item lines, one without text. They carry no amounts and do not touch the
  // memo's totals.
  for (const Description__c of ['Seal on 2 of 10 bundles was broken, <OK> by branch', null])
    store.insert('Credit_Memo_Line__c', { ...emptyLine, Credit_Memo__c: memo.Id, Is_Note__c: true, Description__c });

  // Accounts hidden on the portal get no statements. Counting from 1 leaves out the current month.
  for (const account of store.find('PC_Customer_Account__c', (each) => !each.Hide_On_Portal__c))
    for (let back = 1; back <= STATEMENT_MONTHS; back++) {
      // subMonths falls back to the last day of a shorter month, so a run on March 31 still
      // reaches February and no month is skipped or doubled.
      const month = subMonths(new Date(), back);
      store.insert('Customer_Statement__c', {
        Account__c: account.Id,
        Month_Number__c: month.getMonth() + 1,
        Year__c: month.getFullYear(),
      });
    }
}

/**
 * Gives notes and item lines the same full set of columns. It has to be spread first, or its nulls
 * would wipe out the real values.
 */
const emptyLine = {
  Description__c: null,
  Product_ID__c: null,
  Manufacturer_Code__c: null,
  Local_Manufacturer_Code__c: null,
  Catalog_Number__c: null,
  Customer_Part_Number__c: null,
  Customer_Part_Description__c: null,
  Qty_Ordered__c: null,
  Qty_Shipped__c: null,
  Price__c: null,
  Price_Unit_of_Measure__c: null,
  Ext_Price__c: null,
  Cash_Discount_Percent__c: null,
  Is_Custom__c: false,
  ZUVweb_Original_SO_Line_ID__c: null,
};

/** Half of each item of an order comes back. */
function creditMemo(
  store: Store,
  order: Row<'Sales_Order__c'>,
  at: number,
  more: Partial<Records['Credit_Memo__c']> = {},
): Row<'Credit_Memo__c'> {
  const account = store.get('PC_Customer_Account__c', order.PC_Customer_Account__c)!;
  // Splits off restocks, which steers the calculation, so that only columns reach the memo.
  const { restocks, ...reason } = reasons[at % reasons.length];
  const lines = store
    .find('Sales_Order_Line__c', (line) => line.Sales_Order__c === order.Id && !line.Is_Note__c)
    .map((line) => {
      // Rounds up, so 5 ordered become 3 returned and a single piece comes back whole.
      const quantity = Math.ceil(line.Qty_Ordered__c! / 2);
      // Takes a share of the extended price, which avoids converting price units: 5 for 20.00
      // makes 3 worth 12.00. The ordered quantity is the divisor and must not be zero.
      return { line, quantity, price: cents((line.Ext_Price__c! * quantity) / line.Qty_Ordered__c!) };
    });
  const merchandise = cents(lines.reduce((sum, { price }) => sum + price, 0));
  // The fee reduces the credit but not the tax: on 200.00 it is 30.00, while tax is still figured
  // on the full 200.00.
  const restocking = restocks ? cents(merchandise * RESTOCKING_RATE) : 0;
  const tax = cents(merchandise * TAX_RATE);
  const received = format(addDays(parseISO(order.Created_On__c), 1), 'yyyy-MM-dd');
  // The count is taken before the insert, so the first memo in an empty table is 70004100 and the
  // next 70004103. Overrides in more come last and win.
  const memo = store.insert('Credit_Memo__c', {
    ...reason,
    SR_Number__c: String(70_004_100 + 3 * store.find('Credit_Memo__c').length),
    PC_Customer_Account__c: account.Id,
    Created_On__c: received,
    Ship_Date__c: received,
    Customer_PO_Number__c: order.Customer_PO_Number__c,
    Job_Name__c: order.Job_Name__c,
    Merchandise_Total__c: merchandise,
    Service_Charges__c: restocking,
    Ship_Charges__c: 0,
    Order_Tax_Amount__c: tax,
    Order_Total__c: cents(merchandise - restocking + tax),
    Ship_Method__c: order.Ship_Method__c,
    Ship_Pay_Type__c: 'Prepaid',
    Payment_Type__c: 'On Account',
    Outside_Sales_Person_Number_Text__c: order.Outside_Sales_Person_Number_Text__c,
    Written_By_Name__c: order.Inside_Sales_Person_Name__c,
    Bill_To_Address_Line_1__c: account.Ship_To_Address_Line_1__c,
    Bill_To_Address_Line_2__c: account.Ship_To_Address_Line_2__c,
    Bill_To_Address_City__c: account.Ship_To_Address_City__c,
    Bill_To_Address_State__c: account.Ship_To_Address_State__c,
    Bill_To_Address_Zip__c: account.Ship_To_Address_Zip__c,
    ...more,
  });
  // Uses the same rounded prices that were summed above, so the lines add up to the merchandise
  // total. The cash discount is scaled by 100: 0.02 on the order line becomes 2 here, and null
  // becomes 0.
  for (const { line, quantity, price } of lines)
    store.insert('Credit_Memo_Line__c', {
      ...emptyLine,
      Credit_Memo__c: memo.Id,
      Is_Note__c: false,
      Description__c: line.Description__c,
      Product_ID__c: line.Product_ID__c,
      Manufacturer_Code__c: line.Manufacturer_Code__c,
      Local_Manufacturer_Code__c: line.Manufacturer_Code__c,
      Catalog_Number__c: line.Catalog_Number__c,
      Customer_Part_Number__c: line.Customer_Part_Number__c,
      Customer_Part_Description__c: line.Customer_Part_Description__c,
      Qty_Ordered__c: quantity,
      Qty_Shipped__c: quantity,
      Price__c: line.Price__c,
      Price_Unit_of_Measure__c: line.Price_Unit_of_Measure__c,
      Ext_Price__c: price,
      Cash_Discount_Percent__c: 100 * (line.Cash_Discount_Percent__c ?? 0),
      ZUVweb_Original_SO_Line_ID__c: line.Id,
    });
  return memo;
}
