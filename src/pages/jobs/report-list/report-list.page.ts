import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PdfService } from '../../../services/device/pdf.service';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { JobReport } from '../job';
import type { JobReportFilter } from '../job-filters';
import { JobRequests } from '../job-requests';

/** The reports of a job, which open as documents. */
@Component({
  selector: 'page-report-list',
  imports: [DatePipe, IonIcon, ListPageComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      [headerText]="jobNumber() ? 'Reports (Job ' + jobNumber() + ')' : 'Reports'"
      [list]="reports"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list [list]="reports" things="Reports">
        <button type="button" class="row" *listRow="let report of reports.rows()" (click)="viewReport(report)">
          <span class="text">
            <strong>{{ report.name }}</strong>
            <span class="detail">{{ report.type }}</span>
          </span>
          <span class="end">{{ report.createdDate | date: 'M/dd/yyyy' }}</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
  `,
})
export class ReportListPage implements OnInit {
  readonly jobId = input.required<string>();
  readonly jobNumber = input<string>();

  private readonly events = injectEvents();
  private readonly pdf = inject(PdfService);
  private readonly requests = inject(JobRequests);
  private readonly stack = injectPageStack();

  protected readonly reports = new FilteredList(
    (_, filter: JobReportFilter) => this.requests.getJobReports(this.jobId(), filter),
    { none: { sortBy: 'Created_Date__c', sortDirection: 'ASC' }, clearsSorting: true },
  );

  ngOnInit(): void {
    void this.reports.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Report List');
  }

  protected async openFilterModal(): Promise<void> {
    const answer = await this.stack.openModal('ReportListFilterPage', {
      currentFilter: this.reports.filter(),
      types: this.reports.reply()?.jobReportTypeFilterOptions ?? [],
    });
    await this.reports.apply(answer);
  }

  /** A report without an id is created from the job when it is opened. */
  protected viewReport({ id, jobId }: JobReport): void {
    const { templateId = '', suppressLotLineItems = false, suppressServiceLineItems = false } = this.reports.reply()!;
    const reportId = id ?? jobId;
    if (reportId) this.pdf.openJobReport(reportId, templateId, !id, suppressLotLineItems, suppressServiceLineItems);
  }
}
