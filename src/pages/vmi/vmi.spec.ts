/*
 * Runs the queue, orders on screen and drafts against a simulated organisation, device and set of
 * browser locks. The first import puts an in-memory IndexedDB in place, so stored work outlasts
 * `start`, which plays a new start of the application. A request goes through `ask`, which logs
 * it, lets the test's `answer` decide how it ends and only then acts on `orders` or `copies`.
 * Tests compare what the organisation has got with the state of the work in the store, the toasts
 * and the errors. The shared variables are set anew before each test.
 */
import 'fake-indexeddb/auto';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BackendClient } from '../../services/backend-client';
import { BackendError } from '../../services/backend-error';
import { OutcomeUnknown } from '../../services/changes';
import { DeviceDatabase } from '../../services/device-database';
import { DeviceUtil } from '../../services/device-util';
import { GeneralDataService } from '../../services/general-data.service';
import { Messages } from '../../services/messages';
import { Modals } from '../../services/modals';
import { VmiCache } from '../../services/vmi-cache';
import { DataAbstractionService, DoneElsewhere } from './data-abstraction.service';
import type { DraftOrder } from '../stock-work/draft-order';
import type { ParsedVmiOrder, VmiOrderContent } from '../stock-work/work-records';
import { VmiService } from './vmi.service';
import { VmiWorkStore } from '../stock-work/work-store';

/**
 * 'taken' acts and replies; 'lost' acts but throws; 'offline', 'refused' and 'ended' throw without
 * acting. 'lost' and 'offline' throw the same error with status 0, so the application can't tell
 * them apart by it; a test can, by looking at `orders` and `copies`.
 */
type Answer = 'taken' | 'refused' | 'lost' | 'offline' | 'ended';

const USER = '0055e0000000001AAA';
const soon = (check: () => unknown) => vi.waitFor(check, 5000);
const lost = () => new BackendError(0, '');

/** The PO numbers of the orders that the organisation has got, and its copies of drafts. */
let orders: string[];
let copies: DraftOrder[];
/**
 * The requests in their order, noted before they are answered, so that one which never gets an
 * answer shows here too.
 */
let log: string[];
/** Runs before the organisation does what it is asked, and tells how it answers. */
let answer: (request: string) => Answer | void | Promise<Answer | void>;
let token: string;
let toasts: string[];
const isOnline = signal(true);
/**
 * The last turn for each lock name; the next request for that name waits for it. `held` has the
 * names whose work is running now.
 */
const turns = new Map<string, Promise<unknown>>();
const held = new Set<string>();

async function ask(request: string, work: () => unknown): Promise<unknown> {
  log.push(request);
  const how = (await answer(request)) ?? 'taken';
  if (how === 'offline') throw lost();
  if (how === 'refused') throw new BackendError(400, 'no');
  if (how === 'ended') throw new BackendError(401, '');
  const reply = work();
  if (how === 'lost') throw lost();
  // A clone, so that the application can't change the organisation's copies through a reply.
  return structuredClone(reply);
}

const backend = {
  apex: (method: string, path: string, body: Record<string, unknown> = {}) =>
    ask(`${method} ${path.split('/')[2]}`, () => {
      if (path === '/Mobile/SubmitVmiOrder') return orders.push(body['poNumber'] as string);
      if (method === 'GET') return copies;
      if (method === 'DELETE') return (copies = copies.filter(({ id }) => !path.endsWith(id!)));
      const copy = { createdDate: '2026-03-02T10:00:00.000+0000', ...body } as unknown as DraftOrder;
      // The first copy becomes 'draft1'. An id in the body is kept, and saving under it replaces
      // the copy and puts it last.
      const id = copy.id ?? `draft${copies.length + 1}`;
      // A copy that is gone can't be changed, so a draft deleted elsewhere doesn't come back
      // through a PUT.
      if (method === 'PUT' && !copies.some((each) => each.id === id)) throw new BackendError(404, '');
      copies = [...copies.filter((each) => each.id !== id), { ...copy, id }];
      return `"${id}"`;
    }),
};

const line = { sku: '50101', QtyOrdered: 3, Price: 92.33, PriceUOM: 'M' };
const order = (poNumber: string): VmiOrderContent => ({
  type: 'replenishment',
  accountNumber: '21193000',
  formData: { poNumber, jobNumber: 'J', employeeNumber: 'E', notes: '', customFields: { Truck: 'Truck 1' } },
  products: [line],
});
const poNumbers = (...states: Parameters<VmiWorkStore['orders']>) =>
  store.orders(...states).map(({ formData }) => formData.poNumber);

let data: DataAbstractionService;
let service: VmiService;
let store: VmiWorkStore;

/** The application starts, on the same device as before. */
function start(): void {
  // New services forget what was in memory, and the locks of the closed application are free
  // again; the database, `orders` and `copies` stay.
  TestBed.resetTestingModule();
  turns.clear();
  held.clear();
  const generalData = {
    getUser: () => ({ Id: USER }),
    getGeneralDataLocal: () => ({ user: { Id: USER } }),
    getUserId: () => token,
    requireActiveAccount: () => ({ Customer__c: 'customer' }),
    // Goes through `ask` as 'customer', so a test can let this question fail. It comes before the
    // submission, so an order that fails here was certainly not sent.
    getCustomer: () => ask('customer', () => ({ ZUV_Customer_ID__c: '21193' })),
    getActiveProfitCenter: () => ({ PC_Location_Number__c: '0417' }),
    getPermissibleVmiAccounts: () => [],
  };
  const messages = { toast: async ({ message }: { message: string }) => void toasts.push(message) };
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: backend },
      { provide: DeviceUtil, useValue: { isOnline } },
      { provide: GeneralDataService, useValue: generalData },
      { provide: Messages, useValue: messages },
      { provide: Modals, useValue: { code: { has: () => false } } },
    ],
  });
  [data, service, store] = [DataAbstractionService, VmiService, VmiWorkStore].map((each) =>
    TestBed.inject<unknown>(each),
  ) as [DataAbstractionService, VmiService, VmiWorkStore];
}

async function queue(...numbers: string[]): Promise<void> {
  isOnline.set(false);
  for (const number of numbers) {
    expect(await data.submitOrder(order(number))).toBe('queued');
    await new Promise((later) => setTimeout(later, 2)); // they are told apart by their time
  }
  isOnline.set(true);
}

beforeEach(async () => {
  const request = (name: string, work: () => Promise<unknown>) => {
    const turn = (turns.get(name) ?? Promise.resolve()).then(() => {
      held.add(name);
      return work().finally(() => held.delete(name));
    });
    // The stored turn never rejects, or one failed piece of work would block the lock for those
    // that follow. The caller still gets the error from `turn`.
    turns.set(
      name,
      turn.catch(() => undefined),
    );
    return turn;
  };
  const query = async () => ({ held: [...held].map((name) => ({ name })) });
  vi.stubGlobal('navigator', Object.assign(Object.create(navigator), { locks: { request, query } }));
  [orders, copies, log, toasts, answer, token] = [[], [], [], [], () => undefined, USER];
  isOnline.set(true);
  // Has to come first, as it provides the `store` that is emptied next; the database still has the
  // work of the test before.
  start();
  await store.change((work) => work.clear());
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

describe('the queue', () => {
  it('sends the oldest first, marked before it goes, and tells of those that failed', async () => {
    await queue('A', 'B', 'C', 'D');
    const marked: string[][] = [];
    answer = (request) => {
      if (request !== 'POST SubmitVmiOrder') return 'taken';
      marked.push(poNumbers('sending'));
      // The fourth answer is undefined and counts as 'taken'. B has arrived though its reply was
      // lost, so it is marked as possibly arrived; C was refused and is not.
      return (['taken', 'lost', 'refused'] as const)[marked.length - 1];
    };
    await service.submitOfflineOrders();
    expect(marked).toEqual([['A'], ['B'], ['C'], ['D']]);
    expect(orders).toEqual(['A', 'B', 'D']);
    expect(store.orders('failed').map(({ formData, mayHaveArrived }) => [formData.poNumber, mayHaveArrived])).toEqual([
      ['C', false],
      ['B', true],
    ]);
    expect(toasts).toEqual(['2 VMI Orders have errors.']);
    await service.submitOfflineOrders();
    expect(orders).toEqual(['A', 'B', 'D']);
  });

  it.each<[string, Answer]>([
    ['the connection', 'offline'],
    ['the login', 'ended'],
  ])('keeps what was never sent when %s ends', async (_, how) => {
    await queue('A', 'B', 'C');
    // A goes through; the next request, the question for B's customer, fails. So B was not sent
    // and stays queued, and C isn't tried.
    answer = () => (orders.length ? how : 'taken');
    await service.submitOfflineOrders();
    expect([orders, poNumbers('queued'), toasts]).toEqual([['A'], ['C', 'B'], []]);
    answer = () => undefined;
    await service.submitOfflineOrders();
    expect(orders).toEqual(['A', 'B', 'C']);
  });

  it('sends what is added while it sends, once', async () => {
    await queue('A');
    answer = async (request) => {
      if (request !== 'POST SubmitVmiOrder' || orders.length) return;
      await queue('B');
      // This call returns at once because a run is under way, and just notes that one more is
      // wanted. If it waited for that run, neither would end.
      await service.submitOfflineOrders();
    };
    await service.submitOfflineOrders();
    expect(orders).toEqual(['A', 'B']);
  });

  it.each(['queue', 'user'])(
    'never sends again what the %s was sending when the application was closed',
    async (who) => {
      if (who === 'queue') await queue('A');
      // The customer is found, but the submission never gets an answer, as if the application were
      // closed in the middle.
      answer = (request) => (request === 'customer' ? 'taken' : new Promise(() => undefined));
      void (who === 'queue' ? service.submitOfflineOrders() : data.submitOrder(order('A')));
      await soon(() => expect(log).toContain('POST SubmitVmiOrder'));
      answer = () => undefined;
      // The order is still marked as being sent, with nobody sending it. The organisation hasn't
      // got it here, but the application can't know that: it has to show a failure that may have
      // arrived, and not try again.
      start();
      await service.submitOfflineOrders();
      expect([orders, toasts]).toEqual([[], ['1 VMI Order has errors.']]);
      expect(store.orders('failed')).toMatchObject([{ mayHaveArrived: true }]);
    },
  );

  it("leaves another user's orders alone, and sends nothing with another's login", async () => {
    await queue('A');
    token = '0055e0000000009AAA';
    await service.submitOfflineOrders();
    expect([orders, poNumbers('queued')]).toEqual([[], ['A']]);
  });

  it('tells before a logout whether that would lose anything', async () => {
    const losesWork = () => TestBed.inject(VmiCache).hasUnsentWork();
    const draft = await data.saveDraftOrder(order('A'), 'Scan');
    expect(await losesWork()).toBe(false);
    isOnline.set(false);
    // The copy is now behind the draft on the device, so a logout would lose this change.
    await data.saveDraftOrder(order('B'), 'Scan', draft.localOrderId);
    expect(await losesWork()).toBe(true);
    await data.submitOrder(order('B'), draft.localOrderId);
    expect(await losesWork()).toBe(true);
    await service.submitOfflineOrders();
    isOnline.set(true);
    await service.submitOfflineOrders();
    expect(await losesWork()).toBe(false);
  });

  it('ends at a logout, after which nothing comes back', async () => {
    await queue('A', 'B');
    answer = async (request) => {
      if (request !== 'POST SubmitVmiOrder') return;
      // A logout while A is on its way. A arrives, but B can no longer be marked as being sent,
      // and without that mark it isn't sent.
      const database = TestBed.inject(DeviceDatabase);
      database.close();
      await database.change(['vmi-work'], ({ store }) => store.clear(), { isRemoval: true });
    };
    await service.submitOfflineOrders();
    expect(orders).toEqual(['A']);
    start();
    await store.load();
    expect(store.orders('queued', 'sending', 'failed')).toEqual([]);
  });
});

describe('an order on screen', () => {
  it('waits if no answer comes before it is sent, and says so if it may have arrived', async () => {
    answer = () => 'offline';
    expect(await data.submitOrder(order('A'))).toBe('queued');
    // A failure at the customer's question leaves the order waiting, as above. From the submission
    // on it may have arrived, and sending it again unasked could order twice.
    answer = (request) => (request === 'customer' ? 'taken' : 'lost');
    await expect(data.submitOrder(order('B'))).rejects.toBeInstanceOf(OutcomeUnknown);
    expect([orders, poNumbers('queued')]).toEqual([['B'], ['A']]);
    expect(store.orders('failed')).toMatchObject([{ formData: { poNumber: 'B' }, mayHaveArrived: true }]);
  });

  it('leaves the draft that it continues as it was if it is refused', async () => {
    const draft = await data.saveDraftOrder(order('A'), 'Scan');
    answer = async (request) => {
      if (request !== 'POST SubmitVmiOrder') return;
      expect([poNumbers('draft'), poNumbers('sending')]).toEqual([[], ['B']]); // should the application be closed now
      // This run meets the order while the screen is sending it, and must neither send it nor take
      // it for interrupted.
      await service.submitOfflineOrders();
      return 'refused';
    };
    await expect(data.submitOrder(order('B'), draft.localOrderId)).rejects.toMatchObject({ status: 400 });
    await service.submitOfflineOrders();
    await data.retrieveVmiDraftOrders();
    expect([poNumbers('draft'), poNumbers('failed'), copies.length]).toEqual([['A'], [], 1]);
  });

  it('ends the failed order that it continues; sent again as it is, that stays until it is taken', async () => {
    await queue('A', 'B');
    answer = (request) => (request === 'customer' ? 'taken' : 'refused');
    await service.submitOfflineOrders();
    const [b, a] = store.orders('failed');
    await expect(data.resubmit(a)).rejects.toMatchObject({ status: 400 });
    answer = (request) => (request === 'customer' ? 'taken' : 'lost');
    await expect(data.resubmit(b)).rejects.toBeInstanceOf(OutcomeUnknown);
    expect(store.orders('failed').map(({ mayHaveArrived }) => mayHaveArrived)).toEqual([true, false]);
    answer = () => undefined;
    await data.resubmit(a);
    isOnline.set(false);
    // B2 continues the failed B, so B leaves the list although B2 itself just waits.
    await data.submitOrder(order('B2'), b.localOrderId);
    expect([orders, poNumbers('failed'), poNumbers('queued')]).toEqual([['B', 'A'], [], ['B2']]);
  });
});

describe('an order that another window still shows', () => {
  it('is not sent again from there, but by who insists', async () => {
    await queue('A');
    answer = (request) => (request === 'customer' ? 'taken' : 'refused');
    await service.submitOfflineOrders();
    answer = () => undefined;
    const [failed] = store.orders('failed');
    // Both calls start from the same failed order, as two windows would. One of them takes it, the
    // other is turned away.
    const twice = await Promise.allSettled([data.resubmit(failed), data.resubmit(failed)]);
    expect(twice.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);

    const draft = await data.saveDraftOrder(order('B'), 'Scan');
    await data.submitOrder(order('B'), draft.localOrderId);
    // The draft was ordered already, so continuing it is turned away in each form: as an order, as
    // a quote and, below, as an order to be queued offline.
    await expect(data.submitOrder(order('B'), draft.localOrderId)).rejects.toBeInstanceOf(DoneElsewhere);
    await expect(data.requestVmiQuote(order('B'), draft.localOrderId)).rejects.toBeInstanceOf(DoneElsewhere);
    isOnline.set(false);
    await expect(data.submitOrder(order('B'), draft.localOrderId)).rejects.toBeInstanceOf(DoneElsewhere);
    expect([orders, poNumbers('queued', 'failed')]).toEqual([['A', 'B'], []]);
  });
});

describe('drafts', () => {
  const save = (poNumber: string, earlier?: ParsedVmiOrder) =>
    data.saveDraftOrder(order(poNumber), 'Scan', earlier?.localOrderId);
  const copied = () => copies.map(({ poNumber }) => poNumber);

  it('have one copy, with all that was saved while it was made', async () => {
    isOnline.set(false);
    const draft = await save('A');
    isOnline.set(true);
    answer = async (request) => {
      // B is saved while the copy of A is being made. That copy still says A, so the next run has
      // to bring B into it without making a second one.
      if (request !== 'POST DraftOrders') return;
      isOnline.set(false);
      await save('B', draft);
      isOnline.set(true);
    };
    await service.submitOfflineOrders();
    expect([copied(), poNumbers('draft')]).toEqual([['A'], ['B']]);
    answer = () => undefined;
    await service.submitOfflineOrders();
    expect(copied()).toEqual(['B']);
    await save('C', draft);
    expect([copied(), poNumbers('draft')]).toEqual([['C'], ['C']]);
  });

  it('are told as not saved only if the organisation refuses them', async () => {
    const draft = await save('A');
    // A refusal leaves the draft as it was before. Without a connection, below, the change is kept
    // on the device and nothing fails.
    answer = (request) => (request === 'PUT DraftOrders' ? 'refused' : 'taken');
    await expect(save('B', draft)).rejects.toMatchObject({ status: 400 });
    expect(poNumbers('draft')).toEqual(['A']);
    answer = () => 'offline';
    await save('C', draft);
    expect(poNumbers('draft')).toEqual(['C']);
  });

  it('get no second copy when the answer to the first was lost', async () => {
    // Just these two are faked, so that the database can go on working with the other timers.
    vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] });
    // The copy is made, but the device doesn't learn its id. Creating another for B would leave
    // two, so the first has to be found again.
    answer = () => 'lost';
    const draft = await save('A');
    answer = () => undefined;
    await save('B', draft); // without waiting for what became of the first
    await vi.advanceTimersByTimeAsync(10_000);
    await soon(() => expect(copied()).toEqual(['B']));
    expect(poNumbers('draft')).toEqual(['B']);
  });

  it.each([true, false])('go with their copy once ordered, also while that is made (online: %s)', async (online) => {
    isOnline.set(false);
    const draft = await save('A');
    isOnline.set(true);
    answer = async (request) => {
      if (request !== 'POST DraftOrders') return;
      answer = () => undefined;
      isOnline.set(online);
      // The draft is ordered while its first copy is under way. That copy appears after the order
      // was placed, and has to be deleted all the same.
      await data.submitOrder(order('A'), draft.localOrderId);
      isOnline.set(true);
    };
    await service.submitOfflineOrders();
    await service.submitOfflineOrders();
    await soon(() => expect([orders, copies, poNumbers('draft', 'retired')]).toEqual([['A'], [], []]));
  });

  it('follow other devices, but for what is newer here', async () => {
    const [edited, other, gone] = [await save('edited'), await save('other'), await save('gone')];
    isOnline.set(false);
    await save('newer', edited);
    await data.submitOrder(order('ordered'), other.localOrderId);
    isOnline.set(true);
    const [copy] = copies;
    // Elsewhere 'gone' was deleted, 'elsewhere' was added and a quote was made. So the draft
    // 'gone' goes, and the quote doesn't become a draft. The copy of 'other' still exists, but its
    // draft was ordered here and must not return; 'newer' isn't overwritten by its older copy.
    copies = copies.filter(({ id }) => id !== gone.salesforceId);
    copies.push(
      { ...copy, id: 'x', poNumber: 'elsewhere', orderType: ' cycle count ' },
      { ...copy, orderType: 'Quote' },
    );
    await data.retrieveVmiDraftOrders();
    expect(poNumbers('draft').sort()).toEqual(['elsewhere', 'newer']);
  });

  it('keep the unit of their prices, which the copy lacks', async () => {
    await save('A');
    expect(copies[0].products[0]).not.toHaveProperty('PriceUOM');
    // Taking over the copy as it is would drop the unit 'M' from the draft on the device.
    await data.retrieveVmiDraftOrders();
    expect(store.orders('draft')[0].products[0].PriceUOM).toBe('M');
  });

  it('stay as they are if one copy cannot be read', async () => {
    await save('A');
    // The answer lacks the copy of A and has one with an unreadable date. Applying just the
    // readable part would remove the draft A, so nothing of it may be applied.
    copies = [{ ...copies[0], id: 'x', createdDate: 'never' }];
    await expect(data.retrieveVmiDraftOrders()).rejects.toThrow();
    expect(poNumbers('draft')).toEqual(['A']);
  });
});
