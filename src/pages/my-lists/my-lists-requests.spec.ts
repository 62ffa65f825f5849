import { TestBed } from '@angular/core/testing';
import { ProductSearchResult } from '../../models/product-search-result';
import { BackendError } from '../../services/backend-error';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ListAdditions } from './list-additions';
import type { Target } from './list-additions';
import { MyListsRequests, wholeDetail } from './my-lists-requests';

const LOST = new BackendError(0, '');
const truck = { Id: 'truck', Catalog_Name__c: 'Truck', Total_Cart_Lines__c: 3 };
const fuller = { ...truck, Total_Cart_Lines__c: 4 };
const withMine = { ...fuller, mine: 1 };
const made = { Id: 'new', Catalog_Name__c: 'New', Catalog_Parent__c: 'truck', Total_Cart_Lines__c: 1 };

let lists: { Id: string; mine?: number }[];

const update = vi.fn(async () => undefined);
beforeEach(() => update.mockClear());

/** The lists become `after` once anything but them was asked for. */
function backendWith(reply: unknown, after: typeof lists, arrival = 0) {
  lists = [truck];
  const apex = vi.fn(async (_: string, path: string) => {
    if (path === '/Mobile/MyListTree') return lists;
    setTimeout(() => (lists = after), arrival);
    if (reply instanceof Error) throw reply;
    return reply;
  });
  const query = async () => ({ totalSize: lists[0].mine ?? 0 });
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex, query, update } },
      {
        provide: GeneralDataService,
        useValue: {
          requireActiveAccount: () => ({}),
          getWebsite: () => ({}),
          getUserId: () => 'me',
          cartContext: () => ({}),
        },
      },
    ],
  });
  return (path: string) => apex.mock.calls.filter((call) => call[1] === path).length;
}
const settled = async <T>(answer: Promise<T>) => {
  const result = answer.catch(() => 'failed');
  await vi.runAllTimersAsync();
  return result;
};
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const one = { product: new ProductSearchResult({ Product: {} }), qty: 1 };
const all = { idToAdd: 'cart' };
const old: Target = { id: 'truck', name: 'Truck' };
const fresh: Target = { name: 'New', parentId: 'truck' };

it.each([
  ['one product', one, old, 'success', [truck], 'Item added to list'],
  ['one product, refused', one, old, 'This list is full.', [truck], 'failed'],
  ['one product into a new list, refused', one, fresh, 'No.', [truck], 'failed'],
  ['one product, answer lost', one, old, LOST, [withMine], 'Item added to list'],
  ['one product, lost itself while a colleague adds another', one, old, LOST, [fuller], 'failed'],
  ['all items', all, fresh, { success: true }, [truck], 'Item(s) added to list'],
  ['all items into a shared list, answer lost', all, old, LOST, [withMine], 'Item(s) added to list'],
  ['all items, lost themselves while a colleague adds others', all, old, LOST, [fuller], 'failed'],
  ['all items, answer lost', all, fresh, LOST, [truck, made], 'Item(s) added to list'],
  ['all items, lost themselves', all, fresh, LOST, [truck, { ...made, Catalog_Parent__c: null }], 'failed'],
  [
    'all but custom items',
    all,
    old,
    { success: true, hasCustom: true },
    [],
    "Some items were added to 'Truck'. Custom products cannot be added to My Lists.",
  ],
  [
    'custom items',
    all,
    old,
    { success: false, errorMessage: 'ALL_CUSTOM_PRODUCTS' },
    [],
    'Custom products cannot be added to My Lists.',
  ],
  ['no items', all, fresh, { success: false, errorMessage: 'NO_PRODUCTS' }, [], 'No items to add to a list.'],
  ['all items, refused', all, old, { success: false, errorMessage: 'LOCKED' }, [], 'failed'],
])('tells what has become of %s', async (_, items, list, reply, after, news) => {
  backendWith(reply, after);
  expect(await settled(TestBed.inject(ListAdditions).add(items, list))).toBe(news);
});

it.each([['New '], ['Newer']])('makes one list, though the request arrives late, and names it %s', async (name) => {
  const asked = backendWith(LOST, [truck, made], 4000);
  const requests = TestBed.inject(MyListsRequests);
  const form = {};
  const first = requests.createMyList(form, 'New ', 'truck').catch(() => 'failed');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe('failed');
  expect(await settled(requests.createMyList(form, name, 'truck'))).toBe('new');
  expect(asked('/Mobile/MyListCreate')).toBe(1);
  expect(update.mock.calls).toEqual(name === 'New ' ? [] : [['Cart__c', { Id: 'new', Catalog_Name__c: name }]]);
});

it('adds a product once more for who has seen that it came late, though told otherwise', async () => {
  const asked = backendWith(LOST, [withMine], 4000);
  const add = () => TestBed.inject(ListAdditions).add(one, old);
  const first = add().catch(() => 'failed');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe('failed');
  await vi.runAllTimersAsync();
  await TestBed.inject(MyListsRequests)
    .getMyListDetail('truck', wholeDetail)
    .catch(() => undefined);
  await settled(add());
  expect(asked('/Mobile/AddToMyList')).toBe(2);
});
