import { addLine, productLine, recount } from '../carts';
import type { Org } from '../org';
import { DEMO_USER } from './people';

export function seedCarts({ store }: Org): void {
  const [website] = store.find('Website__c');
  const carts = store.find('User').map((user, at) =>
    store.insert('Cart__c', {
      Name: `CART-${String(100_441 + at)}`,
      Website__c: website.Id,
      Account__c: store.get('Contact', user.ContactId)?.Active_Account__c ?? null,
      Cart_Owner__c: user.Id,
      Status__c: 'Active',
      Session_Id__c: null,
      Total_Cart_Lines__c: 0,
      Items_In_Cart__c: 0,
      Total_Cart_Items__c: 0,
      Subtotal__c: 0,
      Payment_Method__c: null,
    }),
  );
  const demo = carts.find((cart) => store.get('User', cart.Cart_Owner__c)?.Username === DEMO_USER)!;
  for (const [number, quantity] of [
    ['THHN-12STR-RED-500', 1000],
    ['EMT-075', 200],
    ['SSCS-075', 50],
    ['OB2030', 2],
    ['CO520-WHT', 10],
  ] as const) {
    const [product] = store.find('Product', (each) => each.catalogNumber === number);
    addLine(store, demo.Id, productLine(product, quantity));
  }
  recount(store, demo.Id);
}
