import { ChangeDetectionStrategy, Component, computed, inject, input, signal, viewChild } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { PAST_DAY, isPast } from '../../../components/checked-form/checks';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { DateFieldComponent } from '../../../components/date-field/date-field.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { wholeList } from '../../../components/long-list/paged-list';
import type { PagedList } from '../../../components/long-list/paged-list';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { SearchFieldComponent } from '../../../components/search-field/search-field.component';
import { today } from '../../../models/day';
import { ItemQuantityUtil } from '../../../models/item-quantity-util';
import { findRows } from '../../../models/list-util';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { JobRequests } from '../job-requests';
import { getRemainingQuantity, isUnreadable, wantedLines, withQuantitiesOf } from '../release-line';
import type { ReleaseLineWrapper } from '../release-line';

/** Has material that is held for a job shipped on a date. Closes with true once it is ordered. */
@Component({
  selector: 'page-release-materials',
  imports: [
    DateFieldComponent,
    FormRowComponent,
    FormsModule,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    ListRowDirective,
    LongListComponent,
    NumberSelectorComponent,
    PageButtonComponent,
    PageHeaderComponent,
    SearchFieldComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './release-materials.page.html',
  styleUrl: './release-materials.page.scss',
})
export class ReleaseMaterialsPage implements OnInit {
  declare readonly closesWith: true;
  readonly jobId = input.required<string>();

  private readonly alertProblem = injectProblemAlert();
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(JobRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  // What it shows

  protected readonly today = today;
  protected readonly keyboard = inject(SoftKeyboard);
  protected readonly jobManagementNumber = signal('');
  protected readonly lines: PagedList<ReleaseLineWrapper> = wholeList(() => this.getUnreleasedLines());
  protected readonly filterTerm = signal('');
  /** By their ids: a row that is read anew stays as it is drawn, with what the user is just typing. */
  protected readonly found = computed(() => {
    const found = new Set(findRows(this.lines.rows(), this.filterTerm(), ({ line }) => [line.Catalog_Number__c]));
    // What is wrong stays in sight.
    return this.lines
      .rows()
      .filter((wrapper) => found.has(wrapper) || isUnreadable(wrapper))
      .map(idOf);
  });
  private readonly byId = computed(() => new Map(this.lines.rows().map((wrapper) => [idOf(wrapper), wrapper])));
  protected readonly getRemainingQuantity = getRemainingQuantity;
  protected readonly shipDate = signal('');
  protected readonly shipDateError = signal<string | false>(false);
  /** Off while the lines are loading or missing, so that nothing is released by old quantities. */
  protected readonly isDisabled = computed(() => this.lines.state() !== 'idle');
  private readonly content = viewChild.required(IonContent);

  protected find(id: string): ReleaseLineWrapper | undefined {
    return this.byId().get(id);
  }

  // What the user can do

  protected setQuantity(id: string, qtyReleased: number | ''): void {
    this.lines.rows.update((all) => all.map((each) => (idOf(each) === id ? { ...each, qtyReleased } : each)));
  }

  protected async doRelease(): Promise<void> {
    if (this.isDisabled()) return;
    if (this.doValidation() && (await this.submit())) await this.stack.close(true);
  }

  private doValidation(): boolean {
    this.shipDateError.set(this.shipDate() ? isPast(this.shipDate()) && PAST_DAY : 'Please enter a ship date.');
    if (this.shipDateError()) void this.content().scrollToTop(300);
    if (this.lines.rows().some(isUnreadable)) {
      void this.alertProblem({ subHeader: ItemQuantityUtil.NOT_WHOLE });
      return false;
    }
    const isAnyReleased = wantedLines(this.lines.rows()).length > 0;
    if (!isAnyReleased) void this.messages.alert({ subHeader: 'Please enter a quantity for at least one item.' });
    return isAnyReleased && !this.shipDateError();
  }

  private async submit(): Promise<boolean> {
    const failed = 'Error submitting release materials.  Please try again later.';
    let problem: string | undefined;
    try {
      const send = () => this.requests.doReleaseMaterialsSubmit(this.jobId(), this.shipDate(), this.lines.rows());
      if ((await this.messages.whileLoading('Submitting…', send)) !== 'success') problem = failed;
    } catch (error) {
      problem = failureText(error, failed);
    }
    if (!problem) {
      this.tellReleased();
      return true;
    }
    void this.readAnew();
    await this.messages.alert({ header: 'Error', subHeader: problem });
    return false;
  }

  private tellReleased(): void {
    const distributor = this.generalData.getWebsite().Doing_Business_As_Name__c;
    void this.messages.toast({
      message: `Job Items have been submitted to release for shipment${distributor ? ` to ${distributor}` : ''}`,
      buttons: ['Close'],
    });
  }

  // How it loads

  constructor() {
    askBeforeLosing(
      () => !!this.shipDate() || this.lines.rows().some(isUnreadable) || wantedLines(this.lines.rows()).length > 0,
    );
    this.events.on('job:released:late', (id) => {
      if (id !== this.jobId()) return;
      this.tellReleased();
      void this.readAnew();
    });
  }

  ngOnInit(): void {
    void this.lines.start();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Release Materials');
  }

  /** A colleague may have released some of it. Without the lines nothing can be released: the list's top says so. */
  private async readAnew(): Promise<void> {
    await this.lines.reload();
    if (this.lines.state() === 'failed') await this.content().scrollToTop(300);
  }

  private async getUnreleasedLines(): Promise<ReleaseLineWrapper[]> {
    const { job, releaseLineWrappers } = await this.requests.getUnreleasedJobLines(this.jobId());
    this.jobManagementNumber.set(job.ZUV_Job_Management_Number__c ?? '');
    return withQuantitiesOf(this.lines.rows(), releaseLineWrappers);
  }
}

const idOf = ({ line }: ReleaseLineWrapper) => line.Id;
