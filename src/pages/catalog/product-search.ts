import { computed } from '@angular/core';
import { PagedList } from '../../components/long-list/paged-list';
import type { ProductSearchResult } from '../../models/product-search-result';
import type { SearchResponse, SelectedFacets } from '../../models/search-records';

export interface SearchFilters {
  /** Names from the top level down. */
  categories: string[] | null;
  facets: SelectedFacets | null;
}

/** Asks for one page of a search; pages count from 1. */
export type AskForPage = (page: number, filters: SearchFilters) => Promise<SearchResponse>;

/** One search with its filters and what was found so far. The results page and its filter share it. */
export class ProductSearch extends PagedList<ProductSearchResult, SearchFilters, { response: SearchResponse }> {
  /** The latest answer; while another is awaited it still tells what can be chosen. */
  readonly response = computed(() => this.reply()?.response);
  readonly filterCount = computed(() => {
    const { categories, facets } = this.filter();
    return (categories?.length ? 1 : 0) + Object.values(facets ?? {}).flat().length;
  });

  constructor(ask: AskForPage, read: (response: SearchResponse) => ProductSearchResult[]) {
    super(
      async ({ page }, filters) => {
        const response = await ask(page, filters);
        return { response, rows: read(response), total: response.TotalCount };
      },
      { categories: null, facets: null },
    );
  }

  /** Searches anew, with the given filters in place of those before. */
  async search(filters: Partial<SearchFilters> = {}): Promise<void> {
    await this.start({ ...this.filter(), ...filters });
  }
}
