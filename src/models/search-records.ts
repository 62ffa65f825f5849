import type { SObject } from './general-data';

/** A catalog record. Further members hold attributes ("…_att") and documents ("…_doc"). */
export interface SearchProduct extends SObject {
  UniqueProductID_Key?: string;
  ProductName?: string;
  MfrShortDescription?: string;
  MfrLongDescription?: string;
  MfrName?: string;
  MfrCatalog?: string;
  ZUVMfrCatalog?: string;
  ZUVMfrCode?: string;
  LocalCatalog_Key?: string;
  LocalMfrCode_Key?: string;
  /** "S" for a product that the branch stocks. */
  StockIndicator_Key?: string;
  ThumbnailURL?: string;
  LargeImageURL?: string;
  ComparatorID_Key?: string;
  CustomerPartNumber_Key?: string;
  CustomerPartDescription?: string;
  UPC?: string;
  isCustom?: boolean;
  Overview?: string;
  FulltechDescription?: string;
  ProductFamilyDescription?: string;
  LocalDescription?: string;
  UNSPSC?: string;
  SpecificationURL?: string;
  MfrLogoURL?: string;
  Attributes?: Record<string, string>[];
}

interface SearchQuantities {
  QuantityOnHand?: number;
  AvailableQuantity?: number;
  AverageLeadTime?: number;
  CartonQuantity?: number;
  SalesMinOrderQuantity?: number;
  SoldInMultiples?: number;
}

/** The account's price. */
interface SearchPrice extends SearchQuantities {
  PriceUom?: string;
  Price?: number;
  BasePrice?: number;
  ListPrice?: number;
  PriceSource?: string;
}

export interface SearchEntry {
  Product: SearchProduct;
  Price?: SearchPrice;
  /** By location. */
  Availability?: Record<string, SearchQuantities>;
}

/** What the search service knows about a field: the label of an attribute, the title and place of a facet. */
export interface DisplayField {
  Name: string;
  DisplayName?: string;
  Priority?: number;
}

export interface SearchResponse {
  Products?: SearchEntry[];
  /** Matches on all pages. */
  TotalCount?: number;
  Metadata?: {
    Fields?: DisplayField[];
    /** The sub-categories of the result. */
    Categories?: { Category: string; Total?: number; ThumbnailURL?: string }[];
  };
  /** The category path of the result. */
  Breadcrumb?: string[];
  /** Field, then value, then the number of products with it. */
  Facets?: Record<string, Record<string, number>>;
}

/** Field name to the chosen values. */
export type SelectedFacets = Record<string, string[]>;

export interface SearchSorting {
  fieldName: string;
  direction: 'Ascending' | 'Descending';
}

/** One category of the catalog's tree, with those below it. */
export interface CategoryNode {
  Category: string;
  Code?: string;
  /** Products in it. */
  Total?: number;
  ThumbnailURL?: string;
  Children?: CategoryNode[];
}

export interface MfrCatalogPair {
  mfrCode?: string;
  catalogNumber?: string;
}

/** A product as the direct search gives it: product, price and quantities side by side. */
export type DirectSearchDocument = SearchProduct & SearchPrice & { IsCustom?: boolean };
