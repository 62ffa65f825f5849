import { computed, signal } from '@angular/core';
import { logFault } from '../../services/backend-error';

/** Where the next page begins: use what the request counts by. */
export interface Place {
  /** Counts from 1. */
  page: number;
  /** How many rows came before. */
  offset: number;
  /** What the last reply gave as `more`. */
  more?: string;
}

/** One page of a list. What else the reply holds may stand beside it and is found in `reply`. */
export interface RowsPage<Row> {
  rows: Row[];
  /** The length of the whole list, where it is known. */
  total?: number;
  /** Whether the list ends here. Where it is left out, the list ends with `total` rows or an empty page. */
  isLast?: boolean;
  /** For a list that never tells its end: after an empty page it is asked again when the user comes to its end anew. */
  isEndless?: boolean;
  /** Where a query goes on: its `nextRecordsUrl`. */
  more?: string;
}

export type AskForRows<Row, Filter, Reply> = (from: Place, filter: Filter) => Promise<Row[] | (RowsPage<Row> & Reply)>;

const START: Place = { page: 1, offset: 0 };

/**
 * A list that comes page by page, for `<long-list>` to show. A reply that a newer request has overtaken is dropped,
 * and a page that failed is asked for again, never skipped.
 */
export class PagedList<Row, Filter = undefined, Reply = unknown> {
  readonly rows = signal<Row[]>([]);
  readonly filter;
  /** "more" stands for a further page. */
  readonly state = signal<'loading' | 'loading more' | 'idle' | 'failed' | 'failed more'>('loading');
  /** What the latest failed request came to. */
  readonly failure = signal<unknown>(undefined);
  /** Nothing more to load. */
  readonly isComplete = signal(false);
  /** The latest reply; it stays until the next one arrives. */
  readonly reply = signal<(RowsPage<Row> & Partial<Reply>) | undefined>(undefined);

  readonly isLoading = computed(() => this.state() === 'loading');
  /** Whether there may be more by the time the user comes to the end again. */
  readonly asksAnew = computed(() => this.isComplete() && this.state() === 'idle' && !!this.reply()?.isEndless);
  readonly total = computed(() => this.reply()?.total);

  private next = START;
  /** A promise until it is known. */
  protected wanted: Filter | Promise<Filter>;
  private latest?: object;

  /** With `keyOf`, a row that comes twice, since the order changed while the user reads, is shown once. */
  constructor(
    private readonly ask: AskForRows<Row, Filter, Reply>,
    filter: Filter,
    private readonly keyOf: (row: Row) => unknown = (row) => row,
  ) {
    this.filter = signal(filter);
    this.wanted = filter;
  }

  /** Empties the list and loads its first page. The filter may be a promise, which must not fail. */
  async start(filter: Filter | Promise<Filter> = this.wanted): Promise<void> {
    this.wanted = filter;
    this.rows.set([]);
    await this.reload();
  }

  /** Begins anew, but keeps the rows until the new ones are there. */
  async reload(): Promise<void> {
    this.next = START;
    this.isComplete.set(false);
    await this.load();
  }

  /** Adds the next page, or after a failure asks again for the one that is missing. */
  async loadMore(): Promise<void> {
    if ((!this.isComplete() || this.asksAnew()) && !this.state().startsWith('loading')) await this.load();
  }

  private async load(): Promise<void> {
    const request = (this.latest = {});
    const more = this.next === START ? '' : ' more';
    this.state.set(`loading${more}`);
    try {
      const filter = this.wanted instanceof Promise ? await this.wanted : this.wanted;
      if (request !== this.latest) return;
      this.wanted = filter;
      this.filter.set(filter);
      const answer = await this.ask(this.next, filter);
      if (request !== this.latest) return;
      this.takeIn(Array.isArray(answer) ? ({ rows: answer } as RowsPage<Row> & Partial<Reply>) : answer);
    } catch (error) {
      logFault(error);
      if (request !== this.latest) return;
      this.failure.set(error);
      this.state.set(`failed${more}`);
    }
  }

  protected takeIn(reply: RowsPage<Row> & Partial<Reply>): void {
    const { rows, total = Infinity, isLast, more } = reply;
    const offset = this.next.offset + rows.length;
    const all = [...(this.next === START ? [] : this.rows()), ...rows];
    this.rows.set([...new Map(all.map((row) => [this.keyOf(row), row])).values()]);
    this.isComplete.set(isLast ?? (!rows.length || offset >= total));
    this.next = { page: this.next.page + 1, offset, more };
    this.reply.set(reply);
    this.state.set('idle');
  }
}

/** A list that comes all at once. */
export function wholeList<Row>(load: () => Row[] | Promise<Row[]>): PagedList<Row> {
  return new PagedList<Row>(async () => ({ rows: await load(), isLast: true }), undefined);
}
