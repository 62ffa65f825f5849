import { ChangeDetectionStrategy, Component, computed, inject, resource, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PickerSearchComponent } from '../../../components/picker-search/picker-search.component';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/page-stack';
import { jobText } from '../job';
import type { JobRecord } from '../job';
import { QuoteRequests } from '../quote-requests';

/** Lets the user search the jobs of the company and choose one, with which the page closes. */
@Component({
  selector: 'page-job-picker',
  imports: [IonContent, ListRowDirective, LoadFailedComponent, LongListComponent, PickerSearchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <picker-search things="jobs" [(search)]="search" />
    <ion-content>
      @if (jobs.error()) {
        <load-failed message="The jobs could not be loaded." (tryAgain)="jobs.reload()" />
      } @else if (jobs.hasValue()) {
        <long-list [search]="search()">
          <button type="button" class="row" *listRow="let job of displayedJobs()" (click)="stack.close(job)">
            {{ jobText(job) }}
          </button>
        </long-list>
        @if (!jobs.value().length) {
          <p class="notice" role="status">No Jobs Found</p>
        } @else if (!displayedJobs().length) {
          <p class="notice" role="status">No job matches “{{ search() }}”.</p>
        }
      }
    </ion-content>
  `,
})
export class JobPickerPage {
  declare readonly closesWith: JobRecord;

  private readonly messages = inject(Messages);
  private readonly requests = inject(QuoteRequests);
  protected readonly stack = injectPageStack<this['closesWith']>();

  protected readonly jobText = jobText;
  protected readonly search = signal('');
  protected readonly jobs = resource({
    loader: () => this.messages.whileLoading('Loading jobs…', () => this.requests.getJobsForQuoteRequest()),
  });
  protected readonly displayedJobs = computed(() => {
    const search = this.search().toUpperCase();
    return this.jobs
      .value()!
      .filter((job) =>
        [job.Job_Name__c, job.ZUV_Job_Management_Number__c].some((text) => text?.toUpperCase().includes(search)),
      );
  });
}
