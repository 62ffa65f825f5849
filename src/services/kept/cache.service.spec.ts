/*
 * Runs the store, and the service on top of it, against an in-memory IndexedDB that the first
 * import installs globally. Two signals stand for the connection and the signed-in user, so a test
 * changes either without rebuilding anything. Injected services are new for each test, but the
 * database outlives them, hence the clearing at the start. The second half logs users in and out,
 * then reads what is left on the device.
 */
import 'fake-indexeddb/auto';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import { GeneralDataService } from '../organisation/general-data.service';
import { CacheStore } from './cache-store';
import { CacheService } from './cache.service';

const isOnline = signal(true);
const data = signal<{ user: { Id: string } } | undefined>(undefined);
let store: CacheStore;

beforeEach(async () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: DeviceUtil, useValue: { isOnline, isBrowser: () => true } },
      { provide: GeneralDataService, useValue: { data } },
    ],
  });
  store = TestBed.inject(CacheStore);
  // `orders` goes by its group; `kept` is named because it is also written without one.
  await store.remove({ keys: ['sf-user-id', 'userHasLoggedIn', 'kept'], groups: ['vmi-order'] });
});

describe('the store', () => {
  it('keeps structured values and removes a group alone', async () => {
    await store.write('orders', new Map([['a', [new Date(0)]]]), 'vmi-order');
    await store.write('kept', 'x');
    expect(await store.read('orders')).toEqual(new Map([['a', [new Date(0)]]]));
    await store.remove({ groups: ['vmi-order'] });
    expect([await store.read('orders'), await store.read('kept')]).toEqual([null, 'x']);
  });

  // Only null and undefined leave the old value; a check for truthiness in `change` would keep 'x'
  // here.
  it.each([0, '', false])('replaces a value by %j', async (empty) => {
    await store.write('kept', 'x');
    await store.write('kept', empty);
    expect(await store.read('kept')).toBe(empty);
  });

  it('loses no change when several are made at once', async () => {
    // Reading and writing share one transaction, and those on the same store run one after
    // another: the list grows from [1] to [1, 2] to [1, 2, 3].
    const add = (item: number) => store.change<number[]>('kept', (list) => [...(list ?? []), item], 'vmi-order');
    await Promise.all([1, 2, 3].map(add));
    const refused = store.change('kept', () => {
      throw new Error('no');
    });
    await expect(refused).rejects.toThrow('no');
    expect(await store.read('kept')).toEqual([1, 2, 3]);
  });

  it('ends a value after a year, but not without a connection', async () => {
    const now = Date.now();
    await store.write('kept', 'x');
    const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 366 * 24 * 60 * 60 * 1000);
    expect(await store.read('kept')).toBeNull();
    isOnline.set(false);
    expect(await store.read('kept')).toBe('x');
    isOnline.set(true);
    clock.mockRestore();
  });
});

describe('whose data is on the device', () => {
  const login = (Id: string) => {
    data.set({ user: { Id } });
    return TestBed.inject(CacheService).verifyUserIdForCache();
  };
  const kept = () => Promise.all([store.read('sf-user-id'), store.read('userHasLoggedIn'), store.read('orders')]);

  beforeEach(() => store.write('orders', ['queued'], 'vmi-order'));

  it('knows a returning user', async () => {
    expect([await login('005A'), await login(' 005a ')]).toEqual([true, true]);
    expect(await kept()).toEqual([' 005a ', true, ['queued']]);
  });

  it("removes another user's data before it marks it as the new user's", async () => {
    await login('005A');
    expect(await login('005B')).toBe(false);
    expect(await kept()).toEqual(['005B', true, null]);
  });

  it("leaves the data marked as the other user's while it cannot be removed", async () => {
    await login('005A');
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const remove = vi.spyOn(store, 'remove').mockRejectedValue(new Error('full'));
    // The first refusal returns before the marker is written, so the second login still compares
    // 005B with 005A. Had the marker changed, it would answer true with the other user's orders in
    // place.
    expect([await login('005B'), await login('005B')]).toEqual([false, false]);
    expect(await kept()).toEqual(['005A', true, ['queued']]);
    remove.mockRestore();
  });

  it('still knows a user who only has no use for offline data', async () => {
    await login('005A');
    const events = TestBed.inject(EventBus);
    // Subscribes first: the removal goes on after `publish` has returned, and this event tells of
    // its end.
    const done = new Promise((resolve) => events.on('deleteCacheDone', resolve));
    events.publish('deleteCache');
    await done;
    expect(await kept()).toEqual(['005A', true, null]);
  });

  it('keeps nothing of a user whose data still loads at the logout', async () => {
    // Not awaited: the login is still reading the marker when `publish` closes the database. Its
    // later writes run but are dropped, as are those of the second login, since the closing lasts
    // as long as the injected database.
    const loading = login('005A');
    TestBed.inject(EventBus).publish('deleteCache', true);
    await loading;
    await login('005A');
    expect(await kept()).toEqual([null, null, null]);
  });

  it.each([false, true])('forgets the user at a logout; a failure (%s) does not hold it up', async (fails) => {
    await login('005A');
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    const remove = vi.spyOn(store, 'remove');
    if (fails) remove.mockRejectedValue(new Error('full'));
    const events = TestBed.inject(EventBus);
    const done = new Promise((resolve) => events.on('deleteCacheDone', resolve));
    events.publish('deleteCache', true);
    expect(await done).toBe(true);
    remove.mockRestore();
    // After a failure the marker stays, so a different user's login would still start with a
    // removal.
    expect(await store.read('sf-user-id')).toBe(fails ? '005A' : null);
  });
});
