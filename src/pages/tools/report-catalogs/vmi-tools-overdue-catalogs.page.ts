/*
 * Offers the catalogs of an account for one kind of tool report, each with a count of its report
 * rows, and opens the report on the catalog that is chosen. The report type picks an entry of
 * toolReports, which gives the page its title and ToolRequests the service to ask. Type, account
 * and catalog are then handed on together to the list page, which reads the rows itself.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { VmiToolCatalog } from '../../stock-work/tool-records';
import { CountedCatalogsComponent } from '../counted-catalogs.component';
import { toolReports } from '../tool-report';
import type { ToolReportType } from '../tool-report';
import { ToolRequests } from '../tool-requests';

/** Asks which catalog a report is about. */
@Component({
  selector: 'page-vmi-tools-overdue-catalogs',
  imports: [CountedCatalogsComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <counted-catalogs
      nothing="No tool catalogs yet."
      [accountId]="account().id!"
      [count]="countRows"
      (chosen)="openToolsOverdueList($event)"
    >
      <page-header subheaderText="Tool Manager Reports" [headerText]="about().title" />
      <page-header isMidPageHeader headerText="Select Catalog to Generate Report" />
    </counted-catalogs>
  `,
})
export class VmiToolsOverdueCatalogsPage {
  readonly type = input.required<ToolReportType>();
  readonly account = input.required<AccountSummary>();

  private readonly events = inject(EventBus);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack();

  protected readonly about = computed(() => toolReports[this.type()]);

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Overdue Catalog List');
  }

  /**
   * An arrow function held in a field, because the template hands it over as a value and it must
   * keep its own `this`. The count comes from reading every page of the report without a filter,
   * so a catalog with a long report costs several requests.
   */
  protected readonly countRows = ({ toolCatalogId }: VmiToolCatalog): Promise<number> =>
    this.requests.countReportRows(this.about().service, this.account(), toolCatalogId);

  protected openToolsOverdueList(catalog: VmiToolCatalog): void {
    void this.stack.open('VmiToolsOverdueListPage', { type: this.type(), account: this.account(), catalog });
  }
}
