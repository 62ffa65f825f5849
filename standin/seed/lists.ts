import { addItems, openList, share } from '../lists';
import type { Org } from '../org';
import type { Visibility } from '../records';
import type { Row } from '../store';
import { DEMO_USER } from './people';

type Items = [number: string, quantity: number][];

export function seedLists({ store }: Org): void {
  const users = new Map(store.find('User').map((user) => [user.Username, user]));
  const [dana, marcus] = [DEMO_USER, 'standard@tarnwick.example'].map((name) => users.get(name)!);
  const products = new Map(store.find('Product').map((product) => [product.catalogNumber, product.Id]));

  const boxes: Items = [
    ['OB2030', 4],
    ['CO520-WHT', 60],
    ['SSCS-075', 100],
  ];
  const pipeAndWire: Items = [
    ['EMT-075', 400],
    ['EMT-100', 200],
    ['THHN-12STR-RED-500', 1000],
    ['THHN-12STR-BLK-500', 1000],
  ];

  const medical = list(dana, 'Orchard Point Medical', [...pipeAndWire, ...boxes]);
  const level2 = list(dana, 'Level 2 Patient Rooms', boxes, medical);
  list(dana, 'Nurse Station Lighting and Receptacles, East and West Wing', boxes.slice(1), level2);
  list(dana, 'Rough-In', pipeAndWire, medical, 'All Users');
  const lofts = list(dana, 'Mill Race Lofts', [...boxes, ['GWN-RED100', 200]]);
  list(dana, 'Unit Panels', boxes.slice(0, 1), lofts);
  list(dana, 'Harlow School Punch List', []);

  const shelves = store.find('Product').filter((_, at) => at % 5 === 0);
  const stock = shelves.slice(0, 249).map((product): Items[number] => [product.catalogNumber, product.minimum]);
  // One was put in when its product was still sold singly.
  stock.findLast(([, minimum]) => minimum > 1)![1] = 1;
  share(store, list(dana, 'Truck Stock', stock), 'Select Users', [marcus.Id, users.get('theo@tarnwick.example')!.Id]);

  list(marcus, 'Foreman Gang Box', [...boxes, ['GWN-RED100', 100]], null, 'All Users');
  list(marcus, 'My Own Wish List', boxes);

  function list(
    owner: Row<'User'>,
    name: string,
    items: Items,
    parent: string | null = null,
    visibility?: Visibility,
  ): string {
    const { Id } = openList(store, owner, name, parent, visibility);
    const lines = items.map(([number, quantity]) => ({
      Product_ID__c: products.get(number),
      Quantity_Ordered__c: quantity,
    }));
    addItems(store, Id, lines);
    return Id;
  }
}
