import { addDays, format } from 'date-fns';
import { cents, lineTotal, unitName } from '../carts';
import type { Org } from '../org';

const inDays = (days: number) => format(addDays(new Date(), days), 'yyyy-MM-dd');

type Item = [catalogNumber: string, quantity: number, discount?: number];

/** Quotes of the demo customer: one line by line, one in two lots. */
export function seedQuotes({ store }: Org): void {
  const [, medical, lofts] = store.find('PC_Customer_Account__c');

  function quote(number: string, account: typeof medical, job: string, lots: Record<string, Item[]>): void {
    const names = Object.keys(lots);
    const items = Object.entries(lots).flatMap(([lot, some]) => some.map((item) => ({ lot, item })));
    const { Id } = store.insert('Sales_Quote__c', {
      SR_Num__c: number,
      Account__c: account.Id,
      Account_Number__c: account.Account_Number_for_Display__c,
      Job_Name__c: job,
      Status__c: 'Open',
      Quote_Expiration_Date__c: inDays(30),
      Quote_Amount__c: 0,
      Line_Count__c: items.length,
      Lot_Quote__c: names.length === 1 && names[0] !== '',
      Is_Multi_Lot__c: names.length > 1,
      Is_Repair_Warranty__c: false,
      Is_Repair_Warranty_Ordered__c: false,
    });
    const lines = items.map(({ lot, item: [catalogNumber, quantity, discount = 8] }, at) => {
      const [product] = store.find('Product', (each) => each.catalogNumber === catalogNumber);
      const price = Math.round(product.price * (100 - discount)) / 100;
      const Ext_Price__c = lineTotal({
        Cost_Per_Unit__c: price,
        Cost_Unit_of_Measure__c: unitName(product.priceUnit),
        Quantity_Ordered__c: quantity,
      });
      return store.insert('Sales_Quote_Line__c', {
        Sales_Quote__c: Id,
        Lot__c: lot || null,
        Product_ID__c: product.Id,
        Manufacturer_Code__c: product.makerCode,
        Catalog_Number__c: product.catalogNumber,
        Description__c: product.name,
        Qty_Ordered__c: quantity,
        Price__c: price,
        Price_Unit_Of_Measurement__c: product.priceUnit,
        Ext_Price__c,
        Bill_Type__c: 'Bill',
        SQ_Line_Type__c: product.stocked ? 'Stock' : 'Non-Stock',
        SRP_Sales_Quote_Line_ID__c: `${number}-${at + 1}`,
      });
    });
    const total = lines.reduce((sum, line) => sum + line.Ext_Price__c, 0);
    store.update('Sales_Quote__c', Id, { Quote_Amount__c: cents(total) });
  }

  quote('Q-208114', medical, 'Orchard Point Medical', {
    '': [
      ['EMT-100', 300, 12],
      ['SSCS-100', 100],
    ],
  });
  quote('Q-208377', lofts, 'Mill Race Lofts', {
    'Level 1 Lighting': [
      ['LD6-30WH', 24],
      ['LP24-40-40', 6],
    ],
    'Panel Room': [
      ['THHN-12STR-BLK-500', 2000],
      ['OB2030', 12],
    ],
  });
}
