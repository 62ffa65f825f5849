import { addDays, format, subHours } from 'date-fns';
import { addLine, openCart, productLine, recount } from '../carts';
import { orderOf, placeOrder } from '../features/checkout';
import type { Org } from '../org';
import type { CartLine, Records } from '../records';
import { addSalesOrder, emptyLine, isApproved, untouched } from '../sales-orders';
import type { OrderedItem, SalesOrder } from '../sales-orders';
import type { Row } from '../store';
import { inDays, pastDay } from './days';
import { DEMO_USER } from './people';

type Account = Row<'PC_Customer_Account__c'>;
type Item = [number: string, quantity: number, more?: Partial<CartLine>];

/** A service fleet that has its vans filled up nearly every day, for three years. */
const FLEET_ORDERS = 2150;

/** Orders in every state that the screens know, and a long history of everyday ones. */
export function seedOrders(org: Org): void {
  const { store } = org;
  const [shop, medical, lofts, trucks, school] = store.find('PC_Customer_Account__c');
  const products = store.find('Product');
  const byNumber = new Map(products.map((product) => [product.catalogNumber, product]));
  const named = (number: string) => byNumber.get(number)!;
  const [dana, marcus, priya] = [DEMO_USER, 'standard@tarnwick.example', 'limited@tarnwick.example'].map(
    (name) => store.find('User', (user) => user.Username === name)[0],
  );
  let number = 40_118_200;

  seedFleet();
  seedSalesOrders();
  seedWebOrders();
  // The rest of a job's conduit, which an earlier order has begun.
  salesOrder(medical, 2, [[named('EMT-100'), 100, { Qty_Shipped__c: 0, ZUVweb_JM_Line_ID__c: 'JML-20771-1' }]], {
    Status_Description__c: 'Open',
    Customer_PO_Number__c: 'OPM-1191',
    Job_Name__c: 'Orchard Point Medical',
    Job_Management_Number__c: 'JM-20771',
    Ship_Date__c: inDays(3),
  });

  function salesOrder(
    account: Account,
    daysAgo: number,
    items: OrderedItem[],
    more: Partial<SalesOrder> = {},
  ): Row<'Sales_Order__c'> {
    return addSalesOrder(store, account, daysAgo, items, { SR_Number__c: String((number += 7)), ...more });
  }

  function note(order: Row<'Sales_Order__c'>, Description__c: string): void {
    store.insert('Sales_Order_Line__c', {
      ...emptyLine,
      Sales_Order__c: order.Id,
      Is_Note__c: true,
      Description__c,
    });
  }

  /** So many that they are copies of one, but for what a list shows: to make each afresh would slow the start. */
  function seedFleet(): void {
    const everyday = products.filter(
      ({ stocked, priceUnit, price }) => stocked && priceUnit === 'E' && price > 4 && price < 60,
    );
    const models = everyday.slice(0, 60).map((product, at) => {
      const order = salesOrder(trucks, 2 + Math.floor(at / 2), [[product, product.minimum * 4]], {
        Order_Source_Code__c: at % 9 ? 'VMI' : 'CTR',
        Customer_PO_Number__c: `TRUCK ${(at % 12) + 1}`,
        Job_Name__c: at % 5 ? null : 'Service calls',
      });
      const [line] = store.find('Sales_Order_Line__c', (each) => each.Sales_Order__c === order.Id);
      return { order, line };
    });
    for (let at = models.length; at < FLEET_ORDERS; at++) {
      const { order, line } = models[at % models.length];
      const daysAgo = 2 + Math.floor(at / 2);
      const date = pastDay(daysAgo);
      const { Id } = store.insert('Sales_Order__c', {
        ...order,
        Id: undefined,
        SR_Number__c: String(number - 7 * at),
        Created_On__c: date,
        Is_Approved__c: isApproved(daysAgo),
        Ship_Date__c: date,
        Invoice_Date__c: date,
      });
      store.insert('Sales_Order_Line__c', { ...line, Id: undefined, Sales_Order__c: Id });
    }
  }

  function seedSalesOrders(): void {
    const history: [Account, job: string | null, po: string][] = [
      [shop, null, 'SHOP STOCK'],
      [medical, 'Orchard Point Medical', 'OPM'],
      [lofts, 'Mill Race Lofts', 'MRL'],
      [school, 'Harlow Middle School', 'HMS'],
    ];
    for (let at = 60; at > 0; at--) {
      const [account, Job_Name__c, po] = history[at % history.length];
      const items = [11, 23, 31].slice(0, 1 + (at % 3)).map((step) => products[(at * step * 17) % products.length]);
      salesOrder(
        account,
        10 + at * 5,
        items.map((product) => [product, product.minimum * (1 + (at % 3))]),
        {
          Job_Name__c,
          Customer_PO_Number__c: `${po}-${1040 + at}`,
          Order_Source_Code__c: at % 13 ? 'CTR' : 'CCS',
          Status_Description__c: at % 17 ? 'CLSD' : 'Voided',
        },
      );
    }

    const shipped = salesOrder(
      medical,
      6,
      [
        [
          named('EMT-100'),
          300,
          { Qty_Shipped__c: 300, Customer_Part_Number__c: 'FEC-EMT1', ZUVweb_JM_Line_ID__c: 'JML-20771-1' },
        ],
        [named('SSCS-100'), 100, { ZUVweb_JM_Line_ID__c: 'JML-20771-2' }],
        [named('THHN-12STR-BLK-500'), 1000, { Cash_Discount_Percent__c: 0.05, ZUVweb_JM_Line_ID__c: 'JML-20771-3' }],
      ],
      {
        Customer_PO_Number__c: 'OPM-1188',
        Job_Name__c: 'Orchard Point Medical',
        Job_Management_Number__c: 'JM-20771',
        Placed_By__c: marcus.Id,
        Ship_Charges__c: 22.5,
        Service_Charges__c: 15,
        Ship_Method__c: 'Ground Parcel',
        Ship_Via_Type__c: 'Northline Freight',
        Ship_Time__c: '7:30 AM',
        Tracking_Number__c: '1NL40118840066',
        Notes__c: 'Deliver to <Gate B>, call Joe <joe@site.example>\nNo deliveries after 2 PM',
      },
    );
    note(shipped, 'Pallets go to <Level 2>.\nAsk for Joe <joe@site.example>');
    for (const File_Path__c of ['/proofs/gate-b.pdf', null])
      store.insert('Proof_Of_Delivery__c', { Sales_Order__c: shipped.Id, File_Path__c });

    const first = salesOrder(
      lofts,
      4,
      [
        [named('LD6-30WH'), 24, { Qty_Shipped__c: 0, WMS_Ship_Qty__c: 16 }],
        [named('CO520-WHT'), 40, { Qty_Shipped__c: 0, WMS_Ship_Qty__c: 40 }],
      ],
      {
        Status_Description__c: 'In Process',
        Customer_PO_Number__c: "O'Neil 100%",
        Job_Name__c: 'Mill Race Lofts',
        Ship_Date__c: pastDay(1),
      },
    );
    const rest = salesOrder(lofts, 3, [[named('LD6-30WH'), 8, { Qty_Shipped__c: null }]], {
      ...untouched,
      Status_Description__c: 'Back Ordered',
      Customer_PO_Number__c: "O'Neil 100%",
      Back_Order_From__c: first.Id,
    });
    store.update('Sales_Order__c', first.Id, { Back_Order_To__c: rest.Id });
    salesOrder(trucks, 1, [[named('CO520-WHT'), 10]], {
      Order_Source_Code__c: 'VMI',
      Status_Description__c: 'Open',
      Customer_PO_Number__c: 'TRUCK 3',
    });
  }

  /** Placed through the same checkout as every other, and then dated back. */
  function webOrder(
    user: Row<'User'>,
    account: Account,
    hoursAgo: number,
    items: Item[],
    more: Partial<Records['Web_Order__c']> = {},
  ): Row<'Web_Order__c'> {
    const cart = openCart(store, user);
    for (const [catalogNumber, quantity, line] of items) {
      const product = byNumber.get(catalogNumber);
      addLine(store, cart.Id, {
        ...(product && productLine(product, quantity)),
        Quantity_Ordered__c: quantity,
        ...line,
      });
    }
    const { Id } = orderOf(org, cart, user);
    store.update('Web_Order__c', Id, {
      PC_Customer_Account__c: account.Id,
      Ship_Address_Line_1__c: account.Ship_To_Address_Line_1__c,
      Ship_To_Address_Line_2__c: account.Ship_To_Address_Line_2__c,
      Ship_Address_City__c: account.Ship_To_Address_City__c,
      Ship_Address_State__c: account.Ship_To_Address_State__c,
      Ship_Address_Zip__c: account.Ship_To_Address_Zip__c,
      Ship_To_Contact_Name__c: user.Name,
      Ship_To_Contact_Phone__c: user.Phone,
      ...more,
    });
    placeOrder(org, user, recount(store, cart.Id));
    return store.update('Web_Order__c', Id, { Order_Date__c: subHours(new Date(), hoursAgo).toISOString(), ...more });
  }

  /** The branch carries out some items of a web order as a sales order of their own. */
  function carryOut(
    order: Row<'Web_Order__c'>,
    catalogNumbers: string[],
    status: string,
    shipInDays: number,
    trackingNumber: string | null,
  ): void {
    const ids = catalogNumbers.map((each): string | null => named(each).Id);
    const items = store.find(
      'Web_Order_Item__c',
      (item) => item.Web_Order__c === order.Id && ids.includes(item.Product_ID__c),
    );
    const account = store.get('PC_Customer_Account__c', order.PC_Customer_Account__c)!;
    const shipDate = inDays(shipInDays);
    const sales = salesOrder(
      account,
      Math.max(0, -shipInDays),
      items.map((item) => [store.get('Product', item.Product_ID__c)!, item.Quantity_Ordered__c]),
      {
        Order_Source_Code__c: 'WEB',
        Web_Order__c: order.Id,
        Customer_PO_Number__c: order.Customer_PO_Number__c,
        Placed_By__c: order.CreatedById,
        Status_Description__c: status === 'Shipped' ? 'CLSD' : 'In Process',
        Ship_Date__c: shipDate,
        Ship_Method__c: order.Ship_Method_Code__c ?? 'Our Truck',
        Tracking_Number__c: trackingNumber,
      },
    );
    const lines = store.find('Sales_Order_Line__c', (line) => line.Sales_Order__c === sales.Id);
    items.forEach((item, at) =>
      store.insert('Web_Order_Item_Acknowledgement__c', {
        Web_Order_Item__c: item.Id,
        SRNum__c: sales.SR_Number__c,
        Status__c: status,
        Ship_Date__c: shipDate,
        Quantity__c: item.Quantity_Ordered__c,
        Purchase_Order_Id__c: null,
        Sales_Order_Id__c: sales.Id,
        Sales_Order_Line_Id__c: lines[at].Id,
      }),
    );
  }

  function seedWebOrders(): void {
    const shipped = webOrder(
      dana,
      medical,
      5 * 24,
      [
        ['EMT-075', 200, { Notes__c: 'Bundle in tens, leave at Dock 4' }],
        ['SSCS-075', 50, { Customer_Part_Number__c: 'FEC-0075-SS' }],
        ['OB2030', 2],
        [
          'PNL-SPECIAL',
          1,
          { Is_Custom__c: true, Product_Name__c: 'Panel door, gray', Catalog_Number__c: 'PNL-SPECIAL' },
        ],
      ],
      {
        Display_Status__c: 'Partially Shipped',
        Customer_PO_Number__c: 'OPM-1201',
        Job_Name__c: 'Orchard Point Medical',
        Discount_Code__c: 'CONTRACTOR10',
        Required_By_Date_Field__c: format(addDays(new Date(), 3), 'MM/dd/yyyy'),
        Ship_Instructions__c: 'Gate B, ring Joe <joe@site.example>\nNo fork lift on site',
        Ship_Method_Code__c: 'Ground Parcel',
        Carrier__c: 'Northline Freight',
      },
    );
    carryOut(shipped, ['EMT-075', 'SSCS-075'], 'Shipped', -2, '1NL40119310021');
    carryOut(shipped, ['OB2030'], 'Shipped', 2, '1NL40119310038');

    const pickup = webOrder(marcus, shop, 30, [['CO520-WHT', 30]], {
      Display_Status__c: 'Ready for Pickup',
      Customer_PO_Number__c: 'SHOP-77',
      Ship_Method_Code__c: 'Will Call',
    });
    carryOut(pickup, ['CO520-WHT'], 'Shipped', -1, null);

    const colorado = webOrder(
      dana,
      lofts,
      9 * 24,
      [
        ['LD6-30WH', 12],
        ['GWN-RED100', 4],
      ],
      {
        Ship_Address_Line_1__c: '915 Larimer Bend',
        Ship_To_Address_Line_2__c: null,
        Ship_Address_City__c: 'Granby Flats',
        Ship_Address_State__c: 'CO',
        Ship_Address_Zip__c: '80446',
        Display_Status__c: 'CLSD',
      },
    );
    const [, cancelled] = store.find('Web_Order_Item__c', (item) => item.Web_Order__c === colorado.Id);
    store.update('Web_Order_Item__c', cancelled.Id, { Is_Cancelled__c: true });
    carryOut(colorado, ['LD6-30WH'], 'Shipped', -7, '1NL40118702219');

    const [, , , , , , , , , , tillman] = store.find('PC_Customer_Account__c');
    webOrder(
      priya,
      tillman,
      3,
      [
        ['CO520-WHT', 20],
        ['EMT-075', 50],
      ],
      { Customer_PO_Number__c: 'BCN-204', Ship_To_Contact_Name__c: null, Ship_To_Contact_Phone__c: null },
    );
  }
}
