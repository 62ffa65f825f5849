/*
 * Turns report entries into the rows that the report page displays, with one builder for each kind
 * of report. The builders share small helpers for dates, units and custom fields, and drop the
 * quantities that the account's flags hide. Two functions work on the entries before that:
 * parseCustomFields makes name and value pairs out of a JSON text, and isWanted decides whether an
 * entry fits the typed job and PO number.
 */
import type { Signal } from '@angular/core';
import { format } from 'date-fns';
import { line, prose, titleOf, when } from '../../components/report-entry/report-row';
import type { ReportEntry, ReportRow } from '../../components/report-entry/report-row';
import type { AccountSummary } from '../../models/account-summary';
import { formatAmount, priceUnitText } from '../../models/amount';
import { readDate } from '../../models/day';
import type { SearchProduct } from '../../models/search-records';
import { StringUtil } from '../../models/string-util';
import type { VmiAccount } from '../../models/vmi-account';
import type { VmiReportFilter } from './report-requests';

export interface ProductUsageReportEntry extends ReportEntry {
  vendorNum?: string;
  itemNum?: string;
  cusPartNum?: string;
  description?: string;
  minimumQty?: number;
  maximumQty?: number;
  productUsage?: number;
}

export interface InventoryReportEntry extends ReportEntry {
  cusPartNum?: string;
  description?: string;
  movingValue?: number;
  nonMovingValue?: number;
  minValue?: number;
  maxValue?: number;
  totalQtyPurchased?: number;
  status?: string;
}

/** What both kinds of movements have in common. */
interface Movement extends ReportEntry {
  transactionType?: string;
  jobName?: string;
  poNo?: string;
  quantity?: number;
  lineNotes?: string;
  /** A JSON list of objects with one member each. */
  customFields?: string;
  /**
   * Filled from customFields by parseCustomFields after the reply has arrived. The row builders
   * read only this list, so an entry has to pass through that step first.
   */
  customFieldEntries: [name: string, value: string][];
  createdOn?: string;
}

export interface TransactionHistoryEntry extends Movement {
  webOrderNo?: string;
  quoteNo?: string;
  notes?: string;
  createdBy?: string;
  price?: number;
  priceUom?: string;
  extendedPrice?: number;
  status?: string;
}

export interface ScanInOutEntry extends Movement {
  /** Only where the catalog knows it. */
  product?: Signal<SearchProduct | undefined>;
}

/**
 * A flag that is absent counts as not hiding, so an empty object shows all quantities.
 */
type Hidden = Pick<VmiAccount, 'HideMinMaxQty' | 'HideQtyOrdered'>;

/** "ScanOut" is "Scan Out". */
const inWords = (type?: string) => (type ?? '').replace(/([a-z])([A-Z])/g, '$1 $2');
/**
 * Falls back to the unit as it was received when there is no wording for it, and to '' without a
 * unit. The price line trims the blank that an empty unit would leave behind the amount.
 */
const unitOf = ({ priceUom }: TransactionHistoryEntry) => priceUnitText(priceUom) || (priceUom ?? '');
const customLines = ({ customFieldEntries }: Movement) =>
  customFieldEntries.map(([name, value]) => ({ label: `${name}:`, value }));
/**
 * Each pattern gives one line of text: 'M/d/yyyy,' and 'h:mm a' turn 2026-01-05T15:04:00 into
 * '1/5/2026,' above '3:04 PM'. A missing or unreadable date gives '--'.
 */
function dateText(text: string | undefined, ...patterns: string[]): string {
  const date = readDate(text);
  return date ? patterns.map((pattern) => format(date, pattern)).join('\n') : '--';
}

/**
 * Product usage is shown in any case; only the minimum and maximum depend on a flag.
 */
export function usageRow(entry: ProductUsageReportEntry, { HideMinMaxQty }: Hidden): ReportRow {
  return {
    title: titleOf(entry),
    description: { ...line('Description:', entry.description), isMarkup: true },
    figures: [
      line('Product Usage:', entry.productUsage),
      ...when(!HideMinMaxQty, line('Min Qty:', entry.minimumQty), line('Max Qty:', entry.maximumQty)),
    ],
    lines: [
      line('Vendor #:', entry.vendorNum),
      line('Item #:', entry.itemNum),
      line('Customer Part #:', entry.cusPartNum),
    ],
  };
}

/**
 * Two flags act independently here: one hides the minimum and maximum, the other the total
 * purchased. The money values are not subject to either.
 */
export function inventoryRow(entry: InventoryReportEntry, { HideMinMaxQty, HideQtyOrdered }: Hidden): ReportRow {
  return {
    title: titleOf(entry),
    description: { ...line('Description:', entry.description), isMarkup: true },
    figures: [
      { label: 'Moving Inventory Value:', value: formatAmount(entry.movingValue) },
      { label: 'Non-Moving Inventory Value:', value: formatAmount(entry.nonMovingValue) },
    ],
    lines: [
      line('Customer Part #:', entry.cusPartNum),
      ...when(!HideMinMaxQty, line('Min Qty:', entry.minValue), line('Max Qty:', entry.maxValue)),
      ...when(!HideQtyOrdered, line('Total Qty Purchased:', entry.totalQtyPurchased)),
      line('Status:', entry.status),
    ],
  };
}

/**
 * The account is a parameter of its own because the last two lines name it and the entry does not
 * carry it.
 */
export function transactionRow(
  entry: TransactionHistoryEntry,
  { HideQtyOrdered }: Hidden,
  account: AccountSummary,
): ReportRow {
  // The source repeats the web order number or, without one, the quote number. Line notes take up
  // a line only when there are any, and each custom field adds one with its own name as the label.
  return {
    title: titleOf(entry),
    figures: [
      ...when(!HideQtyOrdered, line('Quantity:', entry.quantity)),
      { label: 'Ext Price:', value: formatAmount(entry.extendedPrice) },
      { label: 'Created On:', value: dateText(entry.createdOn, 'M/d/yyyy,', 'h:mm a') },
    ],
    lines: [
      line('Job Name:', entry.jobName),
      line('Transaction Type:', inWords(entry.transactionType)),
      line('PO #:', entry.poNo),
      line('Web Order #:', entry.webOrderNo),
      line('Quote #:', entry.quoteNo),
      line('Product Notes:', entry.notes),
      line('Created By:', entry.createdBy),
      line('Source:', entry.webOrderNo || entry.quoteNo),
      ...when(entry.lineNotes, line('Notes:', entry.lineNotes)),
      ...customLines(entry),
      { label: 'Price:', value: `${formatAmount(entry.price)} ${unitOf(entry)}`.trim() },
      line('Status:', entry.status),
      line('Account #:', account.accountNumberForDisplay),
      line('Customer:', account.accountName),
    ],
  };
}

/** A quantity of 0 counts as none here. */
export function scanRow(entry: ScanInOutEntry, { HideQtyOrdered }: Hidden): ReportRow {
  // The product is passed on as a signal, not as its current value, so that a catalog answer
  // arriving later still reaches the row. A quantity of 0 is turned into null and appears as '--',
  // unlike in transactionRow, which shows '0'.
  return {
    title: titleOf(entry),
    isPictured: true,
    product: entry.product,
    figures: [
      ...when(!HideQtyOrdered, line('Qty:', entry.quantity || null)),
      { value: inWords(entry.transactionType) },
      { value: dateText(entry.createdOn, 'M/dd/yyyy') },
    ],
    lines: [
      line('Job:', entry.jobName),
      line('Cust PO #:', entry.poNo),
      ...when(entry.lineNotes, prose('Line Notes:', entry.lineNotes)),
      ...customLines(entry),
    ],
  };
}

/** Unreadable ones are none: the rest of the row is still worth reading. */
export function parseCustomFields(text?: string): [name: string, value: string][] {
  let fields: unknown;
  try {
    // A missing or blank text is read as an empty list and does not have to go through the catch
    // block.
    fields = JSON.parse(text?.trim() || '[]');
  } catch {
    return [];
  }
  // Valid JSON can still be an object, a number or null, none of which could be mapped below.
  if (!Array.isArray(fields)) return [];
  // Takes the first member of each object: [{"Truck":"1"},null,{"Bay":0}] becomes Truck with '1'
  // and Bay with '0'. The null turns into an empty pair, which the filter removes together with
  // blank names and values. The test is made on the text of a value, because 0 itself would count
  // as false and be lost.
  return fields
    .map((field) => Object.entries(field ?? {})[0] ?? [])
    .filter(([name, value]) => [name, value].every((each) => String(each ?? '').trim()))
    .map(([name, value]) => [name, String(value)]);
}

/** By what the user typed, without the blanks around it. */
export function isWanted(entry: Movement, filter: Pick<VmiReportFilter, 'jobName' | 'poNumber'>): boolean {
  // A blank filter lets every entry pass, even one without a value. Otherwise the whole text has
  // to agree apart from case: 'shop' finds 'Shop', 'Sho' does not.
  const isMatch = (value?: string, typed?: string | null) =>
    !typed?.trim() || StringUtil.lowercaseEquals(value, typed.trim());
  return isMatch(entry.jobName, filter.jobName) && isMatch(entry.poNo, filter.poNumber);
}
