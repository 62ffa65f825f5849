/*
 * Creates sales quotes with their lines and totals. The inner quote function inserts a header
 * based on openQuote, because the lines need its Id, then lets addLine insert each item or note
 * and return its price. From those prices it works out the amounts and writes them back to the
 * header. Accounts, the demo user and products must be seeded first. The repair seeding builds its
 * headers on openQuote as well.
 */
import { cents, lineTotal, unitName } from '../carts';
import type { Org } from '../org';
import type { Records } from '../records';
import type { Row } from '../store';
import { inDays } from './days';
import { DEMO_USER } from './people';

/** An item, or a note between the items. */
type Item = [catalogNumber: string, quantity: number, discount?: number] | string;
type Quote = Row<'Sales_Quote__c'>;

const TAX_RATE = 0.0725;
/** The everyday ones, so that the list has more than one page. */
const SMALL_QUOTES = 54;

/** Quotes of the demo customer, line by line and by the lot. Those in the cart come first. */
export function seedQuotes({ store }: Org): void {
  // The four accounts are taken by position, so their insertion order decides which is which.
  const [shop, medical, lofts, trucks] = store.find('PC_Customer_Account__c');
  const [dana] = store.find('User', (user) => user.Username === DEMO_USER);
  const products = new Map(store.find('Product').map((product) => [product.catalogNumber, product]));

  function quote(
    SR_Num__c: number,
    account: typeof shop,
    daysAgo: number,
    lots: Record<string, Item[]>,
    more: Partial<Records['Sales_Quote__c']> = {},
  ): Quote {
    // The keys of lots are the lot names, and an empty key holds items outside a lot. A single
    // empty key makes a Standard quote, a single name a Lot, and two or more keys a Multi-Lot.
    const names = Object.keys(lots);
    // Fields in more win over the defaults here, but the update below replaces the line count and
    // all amounts except Ship_Charges__c.
    const { Id } = store.insert('Sales_Quote__c', {
      ...openQuote(account, daysAgo),
      SR_Num__c,
      Display_Type__c: names.length > 1 ? 'Multi-Lot' : names[0] ? 'Lot' : 'Standard',
      Lot_Quote__c: names.length === 1 && names[0] !== '',
      Is_Multi_Lot__c: names.length > 1,
      ...more,
    });
    const prices = Object.entries(lots).flatMap(([lot, items]) => items.map((item) => addLine(Id, lot, item)));
    // Notes come back as undefined and add nothing to the sum.
    const merchandise = cents(prices.reduce<number>((sum, price) => sum + (price ?? 0), 0));
    const tax = cents(merchandise * TAX_RATE);
    // Shipping is added after tax and is not taxed: merchandise of 1000.00 with 45.00 shipping has
    // 72.50 tax and comes to 1117.50.
    const total = cents(merchandise + tax + (more.Ship_Charges__c ?? 0));
    // Only now are the lines priced. The count leaves out notes, so two products with a note
    // between them count as 2.
    return store.update('Sales_Quote__c', Id, {
      Line_Count__c: prices.filter((price) => price !== undefined).length,
      Merchandise_Total__c: merchandise,
      Quote_Amount_Tax__c: tax,
      Quote_Amount__c: total,
      Quote_Total__c: total,
    });
  }

  /** What the line comes to; a note has no price. */
  function addLine(quoteId: string, lot: string, item: Item): number | undefined {
    const isNote = typeof item === 'string';
    // A note gets quantity 0. Without a product the price is 0 and the product columns are null.
    const [catalogNumber, quantity, discount = 8] = isNote ? ['', 0] : item;
    const product = products.get(catalogNumber);
    // Multiplying by the remaining percentage already gives cents, so one rounding is enough:
    // 12.50 at 8 percent off is 1150 cents, or 11.50.
    const price = product ? Math.round(product.price * (100 - discount)) / 100 : 0;
    const unit = product?.priceUnit ?? 'E';
    // Repeats the line's price, unit and quantity under the field names that lineTotal is called
    // with.
    const cost = {
      Cost_Per_Unit__c: price,
      Cost_Unit_of_Measure__c: unitName(unit),
      Quantity_Ordered__c: quantity,
    };
    // An item whose catalog number is not in the store throws when its name is read, so a mistyped
    // number stops the seeding. Only discounts above 10 percent bring the cash discount of 2; the
    // usual 8 leaves it null. A note counts as Stock, because only a product with stocked set to
    // false is Non-Stock.
    const line = store.insert('Sales_Quote_Line__c', {
      Sales_Quote__c: quoteId,
      Lot__c: lot || null,
      Is_Note__c: isNote,
      Product_ID__c: product?.Id ?? null,
      Manufacturer_Code__c: product?.makerCode ?? null,
      Catalog_Number__c: product?.catalogNumber ?? null,
      Customer_Part_Number__c: null,
      Customer_Part_Description__c: null,
      Description__c: isNote ? item : product!.name,
      Qty_Ordered__c: quantity,
      Price__c: price,
      Price_Unit_Of_Measurement__c: unit,
      Cost_Unit_of_Measurement__c: unit,
      Ext_Price__c: lineTotal(cost),
      Cash_Discount_Percent__c: discount > 10 ? 2 : null,
      Bill_Type__c: 'Bill',
      SQ_Line_Type__c: product?.stocked === false ? 'Non-Stock' : 'Stock',
      SRP_Sales_Quote_Line_ID__c: `${quoteId}-${catalogNumber}`,
    });
    // Returning undefined instead of 0 lets quote tell a note from an item that costs nothing.
    return isNote ? undefined : line.Ext_Price__c;
  }

  quote(
    208114,
    shop,
    3,
    {
      '': [['EMT-100', 300, 12], 'Full bundles only.\nAsk for <Harriet> at the counter.', ['SSCS-100', 100]],
    },
    { Job_Name__c: 'Harlow Substation', Customer_PO__c: 'HS-0418', Placed_By__c: dana.Id, Ship_Charges__c: 45 },
  );
  // Made two days ago and revised yesterday, so the revision follows the quote date.
  quote(
    208377,
    shop,
    2,
    {
      'Level 1 Lighting': [
        ['LD6-30WH', 24],
        ['LP24-40-40', 6],
      ],
      'Panel Room': ['Red stripe on the neutral, please', ['THHN-12STR-BLK-500', 2000], ['OB2030', 12]],
    },
    { Job_Name__c: 'Mill Race Lofts', Revision_Number__c: 2, Revision_Date__c: inDays(-1) },
  );
  quote(
    208402,
    medical,
    1,
    {
      '': [
        ['CO520-WHT', 120],
        ['EMT-075', 500],
        ['SSCS-075', 200, 15],
      ],
    },
    {
      Job_Name__c: 'Orchard Point Medical',
      Customer_PO__c: "O'Neil 100%",
      Delivery_Date__c: inDays(14),
    },
  );
  quote(
    208410,
    lofts,
    0,
    {
      'Unit Rough-In': [
        ['CO520-WHT', 400],
        ['GWN-RED100', 12],
      ],
    },
    {
      Job_Name__c: 'Mill Race Lofts',
    },
  );

  const staples = ['EMT-075', 'CO520-WHT', 'SSCS-075', 'THHN-12STR-RED-500', 'OB2030'];
  // Numbers fall as age grows, from 207990 at 6 days to 207619 at 165 days, and stay below those
  // of the quotes above.
  for (let at = 0; at < SMALL_QUOTES; at++) {
    const account = [shop, trucks, medical, lofts][at % 4];
    // Quantities are whole multiples of the product's minimum, from 10 to 45 times, so none falls
    // short of it.
    const { catalogNumber, minimum } = products.get(staples[at % staples.length])!;
    // The first eight are at most 27 days old, within the 30 days openQuote allows, and stay Open.
    // After them every fifth is Ordered and the rest Expired. For lofts, givenByPhone blanks the
    // defaults; for other accounts the spread of false adds nothing.
    quote(
      207990 - at * 7,
      account,
      6 + at * 3,
      { '': [[catalogNumber, minimum * (10 + (at % 6) * 7)]] },
      {
        Job_Name__c: at % 3 ? null : 'Service calls',
        Status__c: at < 8 ? 'Open' : at % 5 ? 'Expired' : 'Ordered',
        ...(account === lofts && givenByPhone),
      },
    );
  }
}

/** What nobody wrote down. */
const givenByPhone = {
  Quote_Expiration_Date__c: null,
  Inside_Sales_Person_Number_Text__c: null,
  Inside_Sales_Person_Name__c: null,
  Ship_Method__c: null,
  Ship_Pay_Type__c: null,
  Service_Level__c: null,
  FOB_Type__c: null,
  Ship_To_Contact_Name__c: null,
  Ship_Contact_Phone__c: null,
};

/** A quote as the branch begins it, without lines or amounts. */
export function openQuote(account: Row<'PC_Customer_Account__c'>, daysAgo: number): Records['Sales_Quote__c'] {
  // Days are counted from today: a quote 3 days old is due in 4 days and expires in 27. The number
  // and the amounts are zeros for the caller to replace.
  return {
    SR_Num__c: 0,
    Account__c: account.Customer__c,
    PC_Customer_Account__c: account.Id,
    Account_Number__c: account.Account_Number_for_Display__c,
    Customer_PO__c: null,
    Display_Type__c: 'Standard',
    Job_Name__c: null,
    Status__c: 'Open',
    Placed_By__c: null,
    Quote_Date_Converted__c: inDays(-daysAgo),
    Due_By_Date__c: inDays(7 - daysAgo),
    Quote_Expiration_Date__c: inDays(30 - daysAgo),
    Delivery_Date__c: null,
    Revision_Number__c: null,
    Revision_Date__c: null,
    Merchandise_Total__c: 0,
    Ship_Charges__c: 0,
    Quote_Amount_Tax__c: 0,
    Quote_Amount__c: 0,
    Quote_Total__c: 0,
    Line_Count__c: 0,
    Lot_Quote__c: false,
    Is_Multi_Lot__c: false,
    Is_Repair_Warranty__c: false,
    Is_Repair_Warranty_Ordered__c: false,
    Notes__c: null,
    Inside_Sales_Person_Number_Text__c: '2207',
    Inside_Sales_Person_Name__c: 'Harriet Blom',
    Outside_Sales_Person_Number_Text__c: '3115',
    Outside_Sales_Person_Name__c: 'Desmond Okafor',
    Ship_Method__c: 'Our Truck',
    Ship_Pay_Type__c: 'Prepaid',
    Service_Level__c: 'Standard',
    FOB_Type__c: 'Destination',
    Ship_Via__c: null,
    Ship_To_Address_Name__c: account.Account_Name__c,
    Ship_To_Address_Line_1__c: account.Ship_To_Address_Line_1__c,
    Ship_To_Address_Line_2__c: account.Ship_To_Address_Line_2__c,
    Ship_To_Address_City__c: account.Ship_To_Address_City__c,
    Ship_To_Address_State__c: account.Ship_To_Address_State__c,
    Ship_To_Address_Zip__c: account.Ship_To_Address_Zip__c,
    Ship_To_Address_Telephone_Number__c: '(614) 555-0120',
    Ship_To_Address_Fax__c: null,
    Ship_To_Contact_Name__c: 'Joe Calloway',
    Ship_Contact_Phone__c: '(614) 555-0177',
  };
}
