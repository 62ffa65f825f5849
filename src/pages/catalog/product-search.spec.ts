/*
 * Checks how ProductSearch pages through results and deals with answers that come late or not at
 * all. Each request the search makes is kept in asked with functions to answer or fail it, so a
 * test decides the order of the replies.
 */
import { ProductSearchResult } from '../../models/product-search-result';
import type { SearchResponse } from '../../models/search-records';
import { ProductSearch } from './product-search';
import type { SearchFilters } from './product-search';

describe('ProductSearch', () => {
  /** The requests under way, to be answered in any order. */
  let asked: { page: number; filters: SearchFilters; answer(...ids: string[]): Promise<void>; fail(): Promise<void> }[];
  let search: ProductSearch;
  const found = () => search.products().map((product) => product.zuvProductId);
  // A timer fires only after the pending promise callbacks have run, so the search has dealt with
  // a reply before the test looks at it.
  const settled = () => new Promise<void>((resolve) => setTimeout(resolve));

  beforeEach(() => {
    asked = [];
    search = new ProductSearch(
      (page, filters) =>
        new Promise<SearchResponse>((resolve, reject) => {
          const answer = (...ids: string[]) => {
            resolve({ TotalCount: 3, Products: ids.map((id) => ({ Product: { UniqueProductID_Key: id } })) });
            return settled();
          };
          const fail = () => {
            reject(new Error('no answer'));
            return settled();
          };
          asked.push({ page, filters, answer, fail });
        }),
      (response) => response.Products!.map((entry) => new ProductSearchResult(entry)),
    );
    // The first request is thus asked[0] in each test.
    void search.start();
  });

  // The total is 3: after a and b, page 2 fails and is asked for again, then c completes the list
  // and the last loadMore() sends nothing.
  it('asks again for a page that failed, and for none after the last', async () => {
    await asked[0].answer('a', 'b');
    void search.loadMore();
    await asked[1].fail();
    expect([found(), search.state()]).toEqual([['a', 'b'], 'failed']);
    void search.loadMore();
    await asked[2].answer('c');
    await search.loadMore();
    expect(found()).toEqual(['a', 'b', 'c']);
    expect(asked.map(({ page }) => page)).toEqual([1, 2, 2]);
  });

  // A new start empties the list at once, so the late page with c must not be added to x.
  it('drops what other filters have overtaken', async () => {
    await asked[0].answer('a', 'b');
    void search.loadMore();
    void search.start({ categories: ['Lighting', 'Lamps'], facets: { Color: ['Red', 'Blue'] } });
    // Two categories and two values of one facet count as 3 filters, not 4.
    expect([found(), search.isSearching(), search.filterCount()]).toEqual([[], true, 3]);
    await asked[2].answer('x');
    await asked[1].answer('c');
    expect([found(), search.state()]).toEqual([['x'], 'idle']);

    void search.start({ categories: [] });
    void search.start({ facets: {} });
    // The failed request was already overtaken by the next start, so the search still counts as
    // under way.
    await asked[3].fail();
    expect(search.isSearching()).toBe(true);
    // The empty categories come from the start before, as a start keeps the filters it is not
    // given.
    expect(asked[4].filters).toEqual({ categories: [], facets: {} });
  });
});
