import type { AccountSummary } from '../../models/account-summary';

/** What a list of quotes shows; empty members leave nothing out. Days are texts like 2024-12-31. */
export interface QuoteListFilter {
  /** By the day of the quote: "DESC" for the newest first, or "ASC". */
  sortDir: 'ASC' | 'DESC';
  quoteNumberFilter?: string | null;
  catalogNumberFilter?: string | null;
  jobNameFilter?: string | null;
  poNumberFilter?: string | null;
  dateRequestedStart?: string | null;
  dateRequestedEnd?: string | null;
  dueDateStart?: string | null;
  dueDateEnd?: string | null;
  account?: AccountSummary | null;
}

/** The same for a list of quote requests. */
export interface QuoteRequestListFilter {
  sortDir: 'ASC' | 'DESC';
  pendingQuoteNumberFilter?: string | null;
  pendingCatalogNumberFilter?: string | null;
  pendingDateRequestedStart?: string | null;
  pendingDateRequestedEnd?: string | null;
  pendingJobNameFilter?: string | null;
  account?: AccountSummary | null;
}
