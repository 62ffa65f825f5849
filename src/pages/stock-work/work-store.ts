import { Injectable, inject, signal } from '@angular/core';
import { ExplainedFailure, logFault } from '../../services/backend-error';
import { DeviceDatabase } from '../../services/kept/device-database';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { isOrder } from './work-records';
import type { KeptOrder, KeptTransaction, VmiWork } from './work-records';
import { isOpen } from './work-states';
import type { WorkState } from './work-states';

declare module '../../services/kept/device-database' {
  interface DeviceStores {
    'vmi-work': { key: string; value: StoredWork; indexes: { userId: string } };
  }
}

/** Work as the device holds it: earlier releases have named some members so, and may be open in another window. */
type Stored<Work extends VmiWork> = Omit<Work, 'id' | 'enteredAt' | 'source'> & {
  localOrderId: string;
  localOrderDate: string;
  replaces?: { localOrderId: string };
};
type StoredWork = Stored<KeptOrder> | Stored<KeptTransaction>;

function readWork({ localOrderId: id, localOrderDate: enteredAt, replaces, ...rest }: StoredWork): VmiWork {
  return { ...rest, id, enteredAt, source: replaces?.localOrderId } as VmiWork;
}

function stored({ id: localOrderId, enteredAt: localOrderDate, source, ...rest }: VmiWork): StoredWork {
  return {
    ...rest,
    localOrderId,
    localOrderDate,
    replaces: source ? { localOrderId: source } : undefined,
  } as StoredWork;
}

/** What it continues is done with: another window, or another device, was quicker. */
export class DoneElsewhere extends ExplainedFailure {
  constructor() {
    super('This was submitted or deleted meanwhile, perhaps in another window or on another device.');
  }
}

/** What it continues has changed since the user opened it: what was added there would be gone. */
export class ChangedElsewhere extends ExplainedFailure {
  constructor() {
    super('This draft was changed meanwhile, perhaps on another device.');
  }
}

/** The draft or failed work that the user goes on with. Ordering it twice must not happen by mistake. */
export function findOpen<Work extends VmiWork>(work: Map<string, VmiWork>, { id }: Work): Work {
  const found = work.get(id);
  if (!found || !isOpen(found)) throw new DoneElsewhere();
  return found as Work;
}

/** Held while a full device sends work as it is, still open to other windows; and by who saves or continues it there. */
export const inPlace = (id: string) => `vmi-work in place ${id}`;

type Edit<Result> = (work: Map<string, VmiWork>) => Result;
interface Change<Result> {
  before: VmiWork[];
  work: Map<string, VmiWork>;
  result: Result;
  written: VmiWork[];
  removed: VmiWork[];
  /** The ids of both. */
  changed: string[];
}

/** The signed-in user's work on this device: what waits for a connection, what has failed, and drafts. */
@Injectable({ providedIn: 'root' })
export class VmiWorkStore {
  private readonly database = inject(DeviceDatabase);
  private readonly generalData = inject(GeneralDataService);
  /** What the device holds, as it was last read, and for whom. */
  private readonly known = signal<{ userId: string; work: ReadonlyMap<string, VmiWork> } | undefined>(undefined);

  /** What the device could not store, though it has happened: no work where it is gone. `sentAt` is what the device has. */
  private readonly unstored = new Map<string, { work?: VmiWork; sentAt?: number }>();

  private readonly otherWindows = new BroadcastChannel('vmi-work');

  constructor() {
    this.otherWindows.onmessage = ({ data: ids }: MessageEvent<string[]>) => {
      if (this.isLoaded()) this.read(ids).catch(logFault);
    };
  }

  /** Until it has been read once, the lists are empty without saying anything. */
  readonly isLoaded = () => this.known()?.userId === this.userId;

  /** The newest first. Screens that show it follow every change. */
  orders(...states: WorkState[]): KeptOrder[] {
    return this.list(...states).filter(isOrder);
  }

  toolTransactions(...states: WorkState[]): KeptTransaction[] {
    return this.list(...states).filter((work): work is KeptTransaction => !isOrder(work));
  }

  list(...states: WorkState[]): VmiWork[] {
    return this.inState(...states).sort((a, b) => b.enteredAt.localeCompare(a.enteredAt));
  }

  /** What has become of work that a page still shows as it was; that itself where it is gone. */
  current<Work extends VmiWork>(work: Work): Work {
    return ((this.isLoaded() && this.known()!.work.get(work.id)) || work) as Work;
  }

  /** What was entered first. */
  oldest(state: WorkState): VmiWork | undefined {
    const work = this.inState(state);
    return work.length ? work.reduce((first, each) => (each.enteredAt < first.enteredAt ? each : first)) : undefined;
  }

  /** The time now for what is entered; after what waits already, also when the clock was set back. */
  timeToEnter(): string {
    const last = this.list('queued', 'sending')[0]?.enteredAt ?? '';
    const now = new Date().toISOString();
    return now > last ? now : new Date(Date.parse(last) + 1).toISOString();
  }

  /** Reads the device anew; fails if it can't be read. */
  async load(): Promise<void> {
    await this.change(() => undefined, { isFinal: true }); // what was not stored yet is
  }

  async get(id: string): Promise<VmiWork | undefined> {
    return (await this.read([id])).get(id);
  }

  async remove(id: string): Promise<void> {
    await this.change((work) => work.delete(id), { of: [id] });
  }

  /**
   * Settles when what `edit` puts into the map or takes out of it is stored, all of it together. Records are replaced,
   * never changed in place. The map holds all of the user's work, or the records `of` these ids, whoever's they are:
   * with a full store that is much quicker. `isFinal` is for what has happened already: it is stored also while the
   * user logs out, and where the device is full or has lost its storage for a while, it holds until it can be stored or
   * the application is closed.
   */
  async change<Result>(
    edit: Edit<Result>,
    { of: ids, isFinal }: { of?: string[]; isFinal?: boolean } = {},
  ): Promise<Result> {
    const { userId } = this;
    let change: Change<Result> | undefined;
    try {
      await this.database.change(
        ['vmi-work'],
        async ({ store }) => {
          const found = ids
            ? (await Promise.all(ids.map((id) => store.get(id)))).filter((each) => each !== undefined)
            : await store.index('userId').getAll(userId);
          const { written, removed } = (change = this.edited(found.map(readWork), edit));
          await Promise.all([
            ...written.map((each) => store.put(stored(each))),
            ...removed.map((each) => store.delete(each.id)),
          ]);
        },
        { isFinal },
      );
      for (const id of change!.changed) this.unstored.delete(id);
    } catch (error) {
      if (!isFinal) throw error;
      // Where it can't even be read, what this window knows stands in.
      const known = ids?.map((id) => this.isLoaded() && this.known()!.work.get(id)).filter((each) => !!each);
      change ??= known && this.edited(known, edit);
      if (!change?.changed.length) throw error;
      logFault(error);
      for (const id of change.changed) {
        const before = change.before.find((each) => each.id === id);
        const last = this.unstored.get(id);
        const { sentAt } = (last?.work === before ? last : before) ?? {};
        this.unstored.set(id, { work: change.work.get(id), sentAt });
      }
    }
    const { work, result, changed } = change!;
    if (changed.length) this.otherWindows.postMessage(changed);
    this.takeIn(work, userId, ids);
    return result;
  }

  /** What is gone meanwhile stays gone. */
  async edit<Work extends VmiWork>(
    id: string,
    changes: (work: Work) => Partial<KeptOrder>,
    { isFinal }: { isFinal?: boolean } = {},
  ): Promise<void> {
    const edit = (all: Map<string, VmiWork>) => {
      const now = all.get(id) as Work | undefined;
      if (now) all.set(id, { ...now, ...changes(now) } as VmiWork);
    };
    await this.change(edit, { of: [id], isFinal });
  }

  private edited<Result>(before: VmiWork[], edit: Edit<Result>): Change<Result> {
    const work = this.withUnstored(before);
    const result = edit(work);
    const written = [...work.values()].filter((each) => !before.includes(each));
    const removed = before.filter((each) => !work.has(each.id));
    return { before, work, result, written, removed, changed: [...written, ...removed].map(({ id }) => id) };
  }

  private async read(ids: string[]): Promise<Map<string, VmiWork>> {
    const found = await this.database.read(['vmi-work'], ({ store }) => Promise.all(ids.map((id) => store.get(id))));
    const work = this.withUnstored(found.filter((each) => each !== undefined).map(readWork));
    this.takeIn(work, this.userId, ids);
    return work;
  }

  private withUnstored(work: VmiWork[]): Map<string, VmiWork> {
    const present = work.map((each) => {
      const unstored = this.unstored.get(each.id);
      if (!unstored) return each;
      const { work: own, sentAt } = unstored;
      // Another window may have sent it since: only that it is gone, or may have arrived, counts for more.
      return own && !own.mayHaveArrived && sentAt !== each.sentAt ? each : own;
    });
    return new Map(present.filter((each) => each !== undefined).map((each) => [each.id, each]));
  }

  private takeIn(work: Map<string, VmiWork>, userId: string, ids?: string[]): void {
    if (!ids) this.known.set({ userId, work });
    else
      this.known.update((known) => {
        if (!known) return known;
        const all = new Map(known.work);
        for (const id of ids) all.delete(id);
        for (const each of work.values()) if (each.userId === known.userId) all.set(each.id, each);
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
