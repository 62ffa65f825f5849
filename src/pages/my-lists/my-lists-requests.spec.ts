import { TestBed } from '@angular/core/testing';
import { ProductSearchResult } from '../../models/product-search-result';
import { BackendClient, BackendError } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { ListAdditions } from './list-additions';
import type { Target } from './list-additions';
import { MyListsRequests } from './my-lists-requests';

const LOST = new BackendError(0, '');
const truck = { Id: 'truck', Catalog_Name__c: 'Truck', Total_Cart_Lines__c: 3 };
const fuller = { ...truck, Total_Cart_Lines__c: 4 };
const made = { Id: 'new', Catalog_Name__c: 'New', Catalog_Parent__c: 'truck', Total_Cart_Lines__c: 1 };

/** Answers in turn to requests for the tree, and with `reply` to any other. */
function backendWith(reply: unknown, ...trees: object[][]) {
  const apex = (_: string, path: string) =>
    path === '/Mobile/MyListTree'
      ? Promise.resolve(trees.shift())
      : reply instanceof Error
        ? Promise.reject(reply)
        : Promise.resolve(reply);
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex } },
      { provide: GeneralDataService, useValue: { requireActiveAccount: () => ({}), getWebsite: () => ({}) } },
    ],
  });
}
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
  ['one product, answer lost', one, old, LOST, [fuller], 'Item added to list'],
  ['one product, lost itself', one, old, LOST, [truck], 'failed'],
  ['all items', all, fresh, { success: true }, [truck], 'Item(s) added to list'],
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
  backendWith(reply, [truck], after);
  await TestBed.inject(MyListsRequests).getMyListTree();
  const adding = TestBed.inject(ListAdditions)
    .add(items, list)
    .catch(() => 'failed');
  await vi.runAllTimersAsync();
  expect(await adding).toBe(news);
});

it('finds the list that was created, at the latest before a further try, or is gone, without an answer', async () => {
  backendWith(LOST, [truck], [truck], [truck, made], [made]);
  const requests = TestBed.inject(MyListsRequests);
  await requests.getMyListTree();
  const failing = requests.createMyList('New ', 'truck').catch(() => 'failed');
  await vi.runAllTimersAsync();
  expect(await failing).toBe('failed');
  const creating = requests.createMyList('New ', 'truck');
  await vi.runAllTimersAsync();
  expect(await creating).toBe('new');
  const deleting = requests.deleteMyList('truck');
  await vi.runAllTimersAsync();
  expect(await deleting).toBe('success');
});
