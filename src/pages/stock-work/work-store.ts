import { Injectable, inject, signal } from '@angular/core';
import { logFault } from '../../services/backend-error';
import { DeviceDatabase } from '../../services/device-database';
import { GeneralDataService } from '../../services/general-data.service';
import { isOrder } from './work-records';
import type { OfflineToolTransaction, ParsedVmiOrder, VmiWork, WorkState } from './work-records';

declare module '../../services/device-database' {
  interface DeviceStores {
    'vmi-work': { key: string; value: VmiWork };
  }
}

const lockOf = (localOrderId: string) => `vmi-work ${localOrderId}`;

/** Sends a record while the user waits for it; one at a time, in all windows. */
export async function whileOnScreen(localOrderId: string, send: () => Promise<void>): Promise<void> {
  await navigator.locks.request(lockOf(localOrderId), send);
}

/** The signed-in user's work on this device: what waits for a connection, what has failed, and drafts. */
@Injectable({ providedIn: 'root' })
export class VmiWorkStore {
  private readonly database = inject(DeviceDatabase);
  private readonly generalData = inject(GeneralDataService);
  private readonly all = signal<readonly VmiWork[] | undefined>(undefined);

  private readonly otherWindows = new BroadcastChannel('vmi-work');

  constructor() {
    this.otherWindows.onmessage = () => void (this.isLoaded() && this.load().catch(logFault));
  }

  /** Until it has been read once, the lists are empty without saying anything. */
  readonly isLoaded = () => this.all() !== undefined;

  /** The newest first. Screens that show it follow every change. */
  orders(...states: WorkState[]): ParsedVmiOrder[] {
    return this.list(states).filter(isOrder);
  }

  toolTransactions(...states: WorkState[]): OfflineToolTransaction[] {
    return this.list(states).filter((work): work is OfflineToolTransaction => !isOrder(work));
  }

  /** Reads the device anew; fails if it can't be read. */
  async load(): Promise<void> {
    await this.change(() => undefined);
  }

  get(localOrderId: string): Promise<VmiWork | undefined> {
    return this.change((work) => work.get(localOrderId));
  }

  async remove(localOrderId: string): Promise<void> {
    await this.change((work) => work.delete(localOrderId));
  }

  /** Changes a record unless it is gone. */
  async edit(localOrderId: string, changes: Partial<ParsedVmiOrder> | Partial<OfflineToolTransaction>): Promise<void> {
    await this.change((work) => {
      const before = work.get(localOrderId);
      if (before) work.set(localOrderId, { ...before, ...changes } as VmiWork);
    });
  }

  /**
   * Settles when what `edit` puts into the map or takes out of it is stored, all of it together. Records are replaced,
   * never changed in place.
   */
  async change<Result>(edit: (work: Map<string, VmiWork>) => Result): Promise<Result> {
    const userId = this.generalData.getUser().Id;
    const { work, result, isChanged } = await this.database.change(['vmi-work'], async ({ store }) => {
      const before = (await store.getAll()).filter((each) => each.userId === userId);
      const work = new Map(before.map((each) => [each.localOrderId, each]));
      const result = edit(work);
      const changes = [
        ...[...work.values()].filter((each) => !before.includes(each)).map((each) => store.put(each)),
        ...before.filter((each) => !work.has(each.localOrderId)).map((each) => store.delete(each.localOrderId)),
      ];
      await Promise.all(changes);
      return { work, result, isChanged: changes.length > 0 };
    });
    if (isChanged) this.otherWindows.postMessage('changed');
    this.all.set([...work.values()]);
    return result;
  }

  /** Nobody knows whether the organisation has what was being sent when the application was closed. */
  async findInterrupted(): Promise<VmiWork[]> {
    const sending = await this.change((work) => [...work.values()].filter(({ state }) => state === 'sending'));
    const { held = [] } = await navigator.locks.query(); // after the records: each has its lock before it is stored
    const isInterrupted = ({ localOrderId }: VmiWork) => !held.some(({ name }) => name === lockOf(localOrderId));
    return this.change((work) => {
      const interrupted = sending
        .filter(isInterrupted)
        .filter(({ localOrderId }) => work.get(localOrderId)?.state === 'sending');
      for (const each of interrupted) work.set(each.localOrderId, { ...each, state: 'failed', mayHaveArrived: true });
      return interrupted;
    });
  }

  private list(states: WorkState[]): VmiWork[] {
    return (this.all() ?? [])
      .filter(({ state }) => states.includes(state))
      .sort((a, b) => b.localOrderDate.localeCompare(a.localOrderDate));
  }
}
