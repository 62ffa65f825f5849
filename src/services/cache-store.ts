import { Injectable, inject } from '@angular/core';
import { openDB } from 'idb';
import type { DBSchema, IDBPDatabase } from 'idb';
import { DeviceUtil } from './device-util';

const DATABASE = 'cache';
const LIFETIME = 365 * 24 * 60 * 60 * 1000;

interface Entry {
  value: unknown;
  group?: string;
  savedAt: number;
}

interface CacheSchema extends DBSchema {
  entries: { key: string; value: Entry; indexes: { group: string } };
}

/**
 * Keeps values on the device for a year after they were last written; without a connection also longer.
 * A value may be whatever the browser can clone: records, lists, dates and maps need no text form.
 */
@Injectable({ providedIn: 'root' })
export class CacheStore {
  private readonly device = inject(DeviceUtil);
  private closed = false;
  private opened?: Promise<IDBPDatabase<CacheSchema>>;

  async read<T>(key: string): Promise<T | null> {
    const entry = await (await this.open()).get('entries', key);
    if (!entry || (this.device.isOnline() && Date.now() - entry.savedAt > LIFETIME)) return null;
    return entry.value as T;
  }

  /** Null and undefined are no values: the earlier one stays. */
  async write(key: string, value: unknown, group?: string): Promise<void> {
    if (value === null || value === undefined) return;
    const database = await this.open();
    if (this.closed) return;
    await database.put('entries', { value, savedAt: Date.now(), ...(group && { group }) }, key);
  }

  /** Stores nothing from now on: what still loads during a logout must not stay on the device. */
  close(): void {
    this.closed = true;
  }

  /** Removes the keys and whole groups together: all of them or, when it fails, none. */
  async remove({ keys = [], groups = [] }: { keys?: readonly string[]; groups?: readonly string[] }): Promise<void> {
    const transaction = (await this.open()).transaction('entries', 'readwrite');
    const grouped = await Promise.all(groups.map((group) => transaction.store.index('group').getAllKeys(group)));
    await Promise.all([...[...keys, ...grouped.flat()].map((key) => transaction.store.delete(key)), transaction.done]);
  }

  private open(): Promise<IDBPDatabase<CacheSchema>> {
    const forget = () => (this.opened = undefined);
    this.opened ??= openDB<CacheSchema>(DATABASE, 1, {
      upgrade: (database) => database.createObjectStore('entries').createIndex('group', 'group'),
      // The system may close the database of an app in the background.
      terminated: forget,
    }).catch((error) => {
      forget();
      throw error;
    });
    return this.opened;
  }
}
