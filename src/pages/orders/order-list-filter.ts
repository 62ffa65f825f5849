import { format, subMonths } from 'date-fns';
import type { AccountSummary } from '../../models/account-summary';
import { requestDay } from '../../models/day';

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

/** Lists of orders begin with the last six months. */
export function ofLastMonths(filter: OrderListFilter): OrderListFilter {
  return { ...filter, orderDateStart: format(subMonths(new Date(), 6), 'yyyy-MM-dd') };
}

/** The filter as requests send it. */
export function orderFilterBody(filter: OrderListFilter) {
  return {
    sourceFilter: filter.sourceFilter,
    orderFilter: filter.orderFilter ?? null,
    orderAccountFilter: filter.account?.id,
    orderDateStart: requestDay(filter.orderDateStart),
    orderDateEnd: requestDay(filter.orderDateEnd),
    totalStart: filter.totalStart ?? null,
    statusFilter: filter.statusFilter ?? '',
    totalEnd: filter.totalEnd ?? null,
    catalogNumberFilter: filter.catalogNumberFilter ?? null,
    poNumberFilter: filter.poNumberFilter ?? null,
    jobNameFilter: filter.jobNameFilter ?? null,
  };
}
