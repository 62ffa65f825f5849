import { addLine, openCart, productLine, quoteLines, recount } from '../carts';
import type { Org } from '../org';
import type { CartLine, Records } from '../records';
import { inDays } from './days';
import { DEMO_USER } from './people';

export function seedCarts({ store }: Org): void {
  const [website] = store.find('Website__c');
  seedShipping();
  seedDiscounts();

  const carts = new Map(store.find('User').map((user) => [user.Username, openCart(store, user)]));
  const product = (number: string) => store.find('Product', (each) => each.catalogNumber === number)[0];

  fill(DEMO_USER, [
    ['THHN-12STR-RED-500', 1000],
    ['EMT-075', 200, { Notes__c: 'Bundle in tens, leave at Dock 4' }],
    ['SSCS-075', 50, { Customer_Part_Number__c: 'FEC-0075-SS' }],
    ['OB2030', 2],
    ['CO520-WHT', 10],
    ['EMT-100', 100, { Is_Saved_For_Later__c: true }],
    ['GWN-RED100', 100, { Is_Saved_For_Later__c: true }],
  ]);
  const [byLine, byLot] = store.find('Sales_Quote__c');
  const demo = carts.get(DEMO_USER)!;
  for (const line of [quoteLines(store, byLine)[0], ...quoteLines(store, byLot)]) addLine(store, demo.Id, line);
  recount(store, demo.Id);

  fill('standard@tarnwick.example', [
    ['THHN-12STR-BLK-500', 500],
    ['CO520-WHT', 30],
    ['EMT-075', 100],
  ]);
  const standard = carts.get('standard@tarnwick.example')!;
  // The maker stopped this one after it went into the cart.
  addLine(store, standard.Id, {
    ...productLine(product('OB2030'), 4),
    Product_ID__c: '999999',
    Catalog_Number__c: 'OB2035X',
  });
  const photo = addLine(store, standard.Id, {
    Product_Name__c: 'Product from Photo',
    Is_Custom__c: true,
    Is_Attachment__c: true,
    Notes__c: 'Same lug as on the panel door',
    Quantity_Ordered__c: 6,
  });
  store.insert('Attachment', {
    Name: 'lug.png',
    ContentType: 'image/png',
    ParentId: photo.Id,
    File: 'seed/logo.png',
  });
  // Chosen before the photo came, whose price nobody knows yet.
  store.update('Cart__c', standard.Id, { Payment_Method__c: 'Credit Card' });
  recount(store, standard.Id);

  fill('limited@tarnwick.example', [
    ['CO520-WHT', 20],
    ['EMT-075', 50],
  ]);

  function fill(username: string, items: [number: string, quantity: number, more?: Partial<CartLine>][]): void {
    const cart = carts.get(username)!;
    for (const [number, quantity, more] of items)
      addLine(store, cart.Id, { ...productLine(product(number), quantity), ...more });
    recount(store, cart.Id);
  }

  function seedDiscounts(): void {
    for (const [Name, Discount_Code__c, percentage, start, end] of [
      ['Contractor Days', 'CONTRACTOR10', 10, 0, 30],
      ['Last Day of the Season', 'Today5', 5, -20, 0],
      ['Gone Yesterday', 'YESTERDAY', 15, -20, -1],
      ['Starts Tomorrow', 'TOMORROW', 15, 1, 20],
    ] as const)
      store.insert('Discount__c', {
        Name,
        Website__c: website.Id,
        Discount_Code__c,
        Discount_Percentage__c: percentage,
        Start_Date__c: inDays(start),
        End_Date__c: inDays(end),
      });
  }

  function seedShipping(): void {
    const matrix = store.insert('Shipping_Matrix__c', { Name: 'Bellhaven', Website__c: website.Id });
    const entry = (label: string, more: Partial<Records['Shipping_Matrix_Entry__c']> = {}) =>
      store.insert('Shipping_Matrix_Entry__c', {
        Shipping_Matrix__c: matrix.Id,
        Label__c: label,
        Display_Name__c: label,
        Method__c: label,
        Service_Level__c: 'Standard',
        Load_ID__c: label.replace(/\W/g, '').toUpperCase().slice(0, 8),
        Type__c: 'Domestic',
        Is_Active__c: true,
        Is_Default__c: false,
        Allow_Customer_Carrier_Account_Numbers__c: false,
        Charges__c: 'None',
        Shipping_Charges_Flat_Rate__c: null,
        Shipping_Charges_Percent__c: null,
        Shipping_Charges_Minimum__c: null,
        Has_Charge_Ceiling__c: false,
        Charge_Ceiling__c: null,
        Minimum_Subtotal__c: 0,
        On_Account_Only__c: false,
        ...more,
      });
    entry('Our Truck', {
      Is_Default__c: true,
      Charges__c: 'Percent',
      Shipping_Charges_Percent__c: 4,
      Shipping_Charges_Minimum__c: 15,
      Has_Charge_Ceiling__c: true,
      Charge_Ceiling__c: 60,
    });
    entry('Will Call');
    entry('Ground Parcel', {
      Charges__c: 'Flat Rate',
      Shipping_Charges_Flat_Rate__c: 22.5,
      Allow_Customer_Carrier_Account_Numbers__c: true,
    });
    entry('Next Day Air', {
      Charges__c: 'Flat Rate',
      Shipping_Charges_Flat_Rate__c: 84,
      Service_Level__c: 'Next Day',
      Allow_Customer_Carrier_Account_Numbers__c: true,
    });
    entry('Job Site Crane Delivery', { Minimum_Subtotal__c: 500, On_Account_Only__c: true });
  }
}
