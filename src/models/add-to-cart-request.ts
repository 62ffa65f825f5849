/** One line to put into the cart; what is not known of it stays out. Members stand in wire order. */
export interface CartLineItemRequest {
  productId?: string;
  catalogNumber?: string;
  manufacturerCode?: string;
  stockIndicator?: string;
  costPerUnit?: number;
  quantity?: number;
  costUnitOfMeasure?: string;
  partNumber?: string;
  partDescription?: string;
  isCustom?: boolean;
  /** What a product of the builder was matched to: maker and catalog number, in capitals, joined by "||". */
  pbMatchupMfrCat?: string;
  isFromProductBuilder?: boolean;
  quoteId?: string;
  quoteLineId?: string;
}

export interface AddToCartRequest {
  cartId: string;
  siteId: string;
  /** Empty for what was made to measure: an item of the product builder or a wire reel. */
  lineItems: CartLineItemRequest[];
  pbItemString?: string;
  pbItemSearchData?: object;
  singleReelString?: string;
  parallelReelString?: string;
}
