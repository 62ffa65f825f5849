import { Injectable, inject, signal } from '@angular/core';
import { ExplainedFailure, logFault } from '../../services/backend-error';
import { DeviceDatabase } from '../../services/kept/device-database';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { isOrder } from './work-records';
import type { OfflineToolTransaction, ParsedVmiOrder, VmiWork, WorkState } from './work-records';

declare module '../../services/kept/device-database' {
  interface DeviceStores {
    'vmi-work': { key: string; value: VmiWork; indexes: { userId: string } };
  }
}

/** What it continues is done with: another window, or another device, was quicker. */
export class DoneElsewhere extends ExplainedFailure {
  constructor() {
    super('This was submitted or deleted meanwhile, perhaps in another window or on another device.');
  }
}

/** The draft or failed work that the user goes on with. Ordering it twice must not happen by mistake. */
export function findOpen(work: Map<string, VmiWork>, localOrderId: string): VmiWork {
  const found = work.get(localOrderId);
  if (found?.state !== 'draft' && found?.state !== 'failed') throw new DoneElsewhere();
  return found;
}

type Edit<Result> = (work: Map<string, VmiWork>) => Result;

/** The signed-in user's work on this device: what waits for a connection, what has failed, and drafts. */
@Injectable({ providedIn: 'root' })
export class VmiWorkStore {
  private readonly database = inject(DeviceDatabase);
  private readonly generalData = inject(GeneralDataService);
  /** What the device holds, as it was last read, and for whom. */
  private readonly known = signal<{ userId: string; work: ReadonlyMap<string, VmiWork> } | undefined>(undefined);

  private readonly otherWindows = new BroadcastChannel('vmi-work');

  constructor() {
    this.otherWindows.onmessage = ({ data: ids }: MessageEvent<string[]>) => {
      if (this.isLoaded()) this.read(ids).catch(logFault);
    };
  }

  /** Until it has been read once, the lists are empty without saying anything. */
  readonly isLoaded = () => this.known()?.userId === this.userId;

  /** The newest first. Screens that show it follow every change. */
  orders(...states: WorkState[]): ParsedVmiOrder[] {
    return this.list(...states).filter(isOrder);
  }

  toolTransactions(...states: WorkState[]): OfflineToolTransaction[] {
    return this.list(...states).filter((work): work is OfflineToolTransaction => !isOrder(work));
  }

  list(...states: WorkState[]): VmiWork[] {
    return this.inState(...states).sort((a, b) => b.localOrderDate.localeCompare(a.localOrderDate));
  }

  /** What has become of work that a page still shows as it was; that itself where it is gone. */
  current<Work extends VmiWork>(work: Work): Work {
    return ((this.isLoaded() && this.known()!.work.get(work.localOrderId)) || work) as Work;
  }

  /** What was entered first. */
  oldest(state: WorkState): VmiWork | undefined {
    const work = this.inState(state);
    return work.length
      ? work.reduce((first, each) => (each.localOrderDate < first.localOrderDate ? each : first))
      : undefined;
  }

  /** Reads the device anew; fails if it can't be read. */
  async load(): Promise<void> {
    await this.change(() => undefined);
  }

  async get(localOrderId: string): Promise<VmiWork | undefined> {
    return (await this.read([localOrderId])).get(localOrderId);
  }

  async remove(localOrderId: string): Promise<void> {
    await this.change((work) => work.delete(localOrderId), { of: [localOrderId] });
  }

  /** Changes a record unless it is gone. */
  async edit(localOrderId: string, changes: Partial<ParsedVmiOrder> | Partial<OfflineToolTransaction>): Promise<void> {
    const edit: Edit<void> = (work) => {
      const before = work.get(localOrderId);
      if (before) work.set(localOrderId, { ...before, ...changes } as VmiWork);
    };
    await this.change(edit, { of: [localOrderId] });
  }

  /**
   * Settles when what `edit` puts into the map or takes out of it is stored, all of it together. Records are replaced,
   * never changed in place. The map holds all of the user's work, or the records `of` these ids, whoever's they are:
   * with a full store that is much quicker. `isFinal` is for what has happened already: it is stored also while the
   * user logs out.
   */
  async change<Result>(
    edit: Edit<Result>,
    { of: ids, isFinal }: { of?: string[]; isFinal?: boolean } = {},
  ): Promise<Result> {
    const { userId } = this;
    const change = await this.database.change(
      ['vmi-work'],
      async ({ store }) => {
        const before = ids
          ? (await Promise.all(ids.map((id) => store.get(id)))).filter((each) => each !== undefined)
          : await store.index('userId').getAll(userId);
        const work = new Map(before.map((each) => [each.localOrderId, each]));
        const result = edit(work);
        const written = [...work.values()].filter((each) => !before.includes(each));
        const removed = before.filter((each) => !work.has(each.localOrderId));
        await Promise.all([
          ...written.map((each) => store.put(each)),
          ...removed.map((each) => store.delete(each.localOrderId)),
        ]);
        return { work, result, changed: [...written, ...removed].map(({ localOrderId }) => localOrderId) };
      },
      { isFinal },
    );
    if (change.changed.length) this.otherWindows.postMessage(change.changed);
    this.takeIn(change.work, userId, ids);
    return change.result;
  }

  private async read(ids: string[]): Promise<Map<string, VmiWork>> {
    const found = await this.database.read(['vmi-work'], ({ store }) => Promise.all(ids.map((id) => store.get(id))));
    const work = new Map(found.filter((each) => each !== undefined).map((each) => [each.localOrderId, each]));
    this.takeIn(work, this.userId, ids);
    return work;
  }

  private takeIn(work: Map<string, VmiWork>, userId: string, ids?: string[]): void {
    if (!ids) this.known.set({ userId, work });
    else
      this.known.update((known) => {
        if (!known) return known;
        const all = new Map(known.work);
        for (const id of ids) all.delete(id);
        for (const each of work.values()) if (each.userId === known.userId) all.set(each.localOrderId, each);
        return { userId: known.userId, work: all };
      });
  }

  private inState(...states: WorkState[]): VmiWork[] {
    const known = this.isLoaded() ? [...this.known()!.work.values()] : [];
    return known.filter(({ state }) => states.includes(state));
  }

  private get userId(): string {
    return this.generalData.getUser().Id;
  }
}
