/*
 * Hands out a function that looks for a picture in two steps: the first attachment of the
 * request's item, then a product search by the item's product id. A photo ends the search early,
 * so the backend is asked only without one.
 */
import { inject } from '@angular/core';
import { fileAddress } from '../../models/file-address';
import { productsOf } from '../../models/product-search-result';
import { logFault } from '../../services/backend-error';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { SearchService } from '../../services/organisation/search.service';
import type { RepairRequest } from './repair-records';

/** Finds a picture of the broken thing: the customer's photo or else the catalog's; it never fails. */
export function injectRepairPicture(): (request: RepairRequest) => Promise<string | undefined> {
  const generalData = inject(GeneralDataService);
  const search = inject(SearchService);
  return async ({ item }) => {
    const siteUrl = generalData.getFullSiteUrl();
    const photo = item?.attachments.at(0)?.id;
    if (photo && siteUrl) return fileAddress(siteUrl, photo);
    if (!item?.productId) return undefined;
    // The catch hands a failed search to logFault, so the promise doesn't reject for it.
    const answer = await search.doSearchByProductIds([item.productId], { includePricing: false }).catch(logFault);
    return productsOf(answer, generalData.data()!).at(0)?.thumbnailUrl;
  };
}
