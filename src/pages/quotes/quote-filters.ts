import type { AccountSummary } from '../../models/account-summary';
import { requestDay } from '../../models/day';

export const QUOTES_A_PAGE = 25;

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

/** Asks for one page of a list of quotes. */
export function quoteListBody(pageNumber: number, filter: QuoteListFilter) {
  return {
    pageNumber,
    pageSize: QUOTES_A_PAGE,
    sortBy: 'Quote_Date__c',
    sortDir: filter.sortDir,
    quoteNumberFilter: filter.quoteNumberFilter ?? null,
    catalogNumberFilter: filter.catalogNumberFilter ?? null,
    jobNameFilter: filter.jobNameFilter ?? null,
    poNumberFilter: filter.poNumberFilter ?? null,
    dateRequestedStart: requestDay(filter.dateRequestedStart),
    dateRequestedEnd: requestDay(filter.dateRequestedEnd),
    dueDateStart: requestDay(filter.dueDateStart),
    dueDateEnd: requestDay(filter.dueDateEnd),
    accountIdFilter: filter.account?.id,
  };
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
