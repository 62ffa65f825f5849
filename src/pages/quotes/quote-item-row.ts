/**
 * An item as the user types it. A row that comes back with a problem has further members; they are sent back with the
 * next try.
 */
export interface QuoteItemRow {
  productId: string | null;
  /** The catalog's number or the customer's own, in capitals. */
  catalogNumber: string;
  notes: string | null;
  /** NaN while the field holds no whole number; never sent so. */
  quantity: number;
  customerPartNumber: string | null;
  previousValues: string | null;
  /** Products that the user may have meant, if the number fits none. */
  alternativeProductsMobile: { id: string; prodName?: string }[] | null;

  isCustom?: boolean;
  isQuantityError?: boolean;
  notFoundWarning?: boolean;
  errorMsg?: string;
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

/** A row that came back with a problem. What it has no value for goes back as null, except what its fields show. */
export function returnedRow(row: Partial<QuoteItemRow>): QuoteItemRow {
  const missing = {
    productId: null,
    notes: null,
    customerPartNumber: null,
    previousValues: null,
    alternativeProductsMobile: null,
  };
  return { ...missing, catalogNumber: '', quantity: 0, ...row };
}
