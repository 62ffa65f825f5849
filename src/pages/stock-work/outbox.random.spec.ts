import { IDBFactory } from 'fake-indexeddb';
import type { Outcome } from './outbox';
import { Device, Organisation, USER, order } from './outbox.testing';
import type { Answer, Window } from './outbox.testing';
import { DoneElsewhere } from './work-store';

const USERS = [USER, '0055e0000000009AAA'];
/** A lost request arrives within this time, or never. */
const ARRIVAL = 11_000;
const faults: Answer[] = ['lost', 'late', 'refused', 'busy', 'offline', 'ended'];

const realTimeout = setTimeout;

/** What the user has entered, and what the application has said of it. */
interface Entry {
  userId: string;
  told?: Outcome['is'] | 'done elsewhere' | 'not saved';
  isDraft?: boolean;
  localOrderId?: string;
}

class Trial {
  readonly organisation = new Organisation();
  readonly device = new Device(this.organisation);
  readonly entries = new Map<string, Entry>();
  private readonly story: string[] = [];
  private userId = USER;
  private faultRate = 0.3;

  constructor(private seed: number) {
    this.organisation.answer = async () => {
      await new Promise((arrived) => setTimeout(arrived, this.pick([0, 300, 3000])));
      return this.chance(this.faultRate) ? this.pick(faults) : 'taken';
    };
    this.device.open();
  }

  private random(): number {
    this.seed = (this.seed + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.seed ^ (this.seed >>> 15), 1 | this.seed);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }
  private chance = (share: number) => this.random() < share;
  private pick = <Item>(items: readonly Item[]): Item => items[Math.floor(this.random() * items.length)];

  private windows = () => this.device.windows.filter((window) => window.isOpen());
  private ordered = (poNumber: string) => this.organisation.orders.filter((each) => each.poNumber === poNumber);

  /** Time passes, and the device stores what it has to. */
  private async pass(milliseconds: number): Promise<void> {
    for (let left = milliseconds; left >= 0; left -= 500) {
      for (let idle = 0; idle < 2; idle = this.device.storing ? 0 : idle + 1)
        await new Promise((next) => realTimeout(next));
      await vi.advanceTimersByTimeAsync(Math.min(500, left));
    }
  }

  /** Time passes until it is done, or the user loses patience. */
  private async patiently(work: Promise<unknown>, milliseconds: number): Promise<void> {
    let isOver = false;
    const over = () => (isOver = true);
    work.then(over, over);
    for (let waited = 0; !isOver && waited < milliseconds; waited += 1000) await this.pass(1000);
  }

  private report = (poNumber?: string) =>
    [poNumber, ...this.story, ...[...this.entries].map((entry) => JSON.stringify(entry))].join('\n');

  async step(): Promise<void> {
    const window = this.pick(this.windows());
    const actions: [number, string, () => unknown][] = [
      [5, 'enters an order', () => this.enter(window)],
      [2, 'saves a draft', () => this.save(window)],
      [3, 'submits a draft', () => this.submitDraft(window)],
      [2, 'tends failed work', () => this.tend(window)],
      [2, 'loses or gets the connection', () => window.isOnline.update((isOnline) => !isOnline)],
      [3, 'sends what waits', () => void window.outbox.sendAll()],
      [1, 'looks for drafts', () => void window.drafts.retrieve().catch(() => undefined)],
      [1, 'closes a window', () => this.windows().length > 1 && window.close()],
      [1, 'restarts', () => this.restart()],
      [1, 'opens a window', () => this.windows().length < 3 && this.device.open(this.userId)],
      [1, 'gives the device to another user', () => this.changeUser()],
    ];
    const drawn = this.pick(actions.flatMap((action) => Array.from({ length: action[0] }, () => action)));
    this.story.push(`${this.userId.slice(-4)} ${drawn[1]} in ${this.device.windows.indexOf(window)}`);
    await drawn[2]();
    await this.pass(this.pick([0, 0, 1000, 15_000]));
  }

  private note(poNumber: string, window: Window, outcome: Promise<Outcome>): void {
    const entry = this.entries.get(poNumber)!;
    outcome.then(
      (result) => this.hear(entry, result, window),
      (error) => (entry.told = error instanceof DoneElsewhere ? 'done elsewhere' : undefined),
    );
  }

  private hear(entry: Entry, outcome: Outcome, window: Window): void {
    if (outcome.is === 'refused') this.read(outcome, () => window.isOpen() && (entry.told = 'refused'));
    else entry.told = outcome.is;
  }

  /** A refusal is taken back once the user has been told. */
  private read({ takeBack }: Outcome & { is: 'refused' }, isRead?: () => unknown): void {
    setTimeout(
      () => {
        isRead?.();
        void takeBack?.();
      },
      this.pick([0, 3000]),
    );
  }

  private enter(window: Window): void {
    const poNumber = `order ${this.entries.size}`;
    this.entries.set(poNumber, { userId: this.userId });
    this.note(poNumber, window, window.outbox.submit(order(poNumber)));
  }

  private async save(window: Window): Promise<void> {
    const poNumber = `draft ${this.entries.size}`;
    const entry: Entry = { userId: this.userId, isDraft: true };
    this.entries.set(poNumber, entry);
    const saved = window.drafts.save(order(poNumber), 'Scan').then(
      ({ localOrderId }) => (entry.localOrderId = localOrderId),
      () => (entry.told = 'not saved'),
    );
    await this.patiently(saved, 5000);
  }

  /** Often from two windows at once, which both still show it. */
  private submitDraft(window: Window): void {
    const open = [...this.entries].filter(
      ([, { isDraft, localOrderId, userId }]) => isDraft && localOrderId && userId === this.userId,
    );
    if (!open.length) return;
    const [poNumber, entry] = this.pick(open);
    const submit = (each: Window) => each.outbox.submit(order(poNumber), entry.localOrderId);
    const first = submit(window);
    const second = this.chance(0.5) ? submit(this.pick(this.windows())) : undefined;
    for (const outcome of [first, second]) {
      outcome?.then(
        (result) => {
          if (result.is !== 'refused') entry.isDraft = false;
          else this.read(result);
        },
        () => undefined,
      );
    }
  }

  /** As the application advises: looks whether it has arrived, and only then sends it again. */
  private async tend(window: Window): Promise<void> {
    await this.patiently(window.store.load(), 1000);
    const found = window.store.orders('failed');
    await this.pass(ARRIVAL);
    if (!window.isOpen()) return;
    for (const failed of found) {
      if (this.ordered(failed.formData.poNumber).length) await window.store.remove(failed.localOrderId);
      else await this.patiently(window.outbox.resubmit(failed), 20_000);
    }
  }

  private restart(): void {
    for (const window of this.windows()) window.close();
    this.device.open(this.userId);
  }

  /** By a new start, or by another login while the first user's work is under way. */
  private async changeUser(): Promise<void> {
    this.userId = USERS.find((each) => each !== this.userId)!;
    if (this.chance(0.5)) this.restart();
    else
      for (const window of this.windows()) {
        window.login = this.userId;
        await this.pass(0);
        window.userId = this.userId;
      }
    await this.patiently(this.windows()[0].cacheService.verifyUserIdForCache(), 1000);
  }

  /** Everybody comes back, with a good connection, and looks after what has failed. */
  async settle(): Promise<void> {
    this.faultRate = 0;
    await this.pass(ARRIVAL);
    for (this.userId of USERS) {
      this.restart();
      const [window] = this.windows();
      for (const work of [() => window.outbox.sendAll(), () => this.tend(window), () => window.drafts.retrieve()]) {
        await this.patiently(work(), 1_000_000);
      }
      expect(window.store.list('queued', 'sending', 'failed', 'replaced', 'retired')).toEqual([]);
      // Closed while it was saved, the application may have managed to.
      const isHeardOf = (poNumber: string) =>
        !!this.entries.get(poNumber)!.localOrderId || !!this.entries.get(poNumber)!.told;
      const drafts = window.poNumbers('draft').filter(isHeardOf).sort();
      const expected = [...this.entries].filter(
        ([poNumber, { userId, isDraft, localOrderId }]) =>
          userId === this.userId && isDraft !== undefined && localOrderId && !this.ordered(poNumber).length,
      );
      expect(drafts, this.report()).toEqual(expected.map(([poNumber]) => poNumber).sort());
    }
    for (const [poNumber, { userId, told, isDraft }] of this.entries) {
      const by = this.ordered(poNumber).map((each) => each.userId);
      const isWanted = isDraft === undefined ? told !== 'refused' : isDraft === false;
      if (isDraft) expect(by.length, this.report(poNumber)).toBeLessThanOrEqual(1);
      else expect(by, this.report(poNumber)).toEqual(isWanted ? [userId] : []);
    }
  }
}

/** More of them were tried by hand. */
it.each(Array.from({ length: 4 }, (_, seed) => seed + 1))(
  'whatever happens, all is done once: trial %i',
  async (seed) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    vi.stubGlobal('indexedDB', new IDBFactory());
    const trial = new Trial(seed);
    for (let step = 0; step < 50; step++) await trial.step();
    await trial.settle();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  },
  60_000,
);
