/**
 * An item as the user types it. A row that comes back with a problem has further members; they are sent back with the
 * next try.
 */
export interface QuoteItemRow {
  productId: string;
  /** The catalog's number or the customer's own, in capitals. */
  catalogNumber: string;
  notes: string;
  /** NaN while the field holds no whole number; never sent so. */
  quantity: number;
  customerPartNumber: string;
  previousValues: string;
  /** Products that the user may have meant, if the number fits none. */
  alternativeProductsMobile?: { id: string; prodName: string }[] | null;

  isCustom?: boolean;
  isQuantityError?: boolean;
  notFoundWarning?: boolean;
  errorMsg?: string | null;
}

export function emptyRow(): QuoteItemRow {
  return {
    productId: '',
    catalogNumber: '',
    notes: '',
    quantity: 0,
    customerPartNumber: '',
    previousValues: '',
    alternativeProductsMobile: [],
  };
}
