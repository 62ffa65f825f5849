import { SearchFacetBuilder } from './search-facet-builder';

const answer = {
  Facets: {
    MfrName: { 'Cable/Wire/Co': 4, abc: 1, Bcd: 2 },
    Unknown: { a: 1 },
    StockIndicator_Key: { X: 3, S: 120 },
  },
  Metadata: {
    Fields: [
      { Name: 'MfrName', DisplayName: 'Manufacturer/Brand/Maker', Priority: 2 },
      { Name: 'StockIndicator_Key', DisplayName: 'Stock', Priority: 1 },
    ],
    Categories: [
      { Category: 'lamps', Total: 12 },
      { Category: 'Ballasts', Total: 1 },
    ],
  },
};

it('offers the categories and the described facets of an answer, and what is chosen', () => {
  expect(SearchFacetBuilder.createCategoryFacets(answer).map(({ label }) => label)).toEqual([
    'Ballasts (1)',
    'lamps (12)',
  ]);
  const selected = { MfrName: ['abc', 'Gone'] };
  const facets = SearchFacetBuilder.createFacetList(answer, selected);
  expect(facets.map(({ name, items }) => [name, ...items.map(({ label }) => label)])).toEqual([
    ['Stock', 'Stock (120)', 'Non-Stock (3)'],
    ['Manufacturer/ Brand/Maker', 'abc (1)', 'Bcd (2)', 'Cable/ Wire/Co (4)', 'Gone (0)'],
  ]);
  expect(SearchFacetBuilder.selectionOf(facets)).toEqual(selected);
});

it('offers nothing where an answer describes nothing', () => {
  expect(SearchFacetBuilder.createFacetList({ Facets: answer.Facets }, null)).toEqual([]);
  expect(SearchFacetBuilder.createCategoryFacets(undefined)).toEqual([]);
});
