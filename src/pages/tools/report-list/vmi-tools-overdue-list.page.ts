/*
 * Shows the rows of one tool report for one catalog, read in pages of 50 and narrowed by a filter
 * from a modal. ngOnInit starts the list, whose loader asks ToolRequests for pages, keeps the
 * entries that isReported accepts and turns them into display rows. Sorting is left to the
 * service, while the filter on names is applied here. A new filter goes through the same list
 * object, so the loader runs with the filter it is given and not with one read from the page.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { readOn } from '../../../components/long-list/read-on';
import { ReportEntryComponent } from '../../../components/report-entry/report-entry.component';
import type { ReportRow } from '../../../components/report-entry/report-row';
import type { AccountSummary } from '../../../models/account-summary';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { allTools } from '../../stock-work/tool-records';
import type { ToolFilter, VmiToolCatalog } from '../../stock-work/tool-records';
import { VmiAccounts } from '../../vmi/vmi-accounts';
import { isReported, toolReportRow, toolReports } from '../tool-report';
import type { ToolReportType } from '../tool-report';
import { ToolRequests } from '../tool-requests';

/**
 * Used both as the page size sent to the service and as the size told to readOn, and the two must
 * stay equal.
 */
const PAGE = 50;

/** A report on the tools of a catalog. */
@Component({
  selector: 'page-vmi-tools-overdue-list',
  imports: [ListPageComponent, ListRowDirective, LongListComponent, ReportEntryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      wide
      hideSearch
      [headerText]="catalog().catalogName"
      [caption]="about().subheader"
      [list]="reports"
      [resultCount]="reports.rows().length"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list twoColumns [list]="reports" things="Reports" nothing="No reports.">
        <div class="row" *listRow="let row of reports.rows()"><report-entry [row]="row" /></div>
      </long-list>
    </list-page>
  `,
})
export class VmiToolsOverdueListPage implements OnInit {
  readonly type = input.required<ToolReportType>();
  readonly account = input.required<AccountSummary>();
  readonly catalog = input.required<VmiToolCatalog>();

  private readonly accounts = inject(VmiAccounts);
  private readonly destroyRef = inject(DestroyRef);
  private readonly events = inject(EventBus);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack();

  protected readonly about = computed(() => toolReports[this.type()]);
  /**
   * The explicit type is needed because the loader refers to `reports` within its own initialiser,
   * where TypeScript could not infer it.
   */
  protected readonly reports: FilteredList<ReportRow, ToolFilter> = new FilteredList(
    async (place, filter: ToolFilter) => {
      const found = await readOn(
        place,
        (pageNumber) => {
          // The whole filter is spread in, but getToolsReport takes only the paging and sorting
          // fields from it. The names to filter by never reach the service, which is why
          // isReported checks each entry afterwards.
          const part = { pageNumber, pageSize: PAGE, ...filter };
          return this.requests.getToolsReport(this.about().service, this.account(), this.catalog().toolCatalogId, part);
        },
        (entry) => isReported(entry, filter),
        () => !this.destroyRef.destroyed && this.reports.filter() === filter,
        PAGE,
      );
      // The account number is put into its shown form on a copy of the entry, before the row is
      // built, since toolReportRow prints the number as it gets it.
      const rows = found.rows.map((entry) => {
        const accountNumber = this.accounts.shownNumber(entry.accountNumber);
        return toolReportRow({ ...entry, accountNumber }, this.type());
      });
      // Whatever else readOn returned is passed on to the list unchanged; only the rows are
      // exchanged for their display form.
      return { ...found, rows };
    },
    { none: allTools, clearsSorting: true },
  );

  ngOnInit(): void {
    void this.reports.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Overdue Report List');
  }

  /**
   * The status field is hidden because isReported looks only at catalog number, manufacturer code
   * and asset number, so a chosen status would change nothing in a report.
   */
  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.reports.filter(), hideStatusFilter: true };
    await this.reports.apply(await this.stack.openModal('VmiToolListFilterPage', params));
  }
}
