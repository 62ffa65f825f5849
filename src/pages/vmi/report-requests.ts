/*
 * Fetches the entries of four stock reports from the backend and brings the replies into the shape
 * that the row builders expect. Three of the reports go through the common report method, while
 * the scans build their own request because they also filter by job and PO number. Scans are then
 * joined with catalog products through a signal, so entries can be returned before the catalog has
 * answered.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import type { AccountSummary } from '../../models/account-summary';
import { dayText } from '../../models/day';
import type { SearchProduct } from '../../models/search-records';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { SearchService } from '../../services/organisation/search.service';
import { orNothing } from '../../services/request-time';
import { parseCustomFields } from './report-rows';
import type {
  InventoryReportEntry,
  ProductUsageReportEntry,
  ScanInOutEntry,
  TransactionHistoryEntry,
} from './report-rows';

/** Days are texts like 2024-12-31. */
export interface VmiReportFilter {
  account: AccountSummary;
  fromDateFilter?: string | null;
  toDateFilter?: string | null;
  poNumber?: string | null;
  jobName?: string | null;
}

const REPORT_PAGE = 25;
const TRANSACTIONS_PAGE = 100;
/** How long entries wait for their pictures, in milliseconds; later ones are added to what the user reads by then. */
const PICTURES_WAIT = 2000;

/** Reads what has happened to the stock of an account, page by page from 1; an empty page is the end. */
@Injectable({ providedIn: 'root' })
export class ReportRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private readonly search = inject(SearchService);

  /**
   * A reply of null or without products becomes an empty array, which a caller takes for the end
   * of the report.
   */
  async getVmiProductUsageReports(page: number, filter: VmiReportFilter): Promise<ProductUsageReportEntry[]> {
    type Reply = { products?: ProductUsageReportEntry[] } | null;
    return (await this.report<Reply>('VmiProductUsageReports', page, REPORT_PAGE, filter))?.products ?? [];
  }

  async getVmiInventoryReports(page: number, filter: VmiReportFilter): Promise<InventoryReportEntry[]> {
    type Reply = { products?: InventoryReportEntry[] } | null;
    return (await this.report<Reply>('VmiInventoryReports', page, REPORT_PAGE, filter))?.products ?? [];
  }

  /** The organisation filters neither by job nor by PO number. */
  async getVmiTransactionHistoryReports(page: number, filter: VmiReportFilter): Promise<TransactionHistoryEntry[]> {
    // A larger page than for the other reports. Job and PO number are not part of the request, so
    // a caller who needs them has to sift the entries itself.
    type Reply = { transactions?: TransactionHistoryEntry[] } | null;
    const reply = await this.report<Reply>('VmiTransactionHistoryReports', page, TRANSACTIONS_PAGE, filter);
    return (reply?.transactions ?? []).map((entry) => ({
      ...entry,
      customFieldEntries: parseCustomFields(entry.customFields),
    }));
  }

  /** Each with its product, as soon as the catalog answers and if it knows the product. */
  async getVmiScanInOutEntries(page: number, filter: VmiReportFilter): Promise<ScanInOutEntry[]> {
    const { fromDateFilter, toDateFilter } = daysOf(filter);
    // Job and PO number go to the backend here, with null where the filter has none.
    const reply = await this.backend.apex<{ transactions?: ScanInOutEntry[] } | null>('POST', '/Mobile/VmiScanInOut', {
      accountFilter: filter.account.id,
      websiteId: this.generalData.getWebsite().Id,
      pageSize: REPORT_PAGE,
      pageNumber: page,
      poNumber: filter.poNumber ?? null,
      jobName: filter.jobName ?? null,
      fromDateFilter,
      toDateFilter,
    });
    const transactions = reply?.transactions ?? [];
    // Shared by all entries of this page. It starts empty and is filled once, when the search is
    // through.
    const products = signal<SearchProduct[]>([]);
    const search = orNothing(this.search.getProductsByMfrAndCatalog(transactions, true, false)).then((found) =>
      products.set((found?.Products ?? []).map(({ Product }) => Product)),
    );
    // If the search takes 500 ms, the entries are returned after 500 ms; if it takes 3 seconds,
    // they are returned after 2 and get their products a second later. The race does not stop the
    // search, which still sets the signal afterwards.
    await Promise.race([search, new Promise((passed) => setTimeout(passed, PICTURES_WAIT))]);
    // Each product is computed from the shared signal and not looked up once, so an entry that was
    // returned without a product gets it when the signal is set.
    return transactions.map((entry) => ({
      ...entry,
      customFieldEntries: parseCustomFields(entry.customFields),
      product: computed(() => products().find((each) => isProductOf(entry, each))),
    }));
  }

  private report<Reply>(
    service: string,
    pageNumber: number,
    pageSize: number,
    filter: VmiReportFilter,
  ): Promise<Reply> {
    // The first entries of the body are the two days, the rest says whose stock and which page.
    // Only the service name differs between the callers.
    const body = { ...daysOf(filter), accountFilter: filter.account.id, pageNumber, pageSize };
    return this.backend.apex<Reply>('POST', `/Mobile/${service}`, body);
  }
}

function daysOf({ fromDateFilter, toDateFilter }: VmiReportFilter) {
  // An empty result of dayText is sent as null, so an open end of the range has one form in the
  // request.
  return { fromDateFilter: dayText(fromDateFilter) || null, toDateFilter: dayText(toDateFilter) || null };
}

/**
 * A product carries several maker codes and catalog numbers; one match in each group is enough,
 * whichever spellings the entry uses.
 */
function isProductOf({ mfrCode, catalogNumber }: ScanInOutEntry, product: SearchProduct): boolean {
  // Without this check an entry lacking a code would match a product lacking one too, since
  // includes finds undefined in a list that holds undefined.
  if (!mfrCode || !catalogNumber) return false;
  return (
    [product.ZUVMfrCode, product.LocalMfrCode_Key].includes(mfrCode) &&
    [product.MfrCatalog, product.ZUVMfrCatalog, product.LocalCatalog_Key].includes(catalogNumber)
  );
}
