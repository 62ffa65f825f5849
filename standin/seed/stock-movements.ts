import { subMinutes } from 'date-fns';
import { addMovement } from '../stock-movements';
import type { Store } from '../store';

const MOVEMENTS = 420;
/** About four months in all. */
const MINUTES_BETWEEN = 410;

const jobs = ['Riverside Clinic', 'Shop stock', 'Harbor Lofts', 'Service calls', null];
const people = ['Dana Whitlock', 'Rosa Jimenez', 'Theo Brandt'];
/** Two, of which the portal knows one, and then some that it doesn't translate. */
const types = ['ScanOut', 'ScanOut', 'Replenishment', 'ScanOut', 'ScanIn', 'ScanOut', 'CycleCount', 'Transfer'];

/** What the crews have taken from the shelves, and what was put there. */
export function seedMovements(store: Store, accountId: string): void {
  const stocks = store.find('Vmi_Product__c', (each) => each.PC_Customer_Account__c === accountId);
  for (let at = 0; at < MOVEMENTS; at++) {
    const stock = stocks[(at * 7) % stocks.length];
    const type = types[at % types.length];
    const isOrder = type === 'Replenishment';
    const { Minimum_Quantity__c: minimum } = stock;
    addMovement(store, stock, {
      Type__c: type,
      Quantity__c: at % 61 !== 30 ? minimum && minimum * (isOrder ? 2 : 1) : 0,
      Moved_On__c: subMinutes(new Date(), 90 + at * MINUTES_BETWEEN).toISOString(),
      Created_By__c: at % 13 ? people[at % people.length] : null,
      Job_Name__c: jobs[at % jobs.length],
      PO_Number__c: at % 3 ? `PO-${4100 + Math.floor(at / 9)}` : null,
      Line_Notes__c: at % 11 ? null : 'Left on the cart beside bin A-03',
      Web_Order__c: isOrder ? String(310_400 - at) : null,
      Custom_Fields__c: at % 4 ? null : JSON.stringify([{ Truck: `Truck ${1 + (at % 3)}` }, { 'Cost Code': '26-05' }]),
      // Bought elsewhere, and unknown to the catalog.
      ...(at % 29 === 5 && { Manufacturer_Code__c: 'LOCAL', Catalog_Number__c: `SHOP-${100 + at}` }),
    });
  }
}
