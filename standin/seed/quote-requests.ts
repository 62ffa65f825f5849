/*
 * Creates quote requests dated back from today, for three accounts and two users. The inner
 * request function inserts a draft, adds its items and submits it with the answers from answersOf.
 * Accounts, users and products have to be in the store beforehand, since they are looked up here
 * and used without a check.
 */
import { addDays, format, subDays } from 'date-fns';
import { addItem, catalogItem, emptyRequest, submit } from '../quote-requests';
import type { QuoteRequest, QuoteRequestLine } from '../quote-requests';
import type { Org } from '../org';
import type { Row } from '../store';
import { DEMO_USER } from './people';

type Item = [catalogNumber: string, quantity: number, more?: Partial<QuoteRequestLine>];

/** The everyday ones, so that the list has several pages. */
const SMALL_REQUESTS = 58;

/** Requests of the demo customer, the oldest first, and that customer's own part numbers. */
export function seedQuoteRequests({ store }: Org): void {
  // Accounts are told apart by their position in the store alone, so the order in which they were
  // inserted matters.
  const [shop, medical, lofts] = store.find('PC_Customer_Account__c');
  const [dana, marcus] = [DEMO_USER, 'standard@tarnwick.example'].map(
    (name) => store.find('User', (user) => user.Username === name)[0],
  );
  // If two products share a catalog number, the later one wins.
  const products = new Map(store.find('Product').map((product) => [product.catalogNumber, product]));

  for (const [Part_Number__c, number, Description__c] of [
    ['FEC-0075-SS', 'SSCS-075', 'Coupling 3/4, shop stock'],
    ['FEC-1200-R', 'THHN-12STR-RED-500', 'Wire 12 red'],
  ])
    store.insert('Customer_Part__c', {
      Customer__c: shop.Customer__c,
      Product_ID__c: products.get(number)!.Id,
      Part_Number__c,
      Description__c,
    });

  const staples = ['EMT-075', 'CO520-WHT', 'SSCS-075', 'OB2030'];
  // The age falls from 234 days to 6 in steps of 4. At 1, medical asks for 200 of CO520-WHT, 230
  // days ago.
  for (let at = 0; at < SMALL_REQUESTS; at++)
    request([shop, medical, lofts][at % 3], 2 + (SMALL_REQUESTS - at) * 4, [[staples[at % 4], 100 + (at % 5) * 100]]);

  // One day old, so it still follows the loop's newest request in date order.
  const { Id } = request(
    medical,
    1,
    [
      ['LD6-30WH', 36, { Notes__c: 'Wet location rated,\nsee sheet <E-204>' }],
      [
        'OB2030',
        4,
        {
          Notes__c: 'Copper bus',
          PB_Item_Data__c: 'Boxes > Panel Boards\nFeed: Top\nFinish: Gray',
          Is_Custom__c: true,
        },
      ],
      ['SSCS-075', 500, { Customer_Part_Number__c: 'FEC-0075-SS', Customer_Part_Description__c: 'Coupling 3/4' }],
    ],
    {
      Job_Name__c: 'Orchard Point Medical',
      Notes__c: 'Call before 3 PM.\nJoe <joe@site.example> has the drawings.',
    },
  );
  store.insert('Quote_Request_Note__c', { Quote_Request__c: Id, Notes__c: 'Forwarded to Harriet Blom' });

  function request(account: typeof shop, daysAgo: number, items: Item[], more: Partial<QuoteRequest> = {}) {
    // Ages divisible by 3 go to marcus: 234 days is his, 230 is dana's.
    const creator = daysAgo % 3 ? dana : marcus;
    const made = subDays(new Date(), daysAgo);
    const draft = store.insert('Quote_Request__c', {
      ...emptyRequest,
      CreatedDate: made.toISOString(),
      CreatedById: creator.Id,
      PC_Customer_Account__c: account.Id,
    });
    // The line's own fields are spread last and replace what catalogItem filled in.
    for (const [number, quantity, line] of items)
      addItem(store, draft.Id, { ...catalogItem(products.get(number)!, quantity), ...line });
    return submit(store, draft.Id, {
      Items_Count__c: items.length,
      ...answersOf(creator, made),
      ...more,
    });
  }
}

/** What a user has answered who made a request on that day. */
export function answersOf(user: Row<'User'>, made: Date) {
  // A request made on March 3 expects its quote on March 6 and the goods by March 17.
  return {
    Order_Required_By_Date__c: format(addDays(made, 14), 'yyyy-MM-dd'),
    Quote_Expected_Date__c: format(addDays(made, 3), 'yyyy-MM-dd'),
    Request_For_Quote_Contact_Name__c: user.Name,
    Customer_Email_Address__c: user.Email,
    Customer_Phone_Number__c: user.Phone,
  };
}
