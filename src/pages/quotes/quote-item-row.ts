/**
 * An item as the user types it. A row that comes back with a problem holds more than this, all of which returns with
 * the next try.
 */
export interface QuoteItemRow {
  productId: string;
  /** The catalog's number or the customer's own, in capitals. */
  catalogNumber: string;
  notes: string;
  quantity: number;
  customerPartNumber: string;
  previousValues: string;
  /** What could be meant by an entry that fits no product. */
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

/** The whole number that a typed text begins with; 0 for what is no number. */
export function typedQuantity(text: string): number {
  return Number.isNaN(Number(text)) ? 0 : Number.parseInt(text, 10) || 0;
}
