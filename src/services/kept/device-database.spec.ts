/*
 * Opens databases with one or two steps, whose number is the version asked for, so that a single
 * test can play an older and a newer window on the same name. The in-memory IndexedDB keeps its
 * databases between tests, so each test takes a new name.
 */
import 'fake-indexeddb/auto';
import type { DBSchema, IDBPDatabase } from 'idb';
import { SteppedDatabase } from './device-database';
import type { Step } from './device-database';

interface Stores extends DBSchema {
  old: { key: string; value: string };
  added: { key: string; value: string };
}
const first: Step = (database) => void database.createObjectStore('old');
const second: Step = (database) => void database.createObjectStore('added');
let count = 0;
let name: string;

beforeEach(() => (name = `test-${++count}`));

it('grows while an older window has it open, which goes on using it', async () => {
  const older = new SteppedDatabase<Stores>(name, [first]);
  await (await older.open()).put('old', 'kept', 'key');
  // Asking for version 2 makes the older connection close itself; only `second` runs, as the
  // database is already at 1.
  const newer = await new SteppedDatabase<Stores>(name, [first, second]).open();
  expect([await newer.get('old', 'key'), await newer.get('added', 'key')]).toEqual(['kept', undefined]);
  // Connects again: version 1 is refused by now, so it takes the version that is there.
  await (await older.open()).put('old', 'changed', 'key');
  expect(await newer.get('old', 'key')).toBe('changed');
});

it('lets nobody wait for a window that does not give way, and opens when that is closed', async () => {
  const stubborn = await new Promise<IDBDatabase>((resolve) => {
    const request = indexedDB.open(name, 1);
    request.onupgradeneeded = () => request.result.createObjectStore('old');
    request.onsuccess = () => resolve(request.result);
  });
  const newer = new SteppedDatabase<Stores>(name, [first, second]);
  // Rejects after the three seconds that older windows get, while the request itself stays
  // pending.
  await expect(newer.open()).rejects.toThrow('Another window');
  stubborn.close();
  // Polled because the pending request replaces the refused answer only once the upgrade has run.
  await vi.waitFor(async () => expect((await newer.open()).version).toBe(2));
});

it.each<[string, (database: IDBPDatabase<Stores>) => unknown]>([
  ['refuses transactions', (database) => database.close()],
  [
    'fails their requests',
    () =>
      vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
        throw new DOMException('Connection to Indexed Database server lost', 'UnknownError');
      }),
  ],
])('goes on with a new connection when a lost one %s', async (_, lose) => {
  const database = new SteppedDatabase<Stores>(name, [first]);
  const lost = await database.open();
  lose(lost);
  // The first attempt fails on the lost connection, and the repeated one gets through on a new
  // one.
  await database.use(async (opened) => opened.put('old', 'kept', 'key'));
  const renewed = await database.open();
  expect([renewed === lost, await renewed.get('old', 'key')]).toEqual([false, 'kept']);
});
