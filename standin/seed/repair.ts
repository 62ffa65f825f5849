/*
 * Seeds repairs at three stages: requests still without a quote, quotes still without an order,
 * and ordered ones. The inner quote function stores a quote with two options and a note, creates
 * the request that led to it and links the two; order then passes one option to orderRepair.
 * Requests made outside quote stay unlinked. Accounts and the demo user must already be in the
 * store, and both loops run from the oldest to the newest.
 */
import { subDays } from 'date-fns';
import { orderRepair, requestRepair } from '../repairs';
import type { RepairItem } from '../repairs';
import type { Org } from '../org';
import type { Row } from '../store';
import { inDays } from './days';
import { DEMO_USER } from './people';
import { answersOf } from './quote-requests';
import { openQuote } from './quotes';

type Account = Row<'PC_Customer_Account__c'>;
type Option = [description: string, catalogNumber: string, price: number];

/** The everyday ones, so that the lists have several pages. */
const SMALL_REQUESTS = 31;
const SMALL_QUOTES = 32;

/**
 * In each pair the repair comes first and the replacement second, and the loop below orders the
 * first. Callers of quote refer to a thing by its position here.
 */
const things: [item: RepairItem, options: [Option, Option]][] = [
  [
    { catalogNumber: 'MX-4400', manufacturerCode: 'HRLW', serialNumber: 'HX-20984-7' },
    [
      ['Repair: replace trip unit and test, 90-day warranty', 'RPR-BRKR', 412.5],
      ['Replace with factory-reconditioned breaker, 1-year warranty', 'MX-4400R', 968],
    ],
  ],
  [
    { catalogNumber: 'VFD-15-460', manufacturerCode: 'OSTB', serialNumber: 'V15-77120' },
    [
      ['Repair: new cooling fan and control board', 'RPR-VFD', 685],
      ['Exchange for a new 15 HP drive, core credit included', 'VFD-15-460B', 1840],
    ],
  ],
  [
    { catalogNumber: 'KO-PUMP-10', manufacturerCode: 'GRNF', serialNumber: '0419-3382' },
    [
      ['Repair: rebuild hydraulic pump, new seals and hose', 'RPR-HYD', 236.4],
      ['Replace pump, keep existing dies', 'KO-PUMP-11', 529],
    ],
  ],
  [
    { catalogNumber: 'CTX-60', manufacturerCode: 'HRLW', serialNumber: '' },
    [
      ['Repair: replace coil and contacts', 'RPR-CTX', 148],
      ['Replace with new 60 A contactor', 'CTX-60', 312.75],
    ],
  ],
];

/** Broken things of the demo customer: some wait for a quote, some for an order, and most are long ordered. */
export function seedRepairs({ store }: Org): void {
  const [shop, medical, lofts, trucks] = store.find('PC_Customer_Account__c');
  const [dana] = store.find('User', (user) => user.Username === DEMO_USER);
  // shop is listed twice and so receives two of every five.
  const accounts = [shop, medical, shop, lofts, trucks];

  // Counting down puts the oldest first: at 32 the quote is 268 days old, at 1 it is 20.
  for (let at = SMALL_QUOTES; at > 0; at--) {
    const [line] = quote(accounts[at % accounts.length], 12 + at * 8, at % things.length);
    // Orders follow their quote by three days. The last three quotes, 36, 28 and 20 days old, get
    // none and keep waiting.
    if (at > 3) order(line, 9 + at * 8);
  }
  quote(medical, 6, 3);
  quote(shop, 3, 0, 'Bring the breaker to the repair counter.\nAsk for <Harriet>, dock 4.');

  // From 32 days old down to 2, and none gets a quote. The one after the loop is dated today.
  for (let at = SMALL_REQUESTS; at > 0; at--)
    request(accounts[at % accounts.length], 1 + at, things[at % things.length][0]);
  const { Id } = request(shop, 0, {
    ...things[1][0],
    notes: 'Trips after ten minutes under load.\nJoe <joe@site.example> has the drawings.',
  });
  store.insert('Quote_Request_Note__c', { Quote_Request__c: Id, Notes__c: null });

  function request(account: Account, daysAgo: number, item: RepairItem) {
    const made = subDays(new Date(), daysAgo);
    // The answers are worked out from the same date as CreatedDate, so the requested days move
    // with the age of the request.
    return requestRepair(
      store,
      {
        CreatedDate: made.toISOString(),
        CreatedById: dana.Id,
        PC_Customer_Account__c: account.Id,
        ...answersOf(dana, made),
      },
      item,
    );
  }

  /** The options of a new quote, and a note between them. */
  function quote(account: Account, daysAgo: number, thing: number, Notes__c: string | null = null) {
    const [item, options] = things[thing];
    // The number is 310400 plus the repair quotes already stored, counted before this one goes in.
    // It relies on Is_Repair_Warranty__c being set on each, or the next quote would get the same
    // number.
    const { Id } = store.insert('Sales_Quote__c', {
      ...openQuote(account, daysAgo),
      SR_Num__c: 310_400 + store.find('Sales_Quote__c', (each) => each.Is_Repair_Warranty__c).length,
      Display_Type__c: 'Repair/Warranty',
      Placed_By__c: dana.Id,
      Is_Repair_Warranty__c: true,
      Quote_Expiration_Date__c: null,
      Ship_Method__c: null,
      Line_Count__c: options.length,
      Notes__c,
    });
    // The request is dated two days before its quote, though it is inserted after it: the link
    // needs the quote's Id.
    store.update('Quote_Request__c', request(account, daysAgo + 2, item).Id, { Sales_Quote__c: Id });
    const common = {
      Sales_Quote__c: Id,
      Lot__c: null,
      Product_ID__c: null,
      Customer_Part_Number__c: null,
      Customer_Part_Description__c: null,
      Qty_Ordered__c: 1,
      Price_Unit_Of_Measurement__c: 'Each',
      Cost_Unit_of_Measurement__c: 'E',
      Cash_Discount_Percent__c: null,
      Bill_Type__c: 'Bill',
      SQ_Line_Type__c: 'Repair',
    };
    // With a quantity of 1 the extended price equals the price. The ids end in 1 and 2, in the
    // order of the options.
    const lines = options.map(([Description__c, Catalog_Number__c, price], at) =>
      store.insert('Sales_Quote_Line__c', {
        ...common,
        Is_Note__c: false,
        Manufacturer_Code__c: item.manufacturerCode ?? null,
        Catalog_Number__c,
        Description__c,
        Price__c: price,
        Ext_Price__c: price,
        SRP_Sales_Quote_Line_ID__c: `${Id}-${at + 1}`,
      }),
    );
    // Stored after the options and left out of both Line_Count__c and the returned lines, so a
    // caller cannot order it by mistake.
    store.insert('Sales_Quote_Line__c', {
      ...common,
      Is_Note__c: true,
      Manufacturer_Code__c: null,
      Catalog_Number__c: null,
      Description__c: 'Prices hold if the housing is not cracked.',
      Price__c: 0,
      Ext_Price__c: 0,
      SRP_Sales_Quote_Line_ID__c: `${Id}-note`,
    });
    return lines;
  }

  function order(line: Row<'Sales_Quote_Line__c'>, daysAgo: number): void {
    // The account is reached through the line's quote, so the goods ship to the address of whoever
    // was quoted.
    const { PC_Customer_Account__c } = store.get('Sales_Quote__c', line.Sales_Quote__c)!;
    const account = store.get('PC_Customer_Account__c', PC_Customer_Account__c)!;
    // Orders older than 60 days have shipped: in the loop, one of 65 days has and one of 57 has
    // not. The PO number rises as orders get newer, from RW-935 at 265 days to RW-1159 at 41.
    orderRepair(store, dana, line, {
      Display_Status__c: daysAgo > 60 ? 'Shipped' : 'Submitted',
      Order_Date__c: `${inDays(-daysAgo)}T14:00:00.000Z`,
      Customer_PO_Number__c: `RW-${1200 - daysAgo}`,
      Ship_Address_Line_1__c: account.Ship_To_Address_Line_1__c,
      Ship_Address_City__c: account.Ship_To_Address_City__c,
      Ship_Address_State__c: account.Ship_To_Address_State__c,
      Ship_Address_Zip__c: account.Ship_To_Address_Zip__c,
      Ship_To_Contact_Name__c: dana.Name,
      Ship_To_Contact_Phone__c: dana.Phone,
      Ship_Method_Code__c: 'Our Truck',
      Ship_Service_Level_Code__c: 'Standard',
    });
  }
}
