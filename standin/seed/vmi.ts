import type { Org } from '../org';
import type { Store } from '../store';
import { DEMO_USER } from './people';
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
      const isBare = index % 40 === 1;
      store.insert('Vmi_Product__c', {
        PC_Customer_Account__c: account.Id,
        Product_ID__c: product.Id,
        Item_Number__c: String(50_100 + at * 1000 + index),
        Customer_Part_Number__c: partOf(product.Id)?.Part_Number__c ?? null,
        Minimum_Quantity__c: isBare ? null : minimum,
        Maximum_Quantity__c: isBare ? null : minimum * 4,
        Available_Quantity__c: product.minimum * (index % 9),
        On_Order_Quantity__c: index % 5 ? 0 : minimum,
        Bin_Location__c:
          index % 7 && !isBare ? `${'ABCD'[index % 4]}-${String(1 + (index % 12)).padStart(2, '0')}` : null,
        ...(isBare && { Is_Bare__c: true }),
        // Some products never got an id, which comes as null or as an empty text.
        ...(index % 4 === 0 && { Shown_Id__c: index % 5 ? null : '' }),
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
  seedDraft(store);
}

/** Begun on another device, and left before anything was added. */
function seedDraft(store: Store): void {
  const [user] = store.find('User', ({ Username }) => Username === DEMO_USER);
  const [account] = store.find('PC_Customer_Account__c', (each) => each.Is_Vmi_Enabled__c);
  const content = {
    products: [],
    accountNumber: account.PC_Account_Number__c,
    poNumber: 'PO-4098',
    orderType: 'Replenishment',
    flowType: 'Browse',
  };
  store.insert('Draft_Order__c', { OwnerId: user.Id, Content__c: JSON.stringify(content) });
}
