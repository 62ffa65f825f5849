import type { Org } from '../org';
import { seedMovements } from './stock-movements';

/** About so many different products lie at an account: a shop with everything, then trucks and smaller shops. */
const LARGE_STOCK = 500;
const STOCK = 60;

/** Everyday supplies on the customers' own shelves, in bins like A-03. */
export function seedVmi({ store }: Org): void {
  const parts = store.find('Customer_Part__c');
  const everyday = store.find('Product', ({ stocked, price }) => stocked && price < 400);
  for (const [at, account] of store.find('PC_Customer_Account__c', (each) => each.Is_Vmi_Enabled__c).entries()) {
    const partOf = (productId: string) =>
      parts.find((each) => each.Product_ID__c === productId && each.Customer__c === account.Customer__c);
    // A job has just been given shelves, which are still empty.
    const isEmpty = account.Account_Type__c === 'Job';
    const step = Math.max(1, Math.floor(everyday.length / (at ? STOCK : LARGE_STOCK)));
    const products = everyday.filter(({ Id }, index) => !isEmpty && (index % step === at || partOf(Id)));
    for (const [index, product] of products.entries()) {
      const minimum = product.minimum * (2 + (index % 4));
      store.insert('Vmi_Product__c', {
        PC_Customer_Account__c: account.Id,
        Product_ID__c: product.Id,
        Item_Number__c: String(50_100 + at * 1000 + index),
        Customer_Part_Number__c: partOf(product.Id)?.Part_Number__c ?? null,
        Minimum_Quantity__c: minimum,
        Maximum_Quantity__c: minimum * 4,
        Available_Quantity__c: product.minimum * (index % 9),
        On_Order_Quantity__c: index % 5 ? 0 : minimum,
        Bin_Location__c: index % 7 ? `${'ABCD'[index % 4]}-${String(1 + (index % 12)).padStart(2, '0')}` : null,
      });
    }
    store.insert('Vmi_Settings__c', {
      PC_Customer_Account__c: account.Id,
      jobName: at ? 'Service calls' : 'Shop stock',
      poNumber: null,
      employeeNumber: at ? null : 'E-104',
      notes: null,
    });
    if (isEmpty) continue;
    if (at) store.update('PC_Customer_Account__c', account.Id, { Hides_Stock_Quantities__c: true });
    seedMovements(store, account.Id);
  }
}
