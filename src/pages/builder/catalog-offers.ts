import { Injectable, inject } from '@angular/core';
import type { DirectSearchDocument, MfrCatalogPair } from '../../models/search-records';
import { StringUtil } from '../../models/string-util';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { SearchService } from '../../services/organisation/search.service';
import type { OrderableProduct } from '../cart/cart-requests';
import type { BuilderCategory, ProductMatchup } from './builder-records';

/** What the catalog says now of a product that the builder offers. */
export interface CatalogOffer {
  minimum?: number;
  multiple?: number;
  product: OrderableProduct;
}

/** By maker and catalog number: see `matchupKey`. */
export type CatalogOffers = ReadonlyMap<string, CatalogOffer>;

const catalogFields = ['MfrCatalog', 'ZUVMfrCatalog', 'LocalCatalog_Key'] as const;
const makerFields = ['MfrName', 'ZUVMfrCode', 'LocalMfrCode_Key'] as const;

/** Finds what the builder's products cost, all by one search. */
@Injectable({ providedIn: 'root' })
export class CatalogSearch {
  private readonly generalData = inject(GeneralDataService);
  private readonly search = inject(SearchService);

  async findOffers(categories: readonly BuilderCategory[]): Promise<CatalogOffers> {
    const { showPrices, showAvailability } = this.generalData.getPermissions();
    const pairs = pairsOf(categories);
    return offersOf(await this.search.getProductsByMfrAndCatalogDirect(pairs, !showPrices, !!showAvailability));
  }
}

/** In capitals, as a cart line names the product that it was chosen as; none for what the catalog doesn't have. */
export function matchupKey({ MfrCode, CatalogNumber }: ProductMatchup): string | undefined {
  const isComplete = StringUtil.isNotBlank(MfrCode) && StringUtil.isNotBlank(CatalogNumber);
  return isComplete ? keyOf(MfrCode, CatalogNumber) : undefined;
}

const keyOf = (maker: string, catalogNumber: string) => `${maker}||${catalogNumber}`.toUpperCase();

/** Each product once, with the first slash of its number as the search wants it. */
export function pairsOf(categories: readonly BuilderCategory[]): MfrCatalogPair[] {
  const pairs = new Map<string, MfrCatalogPair>();
  for (const { ProductGroups = [] } of categories)
    for (const { ProductMatchups = [] } of ProductGroups.flatMap((group) => group.Products))
      for (const matchup of ProductMatchups) {
        const key = matchupKey(matchup);
        if (key)
          pairs.set(key, { mfrCode: matchup.MfrCode, catalogNumber: matchup.CatalogNumber!.replace('/', '\\/') });
      }
  return [...pairs.values()];
}

/** A product goes by several names of its maker and several catalog numbers. */
export function offersOf(documents: readonly DirectSearchDocument[] | null): CatalogOffers {
  const offers = new Map<string, CatalogOffer>();
  for (const found of documents ?? [])
    for (const catalogNumber of catalogFields.map((field) => found[field]))
      for (const manufacturerCode of makerFields.map((field) => found[field]))
        if (catalogNumber && manufacturerCode)
          offers.set(keyOf(manufacturerCode, catalogNumber), {
            minimum: found.SalesMinOrderQuantity,
            multiple: found.SoldInMultiples,
            product: {
              zuvProductId: found.UniqueProductID_Key,
              catalogNumber,
              manufacturerCode,
              stockIndicator: found.StockIndicator_Key === '(NULL)' ? undefined : found.StockIndicator_Key,
              price: found.Price,
              priceUnitOfMeasure: found.PriceUom,
              partNumber: found.CustomerPartNumber_Key,
              partDescription: found.CustomerPartDescription,
              isCustom: found.IsCustom,
            },
          });
  return offers;
}
