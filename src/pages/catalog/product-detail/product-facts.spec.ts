/*
 * Pins down which higher price is shown beside the user's own, and which UPCs are fit to be shown.
 */
import { ProductSearchResult } from '../../../models/product-search-result';
import { originalPrice, overviewOf } from './product-facts';

// An equal price is not undercut, a price of 0 counts, and a missing price undercuts nothing.
it.each([
  [10, 12, 11, 12],
  [10, 8, 11, 11],
  [10, undefined, 11, 11],
  [10, 10, 10, undefined],
  [0, 12, 0, 12],
  [undefined, 12, 11, undefined],
])('a price of %s with list price %s and base price %s undercuts %s', (price, listPrice, basePrice, original) =>
  expect(originalPrice({ price, listPrice, basePrice })).toBe(original),
);

it.each([
  ['ZZ4711', false],
  ['12', false],
  ['123', true],
  [undefined, false],
])('shows the UPC %s: %s', (UPC, shown) => {
  const rows = overviewOf(new ProductSearchResult({ Product: { UPC } }));
  expect(rows.find((row) => row.key === 'UPC')?.condition).toBe(shown);
});
