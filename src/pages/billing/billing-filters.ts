/*
 * Describes what can be asked of the three billing lists, as the filter pages hold it and before
 * `BillingRequests` turns it into the names and date formats of the backend. A field left out sets
 * no limit.
 */
import type { AccountSummary } from '../../models/account-summary';

interface BillingFilter {
  sortDir: 'ASC' | 'DESC';
  account?: AccountSummary | null;
}

/** Days are texts like 2024-12-31; totals are texts as typed. */
export interface InvoiceListFilter extends BillingFilter {
  approvedFilter: '' | 'approved' | 'notapproved';
  invoiceNumberFilter?: string;
  orderDateStart?: string;
  orderDateEnd?: string;
  invoiceDateStart?: string;
  invoiceDateEnd?: string;
  invoiceTotalStart?: string;
  invoiceTotalEnd?: string;
  catalogNumberFilter?: string;
  poNumberFilter?: string;
  jobNameFilter?: string;
}

export interface CreditMemoListFilter extends BillingFilter {
  memoFilter?: string;
  memoDateStart?: string;
  memoDateEnd?: string;
  memoTotalStart?: string;
  memoTotalEnd?: string;
  memoCatalogNumberFilter?: string;
  memoPoNumberFilter?: string;
  memoJobNameFilter?: string;
}

export interface StatementListFilter extends BillingFilter {
  /**
   * Statements alone choose their sort column; the other two lists are sorted by a fixed one.
   */
  sortBy: string;
  /** Months like 2024-12. */
  startDate?: string;
  endDate?: string;
}
