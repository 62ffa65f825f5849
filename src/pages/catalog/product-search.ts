import { computed, signal } from '@angular/core';
import type { ProductSearchResult } from '../../models/product-search-result';
import type { SearchResponse, SelectedFacets } from '../../models/search-records';

export interface SearchFilters {
  /** Names from the top level down. */
  categories: string[] | null;
  facets: SelectedFacets | null;
}

/** Asks for one page of a search; pages count from 1. */
export type AskForPage = (page: number, filters: SearchFilters) => Promise<SearchResponse>;

/** One search with its filters: what was found so far, and the next page of it. The results page and its filter share it. */
export class ProductSearch {
  readonly filters = signal<SearchFilters>({ categories: null, facets: null });
  readonly products = signal<ProductSearchResult[]>([]);
  /** The latest answer; while another is awaited it still tells what can be chosen. */
  readonly response = signal<SearchResponse | undefined>(undefined);
  readonly state = signal<'searching' | 'loading more' | 'idle' | 'failed'>('idle');

  readonly isSearching = computed(() => this.state() === 'searching');
  /** None before the first answer. */
  readonly total = computed(() => this.response() && (this.response()!.TotalCount ?? 0));
  readonly filterCount = computed(() => {
    const { categories, facets } = this.filters();
    return (categories?.length ? 1 : 0) + Object.values(facets ?? {}).flat().length;
  });

  private page = 0;
  private complete = false;
  private latest?: object;

  constructor(
    private readonly ask: AskForPage,
    private readonly read: (response: SearchResponse) => ProductSearchResult[],
  ) {}

  /** Begins anew, with other filters if given. */
  async start(filters: Partial<SearchFilters> = {}): Promise<void> {
    this.filters.update((before) => ({ ...before, ...filters }));
    this.products.set([]);
    this.page = 0;
    this.complete = false;
    await this.load('searching');
  }

  /** Adds the next page, or after a failure the one that is missing. */
  async loadMore(): Promise<void> {
    if (this.complete || this.state() === 'searching' || this.state() === 'loading more') return;
    await this.load(this.page ? 'loading more' : 'searching');
  }

  private async load(state: 'searching' | 'loading more'): Promise<void> {
    const request = (this.latest = {});
    this.state.set(state);
    try {
      const response = await this.ask(this.page + 1, this.filters());
      if (request !== this.latest) return; // overtaken by a search with other filters
      const found = this.read(response);
      this.page++;
      this.products.update((products) => [...products, ...found]);
      this.complete = !found.length || this.products().length >= (response.TotalCount ?? Infinity);
      this.response.set(response);
      this.state.set('idle');
    } catch {
      if (request === this.latest) this.state.set('failed');
    }
  }
}
