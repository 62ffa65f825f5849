import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { wholeList } from '../../../components/long-list/paged-list';
import { SearchPickerComponent } from '../../../components/search-picker/search-picker.component';
import { hasSameMembers } from '../../../models/list-util';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { FollowableJob } from '../follow-requests';

/** Lets the user choose the jobs to be told of; closes with them. */
@Component({
  selector: 'page-jobs-for-notifications',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <search-picker
      headerText="Follow Jobs"
      things="Jobs"
      [list]="list"
      [textsOf]="textsOf"
      [labelOf]="labelOf"
      [(ticked)]="ticked"
      (done)="stack.close(ticked())"
    />
  `,
})
export class JobsForNotificationsPage implements OnInit {
  declare readonly closesWith: ReadonlySet<FollowableJob>;
  readonly jobs = input.required<FollowableJob[]>();
  readonly followed = input.required<ReadonlySet<FollowableJob>>();

  protected readonly stack = injectPageStack<this['closesWith']>();
  protected readonly list = wholeList(() => this.jobs());
  protected readonly ticked = linkedSignal(() => this.followed());

  constructor() {
    askBeforeLosing(() => !hasSameMembers([...this.ticked()], [...this.followed()]));
  }

  ngOnInit(): void {
    void this.list.start();
  }

  protected textsOf = (job: FollowableJob) => [job.Job_Name__c, job.ZUV_Job_Management_Number__c];
  protected labelOf = (job: FollowableJob) =>
    [job.ZUV_Job_Management_Number__c, job.Job_Name__c].filter(Boolean).join(' - ');
}
