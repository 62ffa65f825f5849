import { format, parseISO } from 'date-fns';
import type { AccountSummary } from '../../models/account-summary';

/** What a list of orders shows; empty members leave nothing out. */
export interface OrderListFilter {
  /** By date: "DESC" for the newest first, or "ASC". */
  sortDirection: 'ASC' | 'DESC';
  sourceFilter: '' | 'store' | 'web' | 'VMI' | 'CCS';
  orderFilter?: string | null;
  account?: AccountSummary | null;
  /** Days like 2024-12-31. */
  orderDateStart?: string | null;
  orderDateEnd?: string | null;
  totalStart?: string | null;
  statusFilter?: string;
  totalEnd?: string | null;
  catalogNumberFilter?: string | null;
  jobNameFilter?: string | null;
  poNumberFilter?: string | null;
  /** A colleague's name. Only web orders know who placed them. */
  placedByFilter?: string | null;
}

/** The form in which requests send a day. */
export function requestDay(day: string | null | undefined): string | null {
  return day ? format(parseISO(day), 'MM/dd/yyyy') : null;
}
