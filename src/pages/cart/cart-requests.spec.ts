import { TestBed } from '@angular/core/testing';
import { BackendClient } from '../../services/backend-client';
import { CartRequests, isValidOn } from './cart-requests';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';
import { Messages } from '../../services/messages';

/** Requests wait here until a test answers them. */
let waiting: { path: string; answer: (reply?: unknown) => Promise<void>; fail: () => Promise<void> }[];
let published: string[];
let linesInCart: number;
let requests: CartRequests;
const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  waiting = [];
  published = [];
  const apex = (_: string, path: string) =>
    new Promise((resolve, reject) =>
      waiting.push({
        path,
        answer: (reply) => (resolve(reply), settle() as Promise<void>),
        fail: () => (reject(new Error()), settle() as Promise<void>),
      }),
    );
  const generalData = {
    cartContext: () => ({}),
    getActiveCart: () => ({ Id: 'c' }),
    getWebsite: () => ({ Id: 'w' }),
    getUserId: () => 'u',
    setActiveCart: (cart: string) => published.push(cart),
    showTooManyItemsAlert: () => published.push('cart full'),
    getCurrentCartLines: () => Promise.resolve(published.push('lines read')),
  };
  const show = ({ message }: { message: string }) => published.push(message);
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex, query: () => Promise.resolve({ totalSize: linesInCart }) } },
      { provide: GeneralDataService, useValue: generalData },
      { provide: Messages, useValue: { toast: show, alert: show } },
    ],
  });
  const events = TestBed.inject(EventBus);
  for (const topic of ['', ':cart', ':category'] as const)
    events.on(`productConfig:myOrder:update${topic}`, () => published.push(topic));
  requests = TestBed.inject(CartRequests);
});

it.each([
  [249, 1, true],
  [250, 1, false],
  [240, 10, true],
  [241, 10, false],
])('to %d lines in the cart, %d more can be added: %s', async (before, more, fits) => {
  linesInCart = before;
  const adding = requests.addAllItemsToCart(Array(more).fill({})).catch(() => 'refused');
  await settle();
  expect(waiting).toHaveLength(fits ? 1 : 0);
  await waiting[0]?.answer('a cart');
  expect([await adding, published]).toEqual(
    fits ? [undefined, ['a cart', 'Item(s) added to your cart.']] : ['refused', ['cart full']],
  );
});

it('looks for the next cart, and tells why, when the last one has become an order without an answer', async () => {
  const query = vi.spyOn(TestBed.inject(BackendClient), 'query').mockRejectedValueOnce(new Error('no connection'));
  requests.doubtActiveCart('Order received');
  await expect(requests.retrieveCart()).rejects.toThrow('no connection');
  query.mockResolvedValueOnce({ records: [{ Id: 'next' }], totalSize: 1, done: true });
  const adding = requests.saveCartLineByPhoto('Panel cover', 1, 'cover.jpg', '');
  await settle();
  expect(published).toEqual([{ Id: 'next' }, 'Order received']);
  await waiting[0].answer('filled');
  expect(await adding).toBe('filled');
});

it('reads the cart again when a change has overtaken the reading', async () => {
  const cart = requests.retrieveCart();
  await settle();
  const removal = requests.removeCartLine('1');
  await settle();
  expect(waiting.map(({ path }) => path)).toEqual(['/Mobile/RetrieveCart', '/Mobile/RemoveCartItem']);
  await waiting[0].answer('with the line');
  expect(waiting).toHaveLength(2);
  await waiting[1].answer();
  await removal;
  await waiting[2].answer('without the line');
  expect(await cart).toBe('without the line');
});

it('sends one change after the other, also after a failure, and tells the product builder of those that worked', async () => {
  const failing = requests.updateCartItemQuantity('1', '7').catch(() => 'failed');
  const second = requests.moveCartItemToSavedForLater('2');
  await settle();
  expect(waiting).toHaveLength(1);
  await waiting[0].fail();
  expect([await failing, published]).toEqual(['failed', []]);
  await waiting[1].answer('a cart');
  expect([await second, published]).toEqual(['a cart', ['lines read', '', ':cart', ':category']]);
});

it.each([
  ['2026-03-10', '2026-03-10', true],
  ['2026-03-01', '2026-03-09', false],
  ['2026-03-11', '2026-03-20', false],
  [null, '2026-03-20', false],
  ['2026-03-01', undefined, false],
])('a discount from %s to %s counts on March 10: %s', (Start_Date__c, End_Date__c, counts) => {
  for (const time of ['00:10', '23:50'])
    expect(isValidOn(new Date(`2026-03-10T${time}`), { Id: '1', Start_Date__c, End_Date__c })).toBe(counts);
});
