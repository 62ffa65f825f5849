import type { Cart, CartLine, SObject } from './general-data';
import type { ShippingMatrixEntry, ShippingMatrixEntryWrapper } from './shipping-matrix-entry-wrapper';

/** How many lines of a cart may be ordered by a photo. */
export const MAX_PHOTOS = 5;

/** A line of the cart, the saved items, an order to verify or a list, with what the screens say of its product. */
export interface LsiCartLine {
  cartLine: CartLine;
  zuvProductId?: string;
  /** May hold markup. */
  productName?: string;
  productShortDescription?: string;
  manufacturer?: string;
  manufacturerCatalog?: string;
  manufacturerCode?: string;
  catalogNumber?: string;
  thumbnailUrl?: string;
  /** Only a line that was ordered by a photo has one. */
  attachmentImageId?: string;
  attachmentImage?: string;
  /** Kept by the distributor, not ordered from the maker. */
  stock?: boolean;
  stockIndicator?: string;
  availability?: number;
  onHand?: number;
  averageLeadTime?: number;
  /** Zero when there is none. */
  price?: number;
  priceUnitOfMeasure?: string;
  showPrices?: boolean;
  salesMinOrderQuantity?: number;
  soldInMultiples?: number;
  partNumber?: string;
  partDescription?: string;
  isCustom?: boolean;
}

/** The number by which the distributor's people know a product: its maker's code and its catalog number. */
export function itemNumber({ manufacturerCode, catalogNumber }: InvalidProduct): string {
  return [manufacturerCode, catalogNumber].filter(Boolean).join(' ');
}

/** A product that is no longer sold and has left the cart. */
export interface InvalidProduct {
  manufacturerCode?: string;
  catalogNumber?: string;
}

/** Tells the user which products have gone; empty when none have. */
export function invalidProductsText(products: readonly InvalidProduct[] | undefined): string {
  if (!products?.length) return '';
  const names = products.map(itemNumber).join(', ');
  return `The following products are unavailable and have been removed from your cart: ${names}`;
}

interface LotLine {
  Product_ID__c?: string;
  Manufacturer_Code__c?: string;
  Catalog_Number__c?: string;
  Bill_Type__c?: string;
  Qty_Ordered__c?: number;
  Ext_Price__c?: number;
}

/** One lot of a quote that is sold by the lot. */
export interface LotGroup {
  lot?: string;
  lines?: { quoteLine?: LotLine }[];
  total?: number;
}
/** Lots by the id of their quote. */
export type LotGroups = Record<string, LotGroup[]>;

export interface CartReply {
  currentCart: Cart;
  lsiCartLines?: LsiCartLine[];
  shippingMatrixEntryWrappers?: ShippingMatrixEntry[];
  anyItemsHidePrice?: boolean;
  invalidProducts?: InvalidProduct[];
  quoteItemsMap?: LotGroups;
}

export type SavedItemsReply = Pick<CartReply, 'lsiCartLines' | 'currentCart' | 'invalidProducts'>;
export type LineChangeReply = Pick<CartReply, 'currentCart' | 'shippingMatrixEntryWrappers'>;

/** What a change of the payment method leads to. */
export interface CartUpdateResult {
  cart: Cart;
  shippingMatrixEntries?: SObject[];
  shippingMatrixEntryWrappers: ShippingMatrixEntryWrapper[];
  cartLines?: LsiCartLine[];
  invalidProducts?: InvalidProduct[];
  anyItemsHidePrice?: boolean;
  quoteItemsMap: LotGroups;
}

export interface Discount {
  Id: string;
  Name?: string;
  Discount_Code__c?: string;
  Discount_Percentage__c?: number;
  Start_Date__c?: string;
  End_Date__c?: string;
}

/** What the user knows the line by; a quote ordered as a whole has no product. */
export function lineName({ catalogNumber, productName, cartLine }: LsiCartLine): string {
  return catalogNumber || productName || `Quote ${cartLine.Sales_Quote__r?.SR_Num__c ?? ''}`.trim();
}

/** Whether the line stands for a whole quote and is shown with its lots. */
export function isLotQuote({ cartLine }: LsiCartLine): boolean {
  const quote = cartLine.Sales_Quote__r;
  return !!cartLine.Sales_Quote__c && !!(quote?.Lot_Quote__c || quote?.Is_Multi_Lot__c);
}
