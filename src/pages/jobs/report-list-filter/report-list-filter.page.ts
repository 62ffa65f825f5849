import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { reportSortFields } from '../job-filters';
import type { JobReportFilter } from '../job-filters';
import { JobPaperFilterComponent } from '../job-paper-filter.component';

/** Which reports of a job the list shows, and in what order. */
@Component({
  selector: 'page-report-list-filter',
  imports: [JobPaperFilterComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <job-paper-filter
      headerText="Filter Reports"
      nameLabel="Report Name"
      typeLabel="Report Type"
      [sortFields]="sortFields"
      [types]="types()"
      [currentFilter]="currentFilter()"
    />
  `,
})
export class ReportListFilterPage {
  declare readonly closesWith: FilterAnswer<JobReportFilter>;
  readonly currentFilter = input.required<JobReportFilter>();
  /** The types that the list holds. */
  readonly types = input.required<readonly string[]>();

  protected readonly sortFields = reportSortFields;
}
