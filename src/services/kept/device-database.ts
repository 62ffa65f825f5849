import { Injectable } from '@angular/core';
import { openDB } from 'idb';
import type { DBSchema, IDBPDatabase, IDBPTransaction, StoreNames } from 'idb';

/**
 * What the device keeps. A feature's own store is made by a further step below; the feature tells what is in it, beside
 * its records:
 *
 *     declare module '../../services/kept/device-database' {
 *       interface DeviceStores { 'its-store': { key: string; value: ItsRecord } }
 *     }
 */
export interface DeviceStores extends DBSchema {
  /** Single values by their key: see `CacheStore`. */
  entries: {
    key: string;
    value: { value: unknown; group?: string; savedAt: number };
    indexes: { group: string };
  };
}

export type DeviceStore = StoreNames<DeviceStores>;
type Work<Mode extends IDBTransactionMode, Names extends DeviceStore[], Result> = (
  transaction: IDBPTransaction<DeviceStores, Names, Mode>,
) => Promise<Result>;
export type Step = (database: IDBPDatabase, transaction: IDBPTransaction<unknown, string[], 'versionchange'>) => void;

/**
 * How the database has come to be: each step raises its version by one. Devices have gone through the earlier steps,
 * so add one at the end and change none. A step only adds stores and indexes: windows with older code go on using
 * the database.
 */
const steps: Step[] = [
  (database) => void database.createObjectStore('entries').createIndex('group', 'group'),
  (database) => void database.createObjectStore('vmi-work', { keyPath: 'localOrderId' }),
  (_, transaction) => void transaction.objectStore('vmi-work').createIndex('userId', 'userId'),
];

/** How long older windows may take to finish what they are writing. */
const GIVE_WAY_TIME = 3000;

const isConnectionLost = (error: unknown) =>
  error instanceof DOMException && ['InvalidStateError', 'UnknownError'].includes(error.name);

/** Keeps a database open whose version grows by steps, in any number of windows with newer or older code. */
export class SteppedDatabase<Stores extends DBSchema> {
  private opened?: Promise<IDBPDatabase<Stores>>;

  constructor(
    private readonly name: string,
    private readonly steps: Step[],
  ) {}

  /** Use the answer at once: the database closes when a newer window needs it, and opens again when next asked for. */
  open(): Promise<IDBPDatabase<Stores>> {
    return (this.opened ??= this.connect());
  }

  /**
   * Does work that can be repeated as long as it has failed: once more, on a new connection, if the last one was lost.
   * It happens to iPhones in the background, which don't always tell.
   */
  async use<Result>(work: (database: IDBPDatabase<Stores>) => Promise<Result>): Promise<Result> {
    const database = await this.open();
    const { opened } = this;
    try {
      return await work(database);
    } catch (error) {
      if (!isConnectionLost(error)) throw error;
      database.close();
      if (this.opened === opened) this.opened = undefined; // nobody else has renewed it yet
      return work(await this.open());
    }
  }

  private connect(): Promise<IDBPDatabase<Stores>> {
    const forget = () => (this.opened = undefined);
    return new Promise((resolve, reject) => {
      const callbacks = {
        // A window of a release that doesn't give way yet: nobody waits until the user closes it.
        blocked: () =>
          setTimeout(() => reject(new Error('Another window keeps the database from being renewed')), GIVE_WAY_TIME),
        blocking: (_current: number, _next: number | null, event: IDBVersionChangeEvent) => {
          forget();
          (event.target as IDBDatabase).close();
        },
        // The system may close the database of an app in the background.
        terminated: forget,
      };
      openDB<Stores>(this.name, this.steps.length, {
        ...callbacks,
        upgrade: (database, from, _to, transaction) =>
          this.steps.slice(from).forEach((step) => step(...([database, transaction] as unknown as Parameters<Step>))),
      })
        .catch((error) => {
          if (error.name !== 'VersionError') throw error;
          return openDB<Stores>(this.name, undefined, callbacks); // newer code has raised the version
        })
        .then((database) => {
          this.opened = Promise.resolve(database); // also if those who asked first were refused
          resolve(database);
        })
        .catch((error) => {
          forget();
          reject(error);
        });
    });
  }
}

/**
 * The device's database. Work gets a transaction, in which it may wait for nothing but the transaction's own
 * requests; if it fails, nothing of it is stored.
 */
@Injectable({ providedIn: 'root' })
export class DeviceDatabase {
  private readonly database = new SteppedDatabase<DeviceStores>('cache', steps);
  private leaving = false;

  async read<Names extends DeviceStore[], Result>(
    stores: [...Names],
    work: Work<'readonly', Names, Result>,
  ): Promise<Result> {
    return this.database.use((database) => {
      const transaction = database.transaction(stores);
      transaction.done.catch(() => undefined); // the work tells of it
      return work(transaction);
    });
  }

  /**
   * Settles when the change is stored. What `isFinal` is stored after `close` too. Work whose connection is lost before
   * it has ended is done once more.
   */
  async change<Names extends DeviceStore[], Result>(
    stores: [...Names],
    work: Work<'readwrite', Names, Result>,
    { isFinal = false } = {},
  ): Promise<Result> {
    const { result, stored } = await this.database.use(async (database) => {
      const transaction = database.transaction(stores, 'readwrite');
      const stored = transaction.done.then(
        () => undefined,
        (error: unknown) => ({ error }),
      );
      const abort = () => {
        try {
          transaction.abort();
        } catch {
          // It has ended by itself.
        }
      };
      let result: Result;
      try {
        result = await work(transaction);
      } catch (error) {
        abort();
        throw error;
      }
      const isDropped = this.leaving && !isFinal;
      if (isDropped) abort();
      return { result, stored: isDropped ? stored.then(() => undefined) : stored };
    });
    const failure = await stored;
    if (failure) throw failure.error;
    return result;
  }

  /** From now on other changes run but aren't stored: what still loads during a logout must not stay on the device. */
  close(): void {
    this.leaving = true;
  }
}
