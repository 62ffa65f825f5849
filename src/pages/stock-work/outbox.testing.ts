/*
 * Simulates an organisation's server and the devices that talk to it, in one process, so that the
 * real outbox, drafts, work store and caches can run against them. A Device opens Windows, and
 * each Window builds an injector with its own service instances, in which the backend client,
 * database, locks and messages are replaced. A request goes through the window's open and online
 * checks to Organisation.ask, which logs it, lets the answer hook decide its fate and may run
 * Organisation.do. Windows of one device share its locks and storage conditions. Set hooks such as
 * answer, killAtWrite and room before the step they are to affect.
 */
import 'fake-indexeddb/auto';
import { Injector, signal } from '@angular/core';
import type { Provider, Type } from '@angular/core';
import type { IDBPTransaction } from 'idb';
import { BackendError } from '../../services/backend-error';
import { DeviceUtil } from '../../services/device-util';
import { EventBus } from '../../services/events';
import { CacheStore } from '../../services/kept/cache-store';
import { CacheService } from '../../services/kept/cache.service';
import { DeviceDatabase } from '../../services/kept/device-database';
import type { DeviceStores } from '../../services/kept/device-database';
import { DeviceLocks } from '../../services/kept/device-locks';
import { VmiCache } from '../../services/kept/vmi-cache';
import { Messages } from '../../services/messages';
import { Modals } from '../../services/navigation/modals';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LoginService } from '../../services/organisation/login.service';
import type { DraftOrder } from './draft-order';
import { VmiDrafts } from './drafts';
import { LostAnswers } from './lost-answers';
import { Outbox } from './outbox';
import { isCheckout, mayTakePart } from './tool-records';
import type { VmiTool } from './tool-records';
import { ToolRegister } from './tool-register';
import type { ToolTransactionContent, ToolTransactionType, TransactionTool, VmiOrderContent } from './work-records';
import { WorkRequests } from './work-requests';
import { VmiWorkStore } from './work-store';

/** How the organisation answers: "late" requests arrive seconds after their connection broke. */
export type Answer = 'taken' | 'refused' | 'lost' | 'late' | 'offline' | 'ended' | 'busy';

export const USER = '0055e0000000001AAA';
/**
 * Code that awaits this stops there for good: neither its catch nor its finally blocks run, just
 * as when a window is gone.
 */
const never = () => new Promise<never>(() => undefined);
/**
 * Status 0 stands for offline, lost and late alike, so the sender cannot tell from the error
 * whether the work was done.
 */
const noReply = () => new BackendError(0, '');

/**
 * Services that are not listed here, and have no branch of their own in do, are handled there as
 * requests for draft copies.
 */
const toolServices: Record<string, ToolTransactionType> = {
  VmiCheckoutTools: 'tool-checkout',
  VmiCheckinTools: 'tool-checkin',
  VmiCheckoutToolsMaintenance: 'maintenance-checkout',
  VmiCheckinToolsMaintenance: 'maintenance-checkin',
};

/** What the organisation has, and whose login has brought it there. */
export class Organisation {
  /**
   * Nothing is checked for duplicates: an order that is submitted twice stands here twice.
   */
  orders: { userId: string; poNumber: string; jobNumber: string; notes: string }[] = [];
  /** By user. */
  copies = new Map<string, DraftOrder[]>();
  tools: VmiTool[] = [];
  /** How tools were taken and returned; the notes tell by which transaction. */
  moves: { type: ToolTransactionType; assetNumber: string; userId: string; notes?: string | null; at: number }[] = [];
  /**
   * Holds requests in the order they were made, including refused and unanswered ones. What a
   * window without a connection tries to send does not get here.
   */
  log: string[] = [];
  /** How far the device's clock is behind, in milliseconds. */
  isAheadBy = 0;
  now = () => Date.now() + this.isAheadBy;
  private drafts = 0;

  /** Runs before a request is done, and tells how it is answered. */
  answer: (request: string) => Answer | void | Promise<Answer | void> = () => undefined;

  /**
   * Because the hook is awaited, a promise it returns holds the request back until it settles.
   * Returning nothing means "taken". The work is run for "taken", "lost" and "late"; the other
   * answers leave the organisation unchanged.
   */
  async ask(request: string, work: () => unknown): Promise<unknown> {
    this.log.push(request);
    const how = (await this.answer(request)) ?? 'taken';
    if (how === 'offline') throw noReply();
    if (how === 'refused') throw new BackendError(400, 'no');
    if (how === 'ended') throw new BackendError(401, '');
    if (how === 'busy') throw new BackendError(503, '');
    if (how === 'late') {
      // The sender has its error at once, while the work follows 5 seconds later, so a repeated
      // request can overtake the first one. An error thrown in a timer would reach no caller,
      // hence the catch.
      setTimeout(() => {
        try {
          work();
        } catch {
          // Nobody hears of the refusal.
        }
      }, 5000);
      throw noReply();
    }
    // The copy keeps a window from changing the organisation's own objects through a reply. If the
    // work itself throws, that error is what the sender gets, even when the answer was to be lost.
    const reply = structuredClone(work());
    if (how === 'lost') throw noReply();
    return reply;
  }

  do(userId: string, method: string, path: string, body: Record<string, unknown>): unknown {
    // The third piece between slashes names the service: "/a/GetTools/b" splits into "", "a",
    // "GetTools", "b".
    const service = path.split('/')[2];
    if (service === 'SubmitVmiOrder') {
      const { poNumber, jobNumber, notes } = body as Record<string, string>;
      return this.orders.push({ userId, poNumber, jobNumber, notes });
    }
    if (service === 'ToolCatalogs') return [{ toolCatalogId: 'crib', numberOfTools: this.tools.length }];
    if (service === 'GetTools') return this.tools;
    const transaction = toolServices[service];
    // The tools arrive as JSON text within the body; notes and employee number are read from the
    // body itself.
    if (transaction) return this.move(transaction, userId, JSON.parse(body['toolsString'] as string), body);
    // Whatever matched nothing above concerns this user's draft copies, so a new service needs its
    // branch before this line.
    const copies = this.copies.get(userId) ?? [];
    if (method === 'GET') return copies;
    const keep = (next: DraftOrder[]) => void this.copies.set(userId, next);
    // The id is recognised at the end of the path. Deleting a copy that is already gone changes
    // nothing and is no error, so a deletion can be repeated.
    if (method === 'DELETE') return keep(copies.filter(({ id }) => !path.endsWith(id!)));
    const copy = { createdDate: '2026-03-02T10:00:00.000+0000', ...body } as unknown as DraftOrder;
    // New ids run draft1, draft2 and so on, with one count for all users, so two users never get
    // the same new id.
    const id = copy.id ?? `draft${++this.drafts}`;
    // Updating a copy that has been deleted is refused before anything is stored; otherwise the
    // update would bring it back.
    if (method === 'PUT' && !copies.some((each) => each.id === id)) throw new BackendError(404, '');
    // A changed copy moves to the end: with copies a and b, updating a leaves b, a.
    keep([...copies.filter((each) => each.id !== id), { ...copy, id }]);
    // The quotes are part of the reply, as in the JSON text of a string.
    return `"${id}"`;
  }

  /** Each tool is taken or returned, or refused, by itself. */
  move(type: ToolTransactionType, userId: string, sent: TransactionTool[], details: ToolDetails = {}) {
    const { notes, employeeNumber } = details;
    // This is the day in UTC by the organisation's clock, so isAheadBy can move it to another date
    // than the device has.
    const today = new Date(this.now()).toISOString().slice(0, 10);
    const traces: Record<ToolTransactionType, Partial<VmiTool>> = {
      'tool-checkout': { lastCheckOutBy: employeeNumber || `User ${userId}`, lastCheckOutDate: today },
      'tool-checkin': { lastCheckInDate: today },
      'maintenance-checkout': { underMaintenance: true, maintCheckOutDate: today },
      'maintenance-checkin': { underMaintenance: false, maintCheckInDate: today },
    };
    // Tools are handled one after another, and each sees what the previous one left behind. An
    // asset number that occurs twice in one request is judged the second time by its new state.
    return sent.map(({ assetNumber, estimatedReturnDate, lastServiceDate, maintenanceDueDate }) => {
      const tool = this.tools.find((each) => each.assetNumber === assetNumber);
      // An unknown tool and one that may not take part get the same answer. The rest of the
      // request goes on.
      if (!tool || !mayTakePart(tool, type)) return { status: 'FAILED', assetNumber, errorMessage: 'Not possible now' };
      const isAvailable = !isCheckout(type);
      // Service days come from the request for this type alone; for the others the tool keeps its
      // own. A day left out here clears the one the tool had.
      const days = type === 'maintenance-checkin' ? { lastServiceDate, maintenanceDueDate } : {};
      // Later parts win over earlier ones. The return date is overwritten each time: "05/01/2026"
      // becomes "2026-05-01", a text already in that form stays as it is, and none sent gives
      // null.
      const moved = { ...tool, ...traces[type], ...days, isAvailable, estimatedReturnDate: dayOf(estimatedReturnDate) };
      this.tools = this.tools.map((each) => (each === tool ? (moved as VmiTool) : each));
      this.moves.push({ type, assetNumber, userId, notes, at: this.now() });
      return { status: 'SUCCESS', assetNumber };
    });
  }
}
type ToolDetails = Pick<ToolTransactionContent, 'notes' | 'employeeNumber'>;
/** Days are sent as they are shown. */
const dayOf = (text?: string | null) => (text ? text.replace(/(\d\d)\/(\d\d)\/(\d{4})/, '$3-$1-$2') : null);

/** A phone or browser with the application's windows, which share what it stores. */
export class Device {
  /**
   * Locks by name. The entry of a closed window may remain, so ask isHeld, which also looks at the
   * owner, and not the map alone.
   */
  private readonly held = new Map<string, { owner: Window; over: Promise<void> }>();
  readonly windows: Window[] = [];
  /** How many changes and readings of what it stores are under way. */
  storing = 0;
  /** What can be written: also in a full one, work can be removed. */
  room: 'enough' | 'for nothing new' | 'none' = 'enough';
  /** For a while it can neither be read nor written. */
  isStorageLost = false;
  /** Closes the window before or after it has written something. */
  killAtWrite: (window: Window) => 'before' | 'after' | undefined = () => undefined;

  constructor(readonly organisation: Organisation) {}

  /** The application starts in a further window, with this user's data. */
  open(userId = USER): Window {
    const window = new Window(this, userId);
    this.windows.push(window);
    return window;
  }

  isAtWork = () => [...this.held].some(([name, { owner }]) => name.startsWith('vmi-work') && owner.isOpen());
  isHeld = (name: string) => !!this.held.get(name)?.owner.isOpen();

  locksOf(owner: Window): Pick<DeviceLocks, 'hold' | 'tryToHold'> {
    const isFree = (name: string) => !this.isHeld(name);
    const hold = async <Result>(name: string, work: () => Promise<Result>): Promise<Result> => {
      // Work in a closed window may never end, so its closing must wake the waiters too. Several
      // can wake together, and the first takes the lock; the others have to check again.
      while (!isFree(name)) await Promise.race([this.held.get(name)!.over, this.held.get(name)!.owner.closed]);
      const result = work();
      const lock = { owner, over: Promise.resolve() };
      // After its owner was closed, a lock may have passed to another window. Work that still ends
      // late must not remove the new holder's entry.
      const letGo = () => void (this.held.get(name) === lock && this.held.delete(name));
      // Settles without an error even if the work fails, so that waiters do not inherit the
      // failure.
      lock.over = result.then(letGo, letGo);
      this.held.set(name, lock);
      // The caller hears of the end once the lock is released, and can therefore take it again
      // straight away.
      return result.finally(() => lock.over);
    };
    // If the lock is taken, the work is not started and the result is undefined, with no waiting.
    return { hold, tryToHold: async (name, work) => (isFree(name) ? hold(name, work) : undefined) };
  }
}

export class Window {
  /**
   * The services see this same signal through DeviceUtil, so switching it changes both what they
   * are told and whether requests get out.
   */
  readonly isOnline = signal(true);
  readonly toasts: string[] = [];
  /** Whose login sends requests; another user's data may still be shown. */
  login: string;
  /** Settles when the window is closed: from then on, nothing in it goes on. */
  readonly closed: Promise<void>;
  close!: () => void;
  private open = true;

  readonly outbox: Outbox;
  readonly drafts: VmiDrafts;
  readonly store: VmiWorkStore;
  readonly cache: VmiCache;
  readonly cacheService: CacheService;

  constructor(
    device: Device,
    public userId: string,
  ) {
    this.login = userId;
    // The promise runs its function at once, so close is set before anything below can use it. The
    // window counts as closed before those waiting for closed go on.
    this.closed = new Promise((resolve) => (this.close = () => resolve(void (this.open = false))));
    const { organisation } = device;
    // Checks before and after the work: a closed window starts nothing, and learns neither result
    // nor error of what was under way. The work itself is not undone.
    const ifOpen = async <Result>(work: () => Promise<Result>): Promise<Result> => {
      if (!this.open) return never();
      const result = await work().catch((error: unknown) => (this.open ? Promise.reject(error) : never()));
      return this.open ? result : never();
    };
    const ask = (request: string, work: () => unknown) =>
      ifOpen(async () => {
        // Fails before the organisation is asked, so there is no log entry and the answer hook is
        // not called, unlike with the answer "offline".
        if (!this.isOnline()) throw noReply();
        return organisation.ask(request, work);
      });
    const data = () => ({ user: { Id: this.userId } });
    const provide = (token: unknown, useValue: unknown) => ({ provide: token, useValue }) as Provider;
    // The injector has no parent, so a further service that one of these needs must be listed here
    // or provided below.
    const classes: Type<unknown>[] = [
      ...[
        CacheService,
        CacheStore,
        EventBus,
        LostAnswers,
        Outbox,
        ToolRegister,
        VmiCache,
        VmiDrafts,
        VmiWorkStore,
        WorkRequests,
      ],
    ];
    const database = new DeviceDatabase();
    // The count falls again after success and failure alike, also when the window has been closed
    // meanwhile. Work refused for lost storage is not counted.
    const storing = async <Result>(store: () => Promise<Result>) => {
      if (device.isStorageLost) throw new DOMException('Connection to Indexed Database server lost', 'UnknownError');
      device.storing++;
      return store().finally(() => device.storing--);
    };
    const stores = {
      read: (...work: Parameters<DeviceDatabase['read']>) => ifOpen(() => storing(() => database.read(...work))),
      change: ([...stores]: ['vmi-work'], work: Work, options: object) =>
        ifOpen(async () => {
          // Asked once for each change. With "before" nothing is written; with "after" the change
          // is finished, but the window is closed before its code can hear of it.
          const killed = device.killAtWrite(this);
          if (killed === 'before') this.close();
          if (!this.open) return never();
          const done = storing(() => database.change(stores, (all) => work(withRoom(device.room, all)), options));
          return done.finally(() => killed && this.close());
        }),
      close: () => database.close(),
    };
    const injector = Injector.create({
      providers: [
        ...classes,
        provide(DeviceDatabase, stores),
        provide(DeviceLocks, device.locksOf(this)),
        provide(BackendClient, {
          apex: (method: string, path: string, body: Record<string, unknown> = {}) => {
            // The login is read when the request is made, so one that arrives late still counts
            // for whoever sent it.
            const { login } = this;
            return ask(`${method} ${path.split('/')[2]}`, () => organisation.do(login, method, path, body));
          },
        }),
        provide(DeviceUtil, { isOnline: this.isOnline, isBrowser: () => true }),
        provide(GeneralDataService, {
          data,
          getUser: () => ({ Id: this.userId, FirstName: 'User', LastName: this.userId }),
          getGeneralDataLocal: data,
          // The login, whereas getUser tells whose data is shown; they differ once either has been
          // changed.
          getUserId: () => this.login,
          requireActiveAccount: () => ({ Customer__c: 'customer' }),
          getCustomer: () => ask('customer', () => ({ ZUV_Customer_ID__c: '21193' })),
          getActiveProfitCenter: () => ({ PC_Location_Number__c: '0417' }),
          getPermissibleVmiAccounts: () => [],
        }),
        provide(LoginService, { isDeclined: () => false }),
        provide(Messages, {
          toast: ({ message }: { message: string }) => ifOpen(async () => this.toasts.push(message)),
        }),
        provide(Modals, {}),
      ],
    });
    this.outbox = injector.get(Outbox);
    this.drafts = injector.get(VmiDrafts);
    this.store = injector.get(VmiWorkStore);
    this.cache = injector.get(VmiCache);
    this.cacheService = injector.get(CacheService);
  }

  isOpen = () => this.open;

  poNumbers(...states: Parameters<VmiWorkStore['orders']>): string[] {
    return this.store.orders(...states).map(({ formData }) => formData.poNumber);
  }
}

type Work = (transaction: StoredWork) => Promise<unknown>;
type StoredWork = IDBPTransaction<DeviceStores, ['vmi-work'], 'readwrite'>;

/**
 * In a device short of room, only putting records is restricted. Reading and deleting reach the
 * real store, so work can still be removed.
 */
function withRoom(room: Device['room'], transaction: StoredWork): StoredWork {
  if (room === 'enough') return transaction;
  const change = <Target extends object>(target: Target, name: string, value: (now: unknown) => unknown) =>
    new Proxy(target, {
      get: (_, key) => {
        const now = Reflect.get(target, key) as unknown;
        if (key === name) return value(now);
        // Methods are bound to the real object, because those of IndexedDB do not work with a
        // proxy as their "this".
        return typeof now === 'function' ? now.bind(target) : now;
      },
    });
  const { store } = transaction;
  const put = async (record: Parameters<typeof store.put>[0]) => {
    // A record whose key is already stored can still be changed under "for nothing new"; under
    // "none" this fails as well. The key is looked up in the same transaction, which keeps it
    // active until the put.
    if (room === 'none' || !(await store.getKey(record.localOrderId)))
      throw new DOMException('No room left', 'QuotaExceededError');
    return store.put(record);
  };
  return change(transaction, 'store', () => change(store, 'put', () => put));
}

/**
 * All orders made below share this one object, so a change to it in one shows in the others.
 */
const line = { sku: '50101', QtyOrdered: 3, Price: 92.33, PriceUOM: 'M' };
export const order = (poNumber: string): VmiOrderContent => ({
  type: 'replenishment',
  accountNumber: '21193000',
  formData: { poNumber, jobNumber: 'J', employeeNumber: 'E', notes: '', customFields: { Truck: 'Truck 1' } },
  products: [line],
});

export const checkout = (...assetNumbers: string[]): ToolTransactionContent => ({
  type: 'tool-checkout',
  accountId: 'account',
  tools: assetNumbers.map((assetNumber) => ({ assetNumber, estimatedReturnDate: '2026-05-01' })),
});
/**
 * The catalogue id matches the one ToolCatalogs answers with. Put the tool into the organisation's
 * tools before moving it, or the move is answered with FAILED.
 */
export const tool = (assetNumber: string): VmiTool => ({
  toolId: assetNumber,
  toolCatalogId: 'crib',
  assetNumber,
  isActive: true,
  isAvailable: true,
  underMaintenance: false,
});
