import { Injectable, inject } from '@angular/core';
import { DeviceUtil } from '../device-util';
import { DeviceDatabase } from './device-database';
import type { DeviceStores } from './device-database';

const LIFETIME = 365 * 24 * 60 * 60 * 1000;

interface Removal {
  keys?: readonly string[];
  groups?: readonly string[];
  /** Which of the user's work on managed stock and tools goes too. */
  work?: (work: DeviceStores['vmi-work']['value']) => boolean;
}

/**
 * Keeps values on the device for a year after they were last written; without a connection also longer.
 * A value may be whatever the browser can clone: records, lists, dates and maps need no text form.
 */
@Injectable({ providedIn: 'root' })
export class CacheStore {
  private readonly database = inject(DeviceDatabase);
  private readonly device = inject(DeviceUtil);

  async read<T>(key: string): Promise<T | null> {
    return this.valueOf<T>(await this.database.read(['entries'], ({ store }) => store.get(key)));
  }

  /** Null and undefined are no values: the earlier one stays. */
  async write(key: string, value: unknown, group?: string): Promise<void> {
    await this.change(key, () => value, group);
  }

  /**
   * Replaces a value by what the function makes of it (of null where there is none), and gives that. Nothing else,
   * not even in another window, changes the value meanwhile.
   */
  change<T>(key: string, fn: (value: T | null) => T, group?: string): Promise<T> {
    return this.database.change(['entries'], async ({ store }) => {
      const entry = await store.get(key);
      const value = fn(this.valueOf<T>(entry));
      const kept = group ?? entry?.group;
      if (value !== null && value !== undefined)
        await store.put({ value, savedAt: Date.now(), ...(kept && { group: kept }) }, key);
      return value;
    });
  }

  /** Removes all of it together or, when it fails, nothing. */
  async remove({ keys = [], groups = [], work = () => false }: Removal): Promise<void> {
    await this.database.change(
      ['entries', 'vmi-work'],
      async (transaction) => {
        const entries = transaction.objectStore('entries');
        const grouped = await Promise.all(groups.map((group) => entries.index('group').getAllKeys(group)));
        const kept = transaction.objectStore('vmi-work');
        const removed = (await kept.getAll()).filter(work);
        await Promise.all([
          ...[...keys, ...grouped.flat()].map((key) => entries.delete(key)),
          ...removed.map(({ localOrderId }) => kept.delete(localOrderId)),
        ]);
      },
      { isFinal: true },
    );
  }

  private valueOf<T>(entry?: DeviceStores['entries']['value']): T | null {
    if (!entry || (this.device.isOnline() && Date.now() - entry.savedAt > LIFETIME)) return null;
    return entry.value as T;
  }
}
