import type { WireReelCategory } from './reel-records';

/** What the organisation lets users build. */
export interface BuilderOffer {
  readonly categories: readonly BuilderCategory[];
  /** What wire reels are made of: a category of its own kind. */
  readonly wireReels?: WireReelCategory;
}

/** What the builder offers. Nothing in these records changes: choices and prices are kept in `OpenBuilder`. */
export interface BuilderCategory {
  readonly Id: string;
  readonly Name: string;
  readonly Image?: string;
  readonly Attributes?: readonly BuilderAttribute[];
  readonly ProductGroups?: readonly BuilderGroup[];
  /** Names of categories, its own among them. */
  readonly RelatedCategories?: readonly string[];
  /** Offers what has no product in the catalog for the choices, too, unless it never has one. */
  readonly HeaderLevelHideFlag?: boolean;
  /** Nothing in it can be ordered. */
  readonly NoProductsWithMfrCodeAndCatNum?: boolean;
}

export interface BuilderAttribute {
  readonly Name: string;
  readonly Required?: boolean;
  readonly Values: readonly string[];
  /** One for each of the values, in their order. */
  readonly ValueIds: readonly string[];
}

export interface BuilderGroup {
  readonly Id: string;
  readonly Name: string;
  readonly SubName?: string;
  readonly Products: readonly BuilderProduct[];
}

export interface BuilderProduct {
  readonly Id: string;
  readonly Name: string;
  readonly Image?: string;
  /** Fits whatever is chosen. */
  readonly AlwaysDisplay?: boolean;
  readonly AllMatchupsEmpty?: boolean;
  readonly ProductMatchups?: readonly ProductMatchup[];
  readonly ProductVariants?: readonly ProductVariant[];
  /** The step of the keypad's buttons. */
  readonly Increment?: number;
}

/** The product of the catalog for one combination of choices. */
export interface ProductMatchup {
  readonly MfrCode?: string;
  readonly CatalogNumber?: string;
  /** The ids of the chosen values, joined by commas. */
  readonly RelatedAttributeValueIds?: string;
  readonly ShowProduct?: boolean;
}

export interface ProductVariant {
  readonly Id: string;
  readonly Name: string;
}

/** A product where the user has found it. */
export interface ChosenProduct {
  readonly category: BuilderCategory;
  readonly group: BuilderGroup;
  readonly product: BuilderProduct;
}

/** How a product without a counterpart in the catalog is ordered; the organisation gets it as it is. */
export interface BuilderOrderLine {
  categoryId: string;
  categoryName: string;
  productGroupId: string;
  productGroupName: string;
  productId: string;
  productImage?: string;
  productName: string;
  alwaysDisplay?: boolean;
  minQty?: number;
  multQty?: number;
  /** One for each attribute, empty where nothing is chosen. */
  selectedAttributeValueIds: string[];
  /** The names carry quotation marks. */
  selectedAttributes: Record<string, string>;
  selectedQuantity: number;
  notes: string;
  productVariantId?: string;
  productVariantName?: string;
}
