/*
 * Shows a customer's jobs as a long list and leads from there to a job's detail page or to the
 * filter. The FilteredList in jobs holds the shared state: the template reads its rows, and the
 * filter modal is opened with its current filter and the status options of its last reply. Its
 * loader passes filter and page to JobRequests, and the modal's answer goes back into the same
 * object through apply. The constructor starts the list, so the template needs no loading step of
 * its own.
 */
import { DatePipe, TitleCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { FilteredList, beginWithTab } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import type { Job } from '../job';
import type { JobListFilter } from '../job-filters';
import { JobRequests } from '../job-requests';

/**
 * Names no account, so a request made with it carries no account id.
 */
const everything: JobListFilter = { sortBy: 'Created_On__c', sortDirection: 'DESC' };

/** The customer's jobs, the newest first. */
@Component({
  selector: 'page-job-list',
  imports: [DatePipe, IonIcon, ListPageComponent, ListRowDirective, LongListComponent, TitleCasePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page headerText="Jobs" [list]="jobs" (filterButtonClick)="openFilterModal()">
      <long-list [list]="jobs" things="Jobs">
        <button type="button" class="row" *listRow="let job of jobs.rows()" (click)="goToJobDetail(job)">
          <span class="text">
            <strong>{{ job.jobNumber }}</strong>
            @if (job.jobName) {
              <span class="detail">{{ job.jobName }}</span>
            }
            @if (job.pcCustomerAccountNumberForDisplay) {
              <span class="detail">Acct: {{ job.pcCustomerAccountNumberForDisplay }}</span>
            }
            @if (job.poNumber) {
              <span class="detail">PO: {{ job.poNumber }}</span>
            }
          </span>
          <span class="end">
            <span>{{ job.createdOnDate | date: 'M/dd/yyyy' }}</span>
            @if (job.status) {
              <span class="status">{{ job.status | titlecase }}</span>
            }
          </span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
  `,
})
export class JobListPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(JobRequests);
  private readonly stack = injectPageStack();

  protected readonly jobs = new FilteredList(
    ({ page }, filter: JobListFilter) => this.requests.getJobsList(filter, page),
    {
      none: everything,
      clearsSorting: true,
      // The first filter differs from the one for "none" by the default account, which has to be
      // fetched before this filter exists. The spread makes a new object and leaves the shared
      // constant unchanged.
      first: async () => ({ ...everything, account: await this.generalData.getDefaultAccount() }),
    },
    (job) => job.id,
  );

  /**
   * A constructor cannot await, so begin runs on by itself and the page is created before any rows
   * are there.
   */
  constructor() {
    beginWithTab(TabOption.Jobs, this.jobs);
    void this.jobs.begin();
  }

  /**
   * Tied to entering the page, not to creating it, which is why it is not in the constructor.
   */
  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Job List');
  }

  protected async openFilterModal(): Promise<void> {
    // Before the first reply there are no status options, and undefined is passed on.
    const answer = await this.stack.openModal('JobListFilterPage', {
      currentFilter: this.jobs.filter(),
      statusFilterOptions: this.jobs.reply()?.statusFilterOptions,
    });
    // The answer is handed over unexamined; what it means for the list is up to apply.
    await this.jobs.apply(answer);
  }

  protected goToJobDetail({ id }: Job): void {
    void this.stack.open('JobDetailPage', { jobId: id });
  }
}
