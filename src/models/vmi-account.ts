/** A field that an account adds to the form before an order. */
export interface VmiCustomField {
  name: string;
  /** "Text Field" or "Pick List". */
  type: string;
  /** The choices of a pick list. */
  values?: string[];
  required?: boolean;
  /** A number as a text. */
  displayOrder?: string;
}

/** An account whose stock the distributor manages, and what its customer may do and see there. */
export interface VmiAccount {
  AccountNumber: string;
  LocationNumber: string;
  ZUVWEBCustomerId: number | string;
  CPAllowReplenishment?: boolean;
  CPAllowAdjustment?: boolean;
  CPAllowCycleCount?: boolean;
  HideMinMaxQty?: boolean;
  HideQtyOrdered?: boolean;
  HideQtyAvailable?: boolean;
  CustomFields?: { CustomFields?: VmiCustomField[] };
}
