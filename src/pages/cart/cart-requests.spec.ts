/*
 * Drives the real `CartRequests` and `ActiveCart` against a backend made of plain functions and
 * checks what is sent and what is told. An apex call is parked in `waiting`, in the order of the
 * calls, until the test answers or fails it by its index. Meanwhile `published` gathers, in order,
 * what leaves the classes: toasts, alerts, carts made active, deleted reels. `beforeEach` builds
 * this shared state anew, and a test changes `stored` to play what happened in the organisation.
 * Sending takes several promise steps, so a test has to `settle` before it looks into `waiting`.
 */
import { TestBed } from '@angular/core/testing';
import type { AlertOptions } from '@ionic/core';
import { BackendError } from '../../services/backend-error';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { OutcomeUnknown } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ReelStore } from '../builder/reel-store';
import { ActiveCart, CartReplaced } from './active-cart';
import { CartRequests, isValidOn } from './cart-requests';

/** Requests wait here until a test answers them. */
let waiting: {
  path: string;
  body: object;
  answer: (reply?: unknown) => Promise<void>;
  fail: (error?: Error) => Promise<void>;
}[];
let published: unknown[];
/** What the organisation holds: the user's active cart and its lines. */
let stored: { cart: string; lines: object[] };
/** What was last read of the cart; nothing after a failure. */
let known: object[];
let requests: CartRequests;
/**
 * Taken before a test installs fake timers: `settle` goes on working while the `setTimeout` of the
 * code under test stands still.
 */
const { setTimeout: later } = globalThis;
/**
 * A timer callback runs only after the pending promise steps, so a whole chain of them is through
 * when this resolves.
 */
const settle = () => new Promise((resolve) => later(resolve));

beforeEach(() => {
  waiting = [];
  published = [];
  stored = { cart: 'c', lines: [] };
  const read = [{ Id: '1' }, { Id: '2', Wire_Reel_Id__c: 'reel' }];
  known = read;
  let active = { Id: 'c' };
  const apex = (_: string, path: string, body: object) =>
    new Promise((resolve, reject) =>
      waiting.push({
        path,
        body,
        // Whoever awaits the answer also waits for what follows from it, such as the next request
        // in the queue.
        answer: (reply) => (resolve(reply), settle() as Promise<void>),
        fail: (error = new Error()) => (reject(error), settle() as Promise<void>),
      }),
    );
  // Conditions and sorting in the query are ignored: a test must store just the lines that should
  // be found, in the order the real query would give them.
  const query = async (soql: string) => ({
    records: soql.includes('FROM Cart__c') ? [{ Id: stored.cart }] : stored.lines,
  });
  const generalData = {
    cartContext: () => ({}),
    getActiveCart: () => active,
    getActiveAccount: () => ({ Id: 'a' }),
    useAccountOf: async () => false,
    getWebsite: () => ({ Id: 'w' }),
    getUserId: () => 'u',
    // Records the cart and makes it the active one, so later calls of `getActiveCart` see it.
    setActiveCart: (cart: typeof active) => published.push((active = cart)),
  };
  // Kind and id become one text: 'parallel reel' is the reel with the id 'reel', deleted as a
  // parallel one.
  const deleteReel = async (...ordered: string[]) => published.push(ordered.join(' '));
  // Stands for toast and alert alike. `telling` puts its text into `message` or `subHeader`
  // depending on the error, and either ends up in `published`. The dismissal resolves at once, so
  // `showAdded` never hangs.
  const show = ({ message, subHeader }: AlertOptions) => {
    published.push(message ?? subHeader);
    return { onDidDismiss: async () => ({}) };
  };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: BackendClient,
        useValue: { apex, query, queryAll: async (soql: string) => (await query(soql)).records },
      },
      { provide: GeneralDataService, useValue: generalData },
      { provide: ReelStore, useValue: { delete: deleteReel } },
      { provide: Messages, useValue: { toast: show, alert: show } },
    ],
  });
  // `CartRequests` gets this same instance, so the three replacements count there too, while the
  // rest of `ActiveCart` stays real.
  Object.assign(TestBed.inject(ActiveCart), {
    showTooManyItemsAlert: async () => published.push('cart full'),
    getCurrentCartLines: async () => (published.push('lines read'), read),
    getCartLines: () => known,
  });
  requests = TestBed.inject(CartRequests);
});

// The limit is on the sum: 240 + 10 = 250 still fits, 241 + 10 = 251 does not, and then none of
// the ten is sent.
it.each([
  [249, 1, true],
  [250, 1, false],
  [240, 10, true],
  [241, 10, false],
])('to %d lines in the cart, %d more can be added: %s', async (before, more, fits) => {
  stored.lines = Array(before).fill({});
  // The refusal becomes a value right away; otherwise it would be an unhandled rejection while the
  // test settles.
  const adding = requests.addAllItemsToCart(Array(more).fill({})).catch(() => 'refused');
  await settle();
  expect(waiting).toHaveLength(fits ? 1 : 0);
  // The reply itself becomes the active cart; `replyOf` is only for a reply that was lost. A
  // refused addition has no request to answer, hence the `?.`.
  await waiting[0]?.answer('a cart');
  expect([await adding, published]).toEqual(
    fits ? [undefined, ['a cart', 'Item(s) added to your cart.']] : ['refused', ['cart full']],
  );
});

it.each([
  ['', 2],
  [', though its lines could not be read before', 0],
])('adds to the next cart, and tells why, when the last one becomes an order late%s', async (_, count) => {
  known = known.slice(0, count);
  TestBed.inject(ActiveCart).awaitOrder('Order received');
  const early = requests.getNumberItemsSavedForLater();
  await early;
  expect(published).toEqual([]);
  // Until here the query still names cart 'c', so the order counts as not yet made and nothing is
  // told. The next change finds another cart.
  stored.cart = 'next';
  const adding = requests.saveCartLineByPhoto('Panel cover', 1, 'cover.jpg', '');
  await settle();
  expect(published).toEqual(expect.arrayContaining([{ Id: 'next' }, 'parallel reel', 'single reel', 'Order received']));
  // The photo upload has no `take`: its reply goes to the caller and is not published.
  await waiting[0].answer('filled');
  expect(await adding).toBe('filled');
});

it('stores a cart with nothing in place of what is not chosen', async () => {
  void requests.cartProceedToShipping({ Id: 'c', Payment_Method__c: 'On Account', Carrier__c: undefined }, false, []);
  await settle();
  // JSON drops members that are undefined but keeps null, so only null reaches the organisation as
  // "nothing chosen".
  const nothing = { Shipping_Matrix_Entry__c: null, Carrier__c: null, Carrier_Account_Number__c: null };
  expect(waiting[0].body).toMatchObject({ cart: { Id: 'c', Payment_Method__c: 'On Account', ...nothing } });
});

it('changes no cart that a request submitted without an answer has taken away', async () => {
  const active = TestBed.inject(ActiveCart);
  await active.find();
  const lost = new BackendError(0, '');
  await expect(active.end(() => Promise.reject(lost))).rejects.toBe(lost);
  // The cart is still 'c' at this point, so the unanswered request has not yet shown any effect.
  await active.find();
  stored.cart = 'next';
  const removal = requests.removeCartLine('1').catch((error: unknown) => error);
  await settle();
  // Line '1' belongs to the cart that is gone, so the removal has to fail before anything is sent.
  expect(waiting).toEqual([]);
  expect(await removal).toBeInstanceOf(CartReplaced);
});

it('keeps nothing of a field that is empty when the cart is read anew, but those that are not read', async () => {
  const generalData = TestBed.inject(GeneralDataService);
  generalData.setActiveCart({ Id: 'c', Total_Cart_Items__c: 7, Carrier__c: 'Own truck' });
  await TestBed.inject(ActiveCart).reload();
  // The query returns only the `Id`, so the item count of 7 goes. `toEqual` takes a member that is
  // undefined for one that is absent.
  expect(generalData.getActiveCart()).toEqual({ Id: 'c', Carrier__c: 'Own truck' });
});

// The highest quantity counts, not the sum: with 1 and 2 the newest line gets 2, not 3. It is
// updated before the old line is removed.
it('orders as many of a changed wire reel as before', async () => {
  stored.lines = [
    { Id: 'new', Quantity_Ordered__c: 1 },
    { Id: 'old', Quantity_Ordered__c: 2 },
  ];
  const replacing = requests.replaceOutdatedLines('reel');
  await settle();
  await waiting[0].answer({ currentCart: { Id: 'c' } });
  await waiting[1].answer({ currentCart: { Id: 'c' } });
  await replacing;
  expect(waiting.map(({ body }) => body)).toMatchObject([{ cartLineId: 'new', quantity: 2 }, { cartLineId: 'old' }]);
});

// 'changed' has lines in both carts, and the active one wins. 'removed' has no line and so no
// entry.
it('knows which wire reels the cart has, and which went with an earlier one', async () => {
  const line = (Wire_Reel_Id__c: string, Cart__c: string) => ({ Wire_Reel_Id__c, Cart__c });
  stored.lines = [line('changed', 'c'), line('changed', 'ordered'), line('old', 'ordered')];
  expect([...(await requests.findReels(['changed', 'old', 'removed']))]).toEqual([
    ['changed', 'in cart'],
    ['old', 'submitted'],
  ]);
});

it('reads the cart again when a change has overtaken the reading', async () => {
  const cart = requests.retrieveCart();
  await settle();
  const removal = requests.removeCartLine('1');
  await settle();
  expect(waiting.map(({ path }) => path)).toEqual(['/Mobile/RetrieveCart', '/Mobile/RemoveCartItem']);
  await waiting[0].answer('with the line');
  // The overtaken reply is dropped, but the new reading waits until the removal is answered;
  // otherwise it could be outdated as well.
  expect(waiting).toHaveLength(2);
  await waiting[1].answer();
  await removal;
  await settle();
  await waiting[2].answer('without the line');
  expect(await cart).toBe('without the line');
});

it('sends one change after the other, also after a failure, and reads the lines anew after those that worked', async () => {
  const failing = requests.updateCartItemQuantity('1', '7').catch(() => 'failed');
  const second = requests.moveCartItemToSavedForLater('2');
  await settle();
  expect(waiting).toHaveLength(1);
  await waiting[0].fail();
  await waiting[1].answer({}); // what the cart holds after the failure
  // The failed change reads no lines. Its caller hears of the failure only after the cart has been
  // looked into.
  expect([await failing, published]).toEqual(['failed', []]);
  await waiting[2].answer('a cart');
  expect([await second, published]).toEqual(['a cart', ['lines read']]);
});

describe('when the reply to a change is lost', () => {
  const line = (Id: string, Quantity_Ordered__c = 1, Is_Saved_For_Later__c = false) => ({
    Id,
    Quantity_Ordered__c,
    Is_Saved_For_Later__c,
  });
  // One line in the cart and one saved for later; the removal of all has worked when only 'b' is
  // left.
  const before = [line('a'), line('b', 1, true)];
  const lost = new BackendError(0, '');
  const add = () => requests.addItemToCart({}, 1);
  /** `look` is what the cart holds when it is looked into; an error if it can't be read. */
  const outcomeOf = async (change: () => Promise<unknown>, look: object[] | Error, LastModifiedDate = 'now') => {
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    stored.lines = before;
    // Success and failure both become values, so a test can compare the very error that came out.
    const outcome = change().then(
      () => 'worked',
      (error: unknown) => error,
    );
    await settle();
    await waiting[0].fail(lost);
    // Only now, after the loss: whatever was read earlier saw the lines of `before`, and the look
    // sees the new ones.
    if (!(look instanceof Error)) stored.lines = look;
    // The cart is looked into only after a delay, which the fake timers pass at once.
    await vi.advanceTimersByTimeAsync(2000);
    await (look instanceof Error
      ? waiting[1].fail(look)
      : waiting[1].answer({ currentCart: { Id: 'c', LastModifiedDate } }));
    return outcome;
  };
  afterEach(() => vi.useRealTimers());

  // Each row gives lines that satisfy the check of its change. Quantities are compared as numbers,
  // so the '12' that was sent matches the stored 12.
  it.each<[string, () => Promise<unknown>, object[]]>([
    ['a new line', add, [...before, line('c')]],
    ['more of the same product', add, [line('a', 2), before[1]]],
    ['a removal', () => requests.removeCartLine('a'), [before[1]]],
    ['the removal of all', () => requests.removeAllCartLines(), [before[1]]],
    ['a quantity', () => requests.updateCartItemQuantity('a', '12'), [line('a', 12), before[1]]],
    [
      'the way on to the checkout',
      () => requests.cartProceedToShipping({ Id: 'c' }, false, [{ cartLine: line('a', 2) }]),
      [line('a', 2), before[1]],
    ],
    ['saving for later', () => requests.moveCartItemToSavedForLater('a'), [line('a', 1, true), before[1]]],
    ['moving back', () => requests.moveSavedCartItemToCart('b'), [before[0], line('b')]],
    ['moving all back', () => requests.moveAllSavedCartItemsToCart(), [before[0], line('b')]],
  ])('the cart tells of %s', async (_, change, after) => {
    expect(await outcomeOf(change, after)).toBe('worked');
    expect(published.at(-1)).not.toBe('Item(s) not added.');
  });

  it('does not take a cart that was so before for one that has been sent on', async () => {
    // Without lines or choices everything else matches already; only the unchanged date shows that
    // nothing was stored.
    const proceed = () => requests.cartProceedToShipping({ Id: 'c', LastModifiedDate: 'then' }, false, []);
    expect(await outcomeOf(proceed, before, 'then')).toBe(lost);
  });

  it('does not take what another window has added for what was lost', async () => {
    // There is one line more, but of the product 'other', so it can't be the lost one. A line
    // without a product would count.
    const addOther = () => requests.addItemToCart({ zuvProductId: 'lost' }, 1);
    expect(await outcomeOf(addOther, [...before, { ...line('c'), Product_ID__c: 'other' }])).toBe(lost);
  });

  it('tells what is not there, and what is there later after all', async () => {
    expect(await outcomeOf(add, before)).toBe(lost);
    expect(published.at(-1)).toBe('Item(s) not added.');
    stored.lines = [...before, line('c')];
    // After the first look found nothing, a second one follows, and it finds line 'c'.
    await vi.advanceTimersByTimeAsync(2000);
    await waiting[2].answer({ currentCart: { Id: 'c' } });
    expect(published).toContainEqual(expect.stringContaining('has reached your cart after all'));
  });

  it('says so when nobody can tell', async () => {
    // The look fails too, so the caller gets an error of its own instead of the lost reply's.
    expect(await outcomeOf(add, lost)).toBeInstanceOf(OutcomeUnknown);
    expect(published.at(-1)).toContain('may have worked');
  });
});

// Both the first and the last day count, so a discount of a single day is valid on it.
it.each([
  ['2026-03-10', '2026-03-10', true],
  ['2026-03-01', '2026-03-09', false],
  ['2026-03-11', '2026-03-20', false],
  [undefined, '2026-03-20', false],
  ['2026-03-01', undefined, false],
])('a discount from %s to %s counts on March 10: %s', (Start_Date__c, End_Date__c, counts) => {
  // Times without a zone are local. Near midnight, a comparison by UTC day would slip to the
  // neighbouring date on many devices.
  for (const time of ['00:10', '23:50'])
    expect(isValidOn(new Date(`2026-03-10T${time}`), { Id: '1', Start_Date__c, End_Date__c })).toBe(counts);
});
