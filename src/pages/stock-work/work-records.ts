import { CartUtil } from '../../services/organisation/cart-util';
import type { WorkState } from './work-states';

/** The kinds of work on managed stock. Pages, the device and the requests all know them by these names. */
export type VmiOrderType = 'replenishment' | 'scaninout' | 'cyclecount';
export type ToolTransactionType = 'tool-checkin' | 'tool-checkout' | 'maintenance-checkin' | 'maintenance-checkout';
export type VmiTransactionType = VmiOrderType | ToolTransactionType;

/** How the lines of a draft were picked; it is continued in the same way. */
export type DraftFlow = 'Scan' | 'Browse';

/** What the user says about an order before adding products. */
export interface VmiAccountFormData {
  jobNumber: string;
  poNumber: string;
  employeeNumber: string;
  notes: string;
  /** The account's own fields, by name. */
  customFields: Record<string, string>;
}

/** A product of an account's managed stock, as the organisation names its fields. */
export interface VmiProduct {
  /** Some have none, which may also come as an empty text. */
  VMIProductId?: string;
  VMIProjectId?: string;
  CatalogNumber?: string;
  MfrCode?: string;
  /** The customer's own number for it. */
  CusPartNum?: string;
  Description?: string;
  IsActive?: boolean;
  ItemNum?: string;
  VendorNum?: string;
  MinimumQty?: number;
  MaximumQty?: number;
  QtyAvailable?: number;
  /** On order. In a line of an order it is what that orders. */
  QtyOrdered?: number;
  QtyReplenished?: number;
  Price?: number;
  /** E, C or M: the price is for one, a hundred or a thousand. */
  PriceUOM?: string;
  StockIndicator?: string;
  SpecificationUrl?: string;
  BinLocation?: string;
  isSelected?: boolean;
  showPrices?: boolean;
  productQueryString?: string;
  thumbnailUrl?: string;
}

/** Tells products apart, also those that have no id. */
export function productKey({ VMIProductId, MfrCode, CatalogNumber, ItemNum, BinLocation }: VmiProduct): string {
  return VMIProductId || JSON.stringify([MfrCode, CatalogNumber, ItemNum, BinLocation].map((code) => code || null));
}

/** Whether all that is known of a line is its code. Not every product has a catalog number, or an id. */
export function isUnverified({ VMIProductId, CatalogNumber, MfrCode, ItemNum }: VmiProduct): boolean {
  return !VMIProductId && !CatalogNumber && !MfrCode && !ItemNum;
}

/** A product is found by several codes. */
export function isSameProduct(one: VmiProduct, other: VmiProduct): boolean {
  return !isUnverified(one) && productKey(one) === productKey(other);
}

/** Whether an adjustment puts products into the stock or takes them out. */
export type AdjustmentType = 'ScanIn' | 'ScanOut';
export const adjustmentNames: Record<AdjustmentType, string> = { ScanIn: 'Scan In', ScanOut: 'Scan Out' };

/** A line of an order. Scanned without a connection, it is only a code, a quantity and a note. */
export interface VmiOrderLine extends VmiProduct {
  sku: string;
  /** Missing in drafts only: it has to be entered yet, and above all is no count of none. */
  QtyOrdered?: number;
  lineNotes?: string | null;
  AdjustmentType?: AdjustmentType;
  /** Set on a line whose code was found to be unknown. */
  failReason?: string;
  /** It comes from a draft's copy, which keeps the price but not what the price is for. Never sent. */
  isUnitLost?: boolean;
}

/** Which products of an account are asked for, as texts that they hold. */
export interface VmiProductFilter {
  /** Counts from 1. */
  pageNo: number;
  pageSize: number;
  catalogNumber?: string | null;
  mfrCode?: string | null;
  description?: string | null;
}

interface Work {
  id: string;
  /** Whose it is: only this user's login sends it. */
  userId: string;
  state: WorkState;
  /** When the user entered it, or last saved it, as an ISO text. What was entered first is sent first. */
  enteredAt: string;
  /** When it last went on its way. */
  sentAt?: number;
  /** The id of the draft or failed work that this takes the place of. */
  source?: string;
  /** It was sent and got no answer, so the organisation may have it. Asked for again before it is sent. */
  mayHaveArrived?: boolean;
  /** The draft, or the one that it was made from, was submitted or deleted on another device. Asked for again too. */
  isDoneElsewhere?: boolean;
  /** The draft that it was made from was changed on another device, and is kept beside it. Asked for again too. */
  isChangedElsewhere?: boolean;
  /** It failed while nobody looked: the user has to be told yet. */
  isUntold?: boolean;
}

/** An order, adjustment or count that is kept on the device. */
export interface KeptOrder extends Work {
  type: VmiOrderType;
  /** The account's `pcAccountNumber`. */
  accountNumber: string;
  formData: VmiAccountFormData;
  products: VmiOrderLine[];
  /** Asks for a price instead of placing the order. */
  isQuoteRequest?: boolean;
  /** For a draft. */
  draftFlow?: DraftFlow;
  /** The id of the draft's copy in the organisation. */
  salesforceId?: string;
  /** Names the last save, until the organisation has it too. */
  unsentSave?: string;
  /** What the copy held before that save, as far as this device knows. */
  knownCopy?: string;
  /** What the copy was last sent with and when, until the answer is known. */
  sentAs?: { content: string; at: number };
}

/** A tool as a transaction sends it. */
export interface TransactionTool {
  assetNumber: string;
  estimatedReturnDate?: string | null;
  lastServiceDate?: string | null;
  maintenanceDueDate?: string | null;
  /** The picture's data in base64. */
  toolImage?: { image?: string; contentType?: string };
  /** Why the organisation refused it. */
  failReason?: string;
}

/** Tools that are taken or returned, kept on the device. */
export interface KeptTransaction extends Work {
  type: ToolTransactionType;
  /** The id of the account's record. */
  accountId: string;
  toolCatalogId?: string | null;
  notes?: string | null;
  tools: TransactionTool[];
  jobNumber?: string | null;
  employeeNumber?: string | null;
}

export type VmiWork = KeptOrder | KeptTransaction;

/** An order as the pages hand it to be sent or saved. */
export type VmiOrderContent = Pick<
  KeptOrder,
  'type' | 'accountNumber' | 'formData' | 'products' | 'isQuoteRequest' | 'mayHaveArrived'
>;

/** Tools that are taken or returned, as the pages hand them to be sent. */
export type ToolTransactionContent = Omit<KeptTransaction, keyof Work>;

/** Whatever the pages hand to be sent. */
export type WorkContent = VmiOrderContent | ToolTransactionContent;

export function isOrder(work: VmiWork): work is KeptOrder {
  return 'products' in work;
}

/** Whether it belongs into such an order; a count can come to nothing. */
export function isQuantity(type: VmiOrderType, quantity: unknown): boolean {
  if (quantity === '' || quantity === null || quantity === undefined) return false;
  return Number(quantity) > 0 || (type === 'cyclecount' && Number(quantity) === 0);
}

/** What a quantity of the product costs; nothing where that isn't known. A price without a unit is for one piece. */
export function extendedPrice(
  { Price, PriceUOM, isUnitLost }: VmiProduct & Pick<VmiOrderLine, 'isUnitLost'>,
  quantity: unknown,
): number | null {
  return Price && !isUnitLost ? CartUtil.getExtPriceStandard(Price, PriceUOM, quantity) : null;
}
