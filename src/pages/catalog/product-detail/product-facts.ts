/*
 * Turns a product into the rows of its overview and picks the price to set against the user's own.
 * Both are pure functions of what they are given.
 */
import type { AccordionItem } from '../../../models/accordion-item';
import { itemNumber } from '../../../models/cart';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { StringUtil } from '../../../models/string-util';

/** Some products carry a made-up code in place of their UPC. */
const isRealUpc = (upc = '') => upc.length > 2 && !/^zz/i.test(upc);

/**
 * The UPC condition is worked out from the raw code, before the values are formatted for display.
 * The row stays in the list either way, with condition false for a code such as "12".
 */
export function overviewOf(product: ProductSearchResult): AccordionItem[] {
  const items: AccordionItem[] = [
    { key: 'Manufacturer/ Brand', value: product.manufacturer, type: 'markup' },
    { key: 'Manufacturer Catalog #', value: product.manufacturerCatalog, type: 'markup' },
    { key: 'Item #', value: itemNumber(product), type: 'markup' },
    { key: 'UPC', value: product.upc, condition: isRealUpc(product.upc) },
    { key: 'Product Name', value: product.productName, type: 'markup' },
    { key: 'Category', value: product.productFamilyDescription, type: 'markup' },
    { key: 'Long Description', value: product.productLongDescription, type: 'markup' },
  ];
  return items.map((item) => ({ ...item, value: StringUtil.formatValueDisplay(item.value) }));
}

type Prices = Pick<ProductSearchResult, 'price' | 'listPrice' | 'basePrice'>;

/** The list or base price, if the user's own price is lower. */
export function originalPrice({ price, listPrice, basePrice }: Prices): number | undefined {
  // The list price is tried first: 10 against 12 and 11 gives 12, but against 8 and 11 gives 11. A
  // missing price becomes NaN, which is lower than nothing, so the result is undefined.
  return [listPrice, basePrice].find((other) => other && Number(price ?? NaN) < Number(other));
}
