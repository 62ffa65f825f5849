/*
 * Loads the jobs as soon as the page is created, hands the list to the search picker and closes
 * the page with the record that the user chooses.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { wholeList } from '../../../components/long-list/paged-list';
import { SearchPickerComponent } from '../../../components/search-picker/search-picker.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { jobText } from '../job';
import type { JobRecord } from '../job';
import { QuoteRequests } from '../quote-requests';

/** Lets the user search the jobs of the company and choose one, with which the page closes. */
@Component({
  selector: 'page-job-picker',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <search-picker things="Jobs" [list]="jobs" [textsOf]="textsOf" [labelOf]="jobText" (chosen)="stack.close($event)" />
  `,
})
export class JobPickerPage {
  /**
   * For the type checker only: `declare` creates no field. It types what `stack.close` accepts.
   */
  declare readonly closesWith: JobRecord;

  private readonly requests = inject(QuoteRequests);
  protected readonly stack = injectPageStack<this['closesWith']>();

  /**
   * A template reaches only members of its class, so the imported function is made one.
   */
  protected readonly jobText = jobText;
  protected readonly jobs = wholeList(() => this.requests.getJobsForQuoteRequest());

  constructor() {
    void this.jobs.start();
  }

  /**
   * Gives both name and number, either of which may be undefined, whereas `jobText` settles on one
   * of them.
   */
  protected textsOf({ Job_Name__c: name, ZUV_Job_Management_Number__c: number }: JobRecord) {
    return [name, number];
  }
}
