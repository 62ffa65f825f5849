import { computed } from '@angular/core';
import type { TabOption } from '../../models/tab-option';
import { injectEvents } from '../../services/events';
import { PagedList } from './paged-list';
import type { AskForRows } from './paged-list';

/** What a filter page closes with: another filter, none at all, or nothing to change. */
export type FilterAnswer<Filter> = Filter | 'clear' | undefined;

/** Sorting is no filter. */
const NEVER_COUNTED = ['sortBy', 'sortDir', 'sortDirection'];

/** How many fields of a filter are set. */
function countFilters(filter: object): number {
  return Object.entries(filter).filter(
    ([name, value]) => (name === 'account' ? !!value?.id : !!value) && !NEVER_COUNTED.includes(name),
  ).length;
}

interface Filters<Filter> {
  /** The filter that shows everything. It also fills the fields that the user leaves empty. */
  none: Filter;
  /** The filter that the list starts with, if it is not `none`. It must not fail. */
  first?: () => Filter | Promise<Filter>;
  /** "Clear All" puts the sorting back even where nothing is filtered. */
  clearsSorting?: boolean;
}

/** A paged list with a filter page and its badge. */
export class FilteredList<Row, Filter extends object, Reply = unknown> extends PagedList<Row, Filter, Reply> {
  /** For the badge. */
  readonly filterCount = computed(() => countFilters(this.filter()));

  constructor(
    ask: AskForRows<Row, Filter, Reply>,
    private readonly filters: Filters<Filter>,
    keyOf?: (row: Row) => unknown,
  ) {
    super(ask, filters.none, keyOf);
  }

  /** Loads the list with its first filter. */
  async begin(): Promise<void> {
    this.filter.set(this.filters.none);
    await this.start(this.filters.first?.() ?? this.filters.none);
  }

  /** Does what the user chose on the filter page. */
  async apply(answer: FilterAnswer<Filter>): Promise<void> {
    const isUnfiltered = !this.filterCount() && !(this.wanted instanceof Promise);
    const hasNothingToClear = isUnfiltered && !this.filters.clearsSorting;
    if (answer === undefined || (answer === 'clear' && hasNothingToClear)) return;
    const set = answer === 'clear' ? [] : Object.entries(answer).filter(([, value]) => !!value);
    await this.start({ ...this.filters.none, ...Object.fromEntries(set) });
  }
}

/** Resets a list when its tab is chosen again. Call it while the page is created. */
export function beginWithTab(tab: TabOption, list: { isLoading(): boolean; begin(): Promise<void> }): void {
  injectEvents().on('tabChanged', (chosen) => {
    if (chosen?.title === tab && !list.isLoading()) void list.begin();
  });
}
