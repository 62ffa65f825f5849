/*
 * Translates the billing filters into request bodies and posts them to the backend. The three
 * lists go through `list`, which turns an absent reply into an empty array, so callers can always
 * iterate. Days and months are rewritten on the way, as the backend takes them month first. A
 * credit memo's detail takes a path of its own, with repeated tries that share one time limit.
 */
import { Injectable, inject } from '@angular/core';
import { format, parseISO } from 'date-fns';
import { requestDay } from '../../models/day';
import type { SObject } from '../../models/general-data';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { REQUEST_TIME } from '../../services/request-time';
import type { CreditMemoListFilter, InvoiceListFilter, StatementListFilter } from './billing-filters';
import type { CreditMemoReply } from './credit-memo';

/**
 * Sent with invoices and credit memos; the statements request names no page size.
 */
const PAGE_SIZE = 25;
const SORT_BY = 'Created_On__c';
/**
 * Counts the first try too, so there are at most three repeats.
 */
const MAX_TRIES = 4;

/** Reads what the customer was billed and credited. */
@Injectable({ providedIn: 'root' })
export class BillingRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);

  /** An invoice is a sales order. */
  getInvoicesList(pageNumber: number, filter: InvoiceListFilter): Promise<SObject[]> {
    // Filters that are undefined vanish once the body becomes JSON, so an unused one is not sent
    // at all. The tests compare that JSON as text, so moving a member breaks them.
    return this.list('/Mobile/InvoicesList', {
      pageNumber,
      pageSize: PAGE_SIZE,
      sortBy: SORT_BY,
      sortDir: filter.sortDir,
      invoiceFilter: filter.invoiceNumberFilter,
      invoiceDateStart: requestDay(filter.orderDateStart),
      invoiceDateEnd: requestDay(filter.orderDateEnd),
      invoiceTotalStart: filter.invoiceTotalStart,
      invoiceTotalEnd: filter.invoiceTotalEnd,
      invoiceAccountFilter: filter.account?.id,
      invoiceCatalogNumberFilter: filter.catalogNumberFilter,
      invoicePoNumberFilter: filter.poNumberFilter,
      invoiceJobNameFilter: filter.jobNameFilter,
      approvedFilter: filter.approvedFilter,
      // `invoiceDateStart` and `invoiceDateEnd` above are the dates of the order, not of the invoice.
      invoiceDateBegin: requestDay(filter.invoiceDateStart),
      invoiceDateFinish: requestDay(filter.invoiceDateEnd),
    });
  }

  getCreditMemosList(pageNumber: number, filter: CreditMemoListFilter): Promise<SObject[]> {
    // Here `?? null` keeps unused text filters in the JSON as null. An empty text is not replaced
    // and goes out as ''. The account's id has no such fallback and is dropped when undefined.
    return this.list('/Mobile/CreditMemosList', {
      pageNumber,
      pageSize: PAGE_SIZE,
      sortBy: SORT_BY,
      sortDir: filter.sortDir,
      memoFilter: filter.memoFilter ?? null,
      memoAccountFilter: filter.account?.id,
      memoDateStart: requestDay(filter.memoDateStart),
      memoDateEnd: requestDay(filter.memoDateEnd),
      memoTotalStart: filter.memoTotalStart ?? null,
      memoTotalEnd: filter.memoTotalEnd ?? null,
      memoCatalogNumberFilter: filter.memoCatalogNumberFilter ?? null,
      memoPoNumberFilter: filter.memoPoNumberFilter ?? null,
      memoJobNameFilter: filter.memoJobNameFilter ?? null,
    });
  }

  async getCreditMemoDetail(creditMemoId: string): Promise<CreditMemoReply> {
    const { showOrdersAndInvoices } = this.generalData.getPermissions();
    const body = { creditMemoId, showOrdersAndInvoices };
    const end = performance.now() + REQUEST_TIME; // for all tries together: they hold up the screen
    // Has no end condition: the loop is left by returning an answer or by throwing.
    for (let tries = 1; ; tries++) {
      try {
        // Each try gets only the time that is left: after a failure 2000 ms in, the next has
        // `REQUEST_TIME` less 2000. The `await` is needed, since without it a rejection would
        // bypass the `catch`.
        return await this.backend.apex('POST', '/Mobile/CreditMemoDetail', body, end - performance.now());
      } catch (error) {
        // The caller gets the error of the last try; earlier ones are dropped.
        if (tries === MAX_TRIES || performance.now() >= end) throw error;
      }
    }
  }

  getStatements(pageNumber: number, filter: StatementListFilter): Promise<SObject[]> {
    return this.list('/Mobile/GetStatements', {
      websiteId: this.generalData.getWebsite().Id,
      filterAccountId: filter.account?.id,
      startMonthYear: requestMonth(filter.startDate),
      endMonthYear: requestMonth(filter.endDate),
      sortBy: filter.sortBy,
      sortDir: filter.sortDir,
      pageNumber,
    });
  }

  private async list(path: string, body: object): Promise<SObject[]> {
    return (await this.backend.apex<SObject[] | null>('POST', path, body)) ?? [];
  }
}

function requestMonth(month: string | null | undefined): string | null {
  // '2023-09' is read as the first of September and becomes '09/2023'. An empty or missing month
  // becomes null, which stays in the JSON.
  return month ? format(parseISO(month), 'MM/yyyy') : null;
}
