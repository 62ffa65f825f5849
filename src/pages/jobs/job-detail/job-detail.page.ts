/*
 * Loads a job and its lines and leads from there to releases, lists, discussions and single items.
 * The job is a signal and the lines are a paged list; both are fetched by read, which serves the
 * first load as well as the refresh after a release. The groups are derived from the rows that the
 * list holds, so they follow each reload without a call. An event about a late release refreshes
 * the lines alone.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { AccordionGroupComponent } from '../../../components/accordion/accordion-group.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PagedList } from '../../../components/long-list/paged-list';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { ItemOrNoteComponent } from '../../../components/rows/item-or-note.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectDetailLoader, showAnew } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { UNGROUPED, groupLines } from '../job';
import type { Job, JobLineItem } from '../job';
import { JobRequests } from '../job-requests';

/** A job, the ways to all that belongs to it, and its lines, by group or as one list. */
@Component({
  selector: 'page-job-detail',
  imports: [
    AccordionGroupComponent,
    ActionListItemComponent,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    ItemOrNoteComponent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './job-detail.page.html',
  styleUrl: './job-detail.page.scss',
})
export class JobDetailPage implements OnInit {
  readonly jobId = input.required<string>();

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(JobRequests);
  private readonly loadOrLeave = injectDetailLoader();
  protected readonly stack = injectPageStack();

  protected readonly permissions = this.generalData.getPermissions();
  /**
   * Worked out once on creation: it takes an active account with an Id as well as the permission
   * to save carts. A later change of account does not reach a page that is already open.
   */
  protected readonly showsOptions = !!this.generalData.getActiveAccount()?.Id && this.permissions.allowSaveCarts;

  protected readonly job = signal<Job | undefined>(undefined);
  protected readonly lines = new PagedList(({ page }) => this.requests.getJobLineItems(this.jobId(), page), undefined);
  /**
   * Grouped anew whenever the rows change, so lines that arrive later can join a group that is
   * already shown.
   */
  protected readonly groups = computed(() => groupLines(this.lines.rows()));
  protected readonly groupNames = computed(() => [...this.groups().keys()]);
  /**
   * One group with a name of its own is enough for true. It is false if UNGROUPED is the sole
   * name, and also while there are no lines.
   */
  protected readonly isGrouped = computed(() => this.groupNames().some((name) => name !== UNGROUPED));
  /** The user's choice; it has an effect only if there are groups. */
  protected readonly groupView = signal(true);

  constructor() {
    // Releases of other jobs are ignored. The handler may be set up in the constructor although
    // jobId has no value there, because it reads the id when the event arrives.
    this.events.on('job:released:late', (id) => id === this.jobId() && void this.lines.reload());
  }

  ngOnInit(): void {
    // The first point at which read can use the required jobId.
    void this.load();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Job Detail');
  }

  protected viewJobItemDetail(jobDetail: Job, jobItem: JobLineItem): void {
    void this.stack.open('JobItemDetailPage', { jobDetail, jobItem });
  }

  protected async goToReleaseMaterials(): Promise<void> {
    // The release page's answer decides: after a falsy one the job and its lines stay as they are,
    // without a request.
    if (!(await this.stack.open('ReleaseMaterialsPage', { jobId: this.jobId() }))) return;
    await this.messages.whileLoading('Loading job…', () => showAnew(this.job, () => this.read()));
  }

  protected addToMyLists(): void {
    void this.stack.openModal('MyListAddPage', { idToAdd: this.jobId(), itemCount: this.lines.rows().length });
  }

  protected startDiscussion(): void {
    // The const assertion keeps relatedObjectType the literal 'job' instead of widening it to
    // string.
    const related = { relatedObjectId: this.jobId(), relatedObjectType: 'job' } as const;
    void this.stack.open('DiscussionDetailPage', { new: true, ...related });
  }

  private async load(): Promise<void> {
    const job = await this.loadOrLeave('Loading job…', 'There was an error loading the job.', () => this.read());
    // Without a result the signal stays undefined, which the template has to cope with.
    if (job) this.job.set(job);
  }

  /** Reads the job and its lines at the same time. The list of lines reports its own failures. */
  private async read(): Promise<Job> {
    const lines = this.lines.reload();
    const job = await this.requests.getJobDetail(this.jobId());
    // If no rows are there when the job arrives, as on a first load with slow lines, the job is
    // shown without waiting for them. If 20 rows from before a release are still there, the reload
    // has to finish first.
    if (this.lines.rows().length) await lines; // an old one must not be opened any more
    return job;
  }
}
