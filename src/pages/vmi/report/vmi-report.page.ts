/*
 * Shows one of four stock reports, chosen by the report input, as a filtered list that is read
 * page by page. The list calls load with a place and the filter in force; load works out what the
 * account hides, requests the entries and maps them to rows with the builder for that report.
 * Applying the filter modal's answer changes the filter that later loads receive. Titles, screen
 * names and the choice of filter fields come from one table.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import type { Place, RowsPage } from '../../../components/long-list/paged-list';
import { readOn } from '../../../components/long-list/read-on';
import { ReportEntryComponent } from '../../../components/report-entry/report-entry.component';
import type { ReportRow } from '../../../components/report-entry/report-row';
import type { AccountSummary } from '../../../models/account-summary';
import type { VmiAccount } from '../../../models/vmi-account';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { ReportRequests } from '../report-requests';
import type { VmiReportFilter } from '../report-requests';
import { inventoryRow, isWanted, scanRow, transactionRow, usageRow } from '../report-rows';
import { VmiAccounts } from '../vmi-accounts';

/**
 * The keys are the report names that other pages pass in, and ReportName is derived from them. A
 * new report needs an entry here and a case in load.
 */
const reports = {
  scans: { title: 'Scan In/Out', screen: 'VMI Scan In / Scan Out', things: 'Entries', hasOrderFields: true },
  transactions: {
    title: 'VMI Transaction History',
    screen: 'VMI Transaction History Reports',
    things: 'Reports',
    hasOrderFields: true,
  },
  inventory: {
    title: 'VMI Inventory Reports',
    screen: 'VMI Inventory History',
    things: 'Reports',
    hasOrderFields: false,
  },
  usage: {
    title: 'Product Usage',
    screen: 'VMI Product Usage Reports',
    things: 'Reports',
    hasOrderFields: false,
  },
};
export type ReportName = keyof typeof reports;

/** A report on the stock that the distributor manages for an account. */
@Component({
  selector: 'page-vmi-report',
  imports: [ListPageComponent, ListRowDirective, LongListComponent, ReportEntryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './vmi-report.page.html',
})
export class VmiReportPage implements OnInit {
  readonly report = input.required<ReportName>();
  readonly account = input.required<AccountSummary>();
  /**
   * Holds what the account given above may see; it says nothing about another account chosen in
   * the filter.
   */
  readonly vmiAccount = input<VmiAccount>();

  private readonly accounts = inject(VmiAccounts);
  private readonly events = inject(EventBus);
  private readonly requests = inject(ReportRequests);
  private readonly stack = injectPageStack();
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Read on demand and not when the field is set up, since a required input has no value at that
   * time.
   */
  protected readonly about = () => reports[this.report()];
  protected list!: FilteredList<ReportRow, VmiReportFilter>;

  /**
   * The list cannot be created in a field initialiser: its filter contains the account, and
   * reading a required input before Angular has set it throws an error. The unfiltered state
   * therefore still names the account with which the page was opened.
   */
  ngOnInit(): void {
    this.list = new FilteredList((place, filter: VmiReportFilter) => this.load(place, filter), {
      none: { account: this.account() },
    });
    void this.list.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', this.about().screen);
  }

  protected async openFilterModal(): Promise<void> {
    // The modal starts from the filter in force and offers job and PO number only for reports that
    // can use them.
    const params = { currentFilter: this.list.filter(), hasOrderFields: this.about().hasOrderFields };
    // Waits until the modal closes and hands its answer to the list as it is.
    await this.list.apply(await this.stack.openModal('VmiReportFilterPage', params));
  }

  protected openProductDetails(productId: string): void {
    void this.stack.open('ProductDetailPage', { productId });
  }

  private async load(place: Place, filter: VmiReportFilter): Promise<RowsPage<ReportRow>> {
    const { page } = place;
    const { account } = filter;
    // The filter may name another account than the page, and then that account's permissions
    // count. The empty object lets the row builders read their flags even when no permissions are
    // found.
    const hidden = (account.id === this.account().id ? this.vmiAccount() : this.accounts.permissionsOf(account)) ?? {};
    switch (this.report()) {
      // The backend has already applied job and PO number to the scans, so the entries need no
      // further sifting.
      case 'scans':
        return {
          rows: (await this.requests.getVmiScanInOutEntries(page, filter)).map((each) => scanRow(each, hidden)),
        };
      case 'inventory':
        return {
          rows: (await this.requests.getVmiInventoryReports(page, filter)).map((each) => inventoryRow(each, hidden)),
        };
      case 'usage':
        return {
          rows: (await this.requests.getVmiProductUsageReports(page, filter)).map((each) => usageRow(each, hidden)),
        };
      // The request for transactions does not carry job and PO number, so isWanted applies them
      // here. Sifting single pages would not do: a page without a match would be empty and look
      // like the end of the report. readOn is therefore given a function that can read any page.
      case 'transactions': {
        const read = (each: number) => this.requests.getVmiTransactionHistoryReports(each, filter);
        // The filter is compared by reference: once another one is applied, or the page is
        // destroyed, the rows of this search are no longer of use.
        const isAwaited = () => !this.destroyRef.destroyed && this.list.filter() === filter;
        const found = await readOn(place, read, (entry) => isWanted(entry, filter), isAwaited);
        // Replaces only the rows and keeps what else readOn returned about the place in the
        // report. The rows name the filter's account, which may differ from the page's.
        return { ...found, rows: found.rows.map((each) => transactionRow(each, hidden, account)) };
      }
    }
  }
}
