/*
 * Turns entries of the search service into products with fixed fields. productsOf drops entries
 * without a product and hands the others to the constructor, with the user's price permission, the
 * lead time and the display names. The order of steps in the constructor matters: the name needs
 * the short description, the price needs its source, and the numbers need the stock flag.
 * Attributes and documents are picked from the record's members by the ending of their names.
 */
import { priceUnitText } from './amount';
import type { GeneralData } from './general-data';
import type { DisplayField, SearchEntry, SearchProduct, SearchResponse } from './search-records';

/** `value` may hold markup. */
export interface ProductAttribute {
  label: string;
  value: string;
}

export interface ProductDocument {
  linkText: string;
  url: string;
}

/**
 * A document field that is not listed here is shown under its raw field name.
 */
const documentTitles: Record<string, string> = {
  SpecSheet_doc: 'Spec Sheet',
  MSDSURL_doc: 'MSDS',
  WarrantyURL_doc: 'Warranty',
  InstallationInstructionsURL_doc: 'Installation Instructions',
  TechnicalDrawingURL_doc: 'Technical Drawing',
  VideoClipURL1_doc: 'Video Clip',
  VideoClipURL2_doc: 'Video Clip 2',
  VideoClipURL3_doc: 'Video Clip 3',
  AlternativeDocument1_doc: 'Alternative Document',
  AlternativeDocument2_doc: 'Alternative Document 2',
};

/**
 * A product as screens show it and as it is ordered, read from an entry of the search service.
 * Its texts may hold markup: bind them to `innerHTML`, which cleans them.
 */
export class ProductSearchResult {
  readonly zuvProductId?: string;
  readonly isCustom: boolean;
  readonly productName?: string;
  /**
   * Can be missing or empty for a custom product, which gets no substitute name.
   */
  readonly productShortDescription?: string;
  readonly overview?: string;
  readonly upc?: string;
  readonly manufacturer?: string;
  readonly manufacturerCatalog?: string;
  readonly productLongDescription?: string;
  readonly productTechDescription?: string;
  readonly productFamilyDescription?: string;
  readonly localDescription?: string;
  readonly unspsc?: string;
  readonly thumbnailUrl?: string;
  readonly specSheet?: string;
  readonly largeImageUrl?: string;
  readonly mfrLogoUrl?: string;
  /** Products with the same one are similar. */
  readonly comparatorId?: string;

  /** Kept by the distributor, not ordered from the maker. */
  readonly stock: boolean;
  readonly stockIndicator?: string;

  readonly priceUnitOfMeasure?: string;
  /**
   * Is 0 where a column-3 price is hidden, and undefined where the entry gives no price.
   */
  readonly price?: number;
  readonly basePrice?: number;
  readonly listPrice?: number;
  readonly priceSource?: string;
  readonly convertedUom: string;

  readonly onHand?: number;
  readonly cartonQuantity?: number;
  readonly minOrderQuantity?: number;
  readonly soldInMultiples?: number;
  readonly availability?: number;
  readonly averageLeadTime?: number;
  /**
   * Also false where the quantity on hand is unknown.
   */
  readonly hasStock: boolean;

  /** The customer's own part number. */
  readonly partNumber?: string;
  readonly partDescription?: string;
  readonly isCustomerPart: boolean;
  readonly catalogNumber?: string;
  readonly manufacturerCode?: string;

  readonly showPrices = true;
  readonly allowOrdering = true;
  readonly productAttributes: ProductAttribute[];
  readonly productDocuments: ProductDocument[];

  /** Column-3 prices show unless `showColumn3Prices` is false. */
  constructor(
    { Product: product, Price: price, Availability: availability }: SearchEntry,
    showColumn3Prices?: boolean,
    readonly nonStockLeadTime?: unknown,
    displayList?: DisplayField[],
  ) {
    this.zuvProductId = product.UniqueProductID_Key;
    this.isCustom = product.isCustom ?? false;
    this.productShortDescription = product.MfrShortDescription;
    this.productName = product.ProductName;
    // Runs after the short description is set, since that is the first substitute. An empty
    // ProductName with "RL" as short description gives "RL"; with neither, the fixed text is used.
    if (!this.productName && this.zuvProductId && this.zuvProductId !== '0' && !this.isCustom)
      this.productName = this.productShortDescription || 'View Product Details';
    this.overview = product.Overview;
    this.upc = product.UPC;
    this.manufacturer = product.MfrName;
    this.manufacturerCatalog = product.MfrCatalog;
    this.productLongDescription = product.MfrLongDescription;
    this.productTechDescription = product.FulltechDescription;
    this.productFamilyDescription = product.ProductFamilyDescription;
    this.localDescription = product.LocalDescription;
    this.unspsc = product.UNSPSC;
    this.thumbnailUrl = product.ThumbnailURL;
    this.specSheet = product.SpecificationURL;
    this.largeImageUrl = product.LargeImageURL;
    this.mfrLogoUrl = product.MfrLogoURL;
    this.comparatorId = product.ComparatorID_Key;

    const stockIndicator = product.StockIndicator_Key;
    this.stock = stockIndicator === 'S';
    // The service can send the text "(NULL)" for a missing indicator; it must not reach the screen
    // as a value.
    this.stockIndicator = stockIndicator && stockIndicator !== '(NULL)' ? stockIndicator : undefined;

    this.priceUnitOfMeasure = price?.PriceUom;
    this.priceSource = price?.PriceSource;
    // isColumn3Price reads this.priceSource, so the source has to be set first. A permission that
    // is undefined does not hide the price; only false does.
    this.price = showColumn3Prices === false && this.isColumn3Price() ? 0 : price?.Price;
    this.basePrice = price?.BasePrice;
    this.listPrice = price?.ListPrice;
    this.convertedUom = priceUnitText(this.priceUnitOfMeasure);

    // One source serves all six quantities, and they are never mixed: with a price present, a
    // quantity it lacks stays undefined even if a location has it. Without a price, the first
    // location counts, and without locations there are none.
    const quantities = price ?? Object.values(availability ?? {})[0];
    this.onHand = quantities?.QuantityOnHand;
    this.cartonQuantity = quantities?.CartonQuantity;
    this.minOrderQuantity = quantities?.SalesMinOrderQuantity;
    this.soldInMultiples = quantities?.SoldInMultiples;
    this.availability = quantities?.AvailableQuantity;
    this.averageLeadTime = quantities?.AverageLeadTime;
    this.hasStock = (this.onHand ?? 0) > 0;

    this.partNumber = product.CustomerPartNumber_Key;
    this.partDescription = product.CustomerPartDescription;
    this.isCustomerPart = !!this.partNumber;
    // Only products that the distributor stocks have a number of its own.
    this.catalogNumber = (this.stock && product.LocalCatalog_Key) || product.ZUVMfrCatalog;
    // Number and code are chosen separately, so a stocked product with a local number but an empty
    // local code shows its own number beside the maker's code.
    this.manufacturerCode = (this.stock && product.LocalMfrCode_Key) || product.ZUVMfrCode;

    this.productAttributes = attributesOf(product, displayList);
    this.productDocuments = documentsOf(product);
  }

  isColumn3Price(): boolean {
    // An exact comparison: any other spelling of the source counts as an ordinary price.
    return this.priceSource === 'No Price Matrix or no matching instruction; Using Col3 Price';
  }
}

/** The products of a search service's answer, as the signed-in user may see them; none of an answer without a list. */
export function productsOf(
  answer: SearchResponse | null | undefined,
  { permissions, leadTime }: Pick<GeneralData, 'permissions' | 'leadTime'>,
): ProductSearchResult[] {
  // An entry whose product is missing or has no members is dropped here, as the constructor reads
  // the product's members without a check.
  return (answer?.Products ?? [])
    .filter((entry) => entry.Product && Object.keys(entry.Product).length)
    .map((entry) => new ProductSearchResult(entry, permissions.showColumn3Prices, leadTime, answer?.Metadata?.Fields));
}

function attributesOf(product: SearchProduct, displayList?: DisplayField[]): ProductAttribute[] {
  // Each record in the list can hold several attributes; they are flattened in order, and repeated
  // labels are kept.
  const listed = (product.Attributes ?? [])
    .flatMap((attributes) => Object.entries(attributes))
    .map(([label, value]) => ({ label, value }));
  // The label is the display name if the metadata has one. Otherwise the ending is cut off and
  // underscores become spaces: "Voltage_Rating_att" gives "Voltage Rating". In the value,
  // "600V[R]" becomes "600V&reg;", which is markup and shows as a sign only when rendered as such.
  const named = fieldsEnding('_att', product).map(([name, value]) => ({
    label:
      displayList?.find((field) => field.Name === name)?.DisplayName ??
      name.slice(0, name.lastIndexOf('_att')).replaceAll('_', ' '),
    value: value.replace(/\[r\]/gi, '&reg;'),
  }));
  return [...listed, ...named];
}

function documentsOf(product: SearchProduct): ProductDocument[] {
  return fieldsEnding('_doc', product).map(([name, url]) => ({ linkText: documentTitles[name] ?? name, url }));
}

/** Leaves out fields without a value. */
function fieldsEnding(ending: string, product: SearchProduct): [string, string][] {
  // Blanks after a name do not keep it from matching, but the name is passed on untrimmed. Null,
  // undefined and the empty text are left out, while 0 and false stay and become "0" and "false".
  return Object.entries(product)
    .filter(([name, value]) => name.trim().endsWith(ending) && (value ?? '') !== '')
    .map(([name, value]) => [name, String(value)]);
}
