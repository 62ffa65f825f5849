/*
 * Seeds a new store with the catalog and checks that numbers are unique within each maker, prices
 * are above zero and no "undefined" or "NaN" got into a product.
 */
import { expect, it } from 'vitest';
import type { Org } from '../org';
import { Store } from '../store';
import { seedProducts } from './products';

it('gives every product a number of its own and a price', () => {
  const store = new Store();
  // seedProducts reads nothing of the Org but its store.
  seedProducts({ store } as Org);
  const products = store.find('Product');
  expect(products.length).toBeGreaterThan(1900);
  for (const number of ['catalogNumber', 'localCatalogNumber'] as const) {
    const seen = products.map((product) => `${product.makerCode} ${product[number]}`);
    expect(seen.filter((each, at) => seen.indexOf(each) !== at)).toEqual([]);
  }
  expect(products.filter((product) => !(product.price > 0) || /undefined|NaN/.test(JSON.stringify(product)))).toEqual(
    [],
  );
});
