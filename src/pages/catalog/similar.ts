import { inject } from '@angular/core';
import { productsOf } from '../../models/product-search-result';
import type { ProductSearchResult } from '../../models/product-search-result';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { SearchService } from '../../services/organisation/search.service';

/** For a page: finds alternatives to a product. */
export function injectSimilarProducts() {
  const generalData = inject(GeneralDataService);
  const search = inject(SearchService);
  return async ({ zuvProductId, comparatorId }: ProductSearchResult, most: number): Promise<ProductSearchResult[]> => {
    if (!zuvProductId || !comparatorId) return [];
    const { showPrices, showAvailability } = generalData.getPermissions();
    const wanted = { includePricing: showPrices, includeAvailability: showAvailability };
    const answer = await search.getSimilarProducts(zuvProductId, comparatorId, most, wanted);
    return productsOf(answer, generalData.data()!);
  };
}
