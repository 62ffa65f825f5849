/*
 * Collects what a tool transaction needs beyond the tools themselves and submits it through the
 * Outbox. The type input decides the wording, the day fields of the tools and whether a job and an
 * employee are asked for. ngOnInit builds the form controls to match, the checked form calls
 * submitTransaction once the input is valid, and content() turns inputs and controls into one
 * transaction. The outcome then decides whether the user goes on to the confirmation, is led to
 * the waiting or failed transactions, or stays here to try again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal, viewChild } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { ValidatorFn } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { CustomFormItemComponent } from '../../../components/custom-form-item/custom-form-item.component';
import { FormUtil } from '../../../components/custom-form-item/form-util';
import { EnterEndsFieldDirective } from '../../../components/enter-ends-field.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ScanButtonComponent } from '../../../components/scan-button/scan-button.component';
import { DeviceUtil } from '../../../services/device-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { maySend, whereItShows } from '../../stock-work/doubts';
import { Outbox } from '../../stock-work/outbox';
import type { WorkOutcome } from '../../stock-work/work-states';
import { isCheckout } from '../../stock-work/tool-records';
import type { ListedTool } from '../../stock-work/tool-records';
import { toolTransactionKinds } from '../../stock-work/tool-transaction-kinds';
import { leadOn } from '../../stock-work/way-on';
import type { WayOn } from '../../stock-work/way-on';
import type { KeptTransaction, ToolTransactionContent, ToolTransactionType } from '../../stock-work/work-records';
import { VmiWorkStore } from '../../stock-work/work-store';
import { failText } from '../fail-text';
import { ToolSummaryComponent } from '../tool-summary.component';
import { dayFields } from './transaction-fields';
import type { ToolDayField } from './transaction-fields';

/**
 * Types without an entry, such as 'tool-checkin', get the general hint from notesHint.
 */
const notesHints: Partial<Record<ToolTransactionType, string>> = {
  'tool-checkout': 'Enter any notes about this checkout.',
  'maintenance-checkout': 'Enter a description of the maintenance that will be performed.',
};

/**
 * One tool with the day fields asked for it. The tool's place in the list is part of each control
 * name: the first two tools of a checkout have 'estimatedReturnDate-0' and
 * 'estimatedReturnDate-1', so the same field of two tools never shares a control.
 */
interface Entry {
  tool: ListedTool;
  fields: ToolDayField[];
}

/** Asks when the tools come back and what they are for, and takes or returns them. */
@Component({
  selector: 'page-vmi-tool-check-in-out-verification',
  imports: [
    BreadcrumbsHeaderComponent,
    BrowsingOfflineComponent,
    CheckedFormDirective,
    CustomFormItemComponent,
    EnterEndsFieldDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
    ScanButtonComponent,
    ToolSummaryComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart [headerText]="out() ? 'Checkout Verification' : 'Check-in Verification'">
      <browsing-offline />
    </header-nav>
    <ion-content>
      <breadcrumbs-header [breadcrumbs]="['Tool Cart', out() ? 'Checkout' : 'Check-in']" activeIndex="1" />
      <form [formGroup]="form" [problemAlert]="problemAlert" (validSubmit)="submitTransaction()">
        <page-header isMidPageHeader headerText="Tools" />
        @for (entry of entries(); track entry) {
          @let problem = problems().get(entry.tool.assetNumber);
          <div class="tool" [class.failed]="problem">
            <tool-summary [tool]="entry.tool" />
            @for (field of entry.fields; track field) {
              <custom-form-item [form]="form" [formControlConfig]="field" />
            }
            @if (problem) {
              <p class="form-error" role="alert">{{ problem }}</p>
            }
          </div>
        }
        <page-header isMidPageHeader [headerText]="kind().details" />
        @if (isForWork()) {
          <form-row enterEndsField label="Job #">
            <input formControlName="jobNumber" autocorrect="off" spellcheck="false" />
            <button beside scans="Job #" [into]="form.controls['jobNumber']"></button>
          </form-row>
          <form-row enterEndsField label="Employee">
            <input formControlName="employeeNumber" autocorrect="off" spellcheck="false" />
            <button beside scans="Employee" [into]="form.controls['employeeNumber']"></button>
          </form-row>
        }
        <form-row [label]="notesLabel()">
          <textarea formControlName="notes" [placeholder]="notesHint()"></textarea>
        </form-row>
        <button type="submit" hidden>Complete</button>
      </form>
    </ion-content>
    <ion-footer>
      <page-button [label]="out() ? 'Complete Checkout' : 'Complete Check-in'" (buttonClick)="checked().submit()" />
    </ion-footer>
  `,
  styles: `
    form {
      padding-bottom: 24px;
    }
    .tool {
      padding: 16px 0;
      border-bottom: 1px solid var(--zuv-line);
    }
    .failed {
      background: var(--zuv-error-light);
    }
    tool-summary {
      padding-inline: 16px;
    }
  `,
})
export class VmiToolCheckInOutVerificationPage implements OnInit {
  readonly type = input.required<ToolTransactionType>();
  readonly accountId = input.required<string>();
  readonly tools = input.required<readonly ListedTool[]>();
  /** Where the tools were picked from a catalog. */
  readonly catalogId = input<string>();
  /** The failed transaction that this one takes the place of. */
  readonly kept = input<KeptTransaction>();

  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly outbox = inject(Outbox);
  private readonly stack = injectPageStack<WayOn>();
  private readonly work = inject(VmiWorkStore);

  /**
   * The footer button stands outside the form, so it submits through this directive. Either way of
   * submitting reaches submitTransaction through validSubmit.
   */
  protected readonly checked = viewChild.required(CheckedFormDirective);
  protected readonly problemAlert = {
    message: 'Please check to make sure all required fields are filled out correctly.',
  };
  protected readonly out = computed(() => isCheckout(this.type()));
  protected readonly kind = computed(() => toolTransactionKinds[this.type()]);
  /**
   * Follows the type and the tools, whereas ngOnInit adds the controls just once. Both inputs
   * therefore have to stay the same while the page is open, or an entry could name a control that
   * the form doesn't have.
   */
  protected readonly entries = computed<Entry[]>(() =>
    this.tools().map((tool, at) => ({ tool, fields: dayFields(this.type(), at) })),
  );
  /** Not for maintenance. */
  protected readonly isForWork = computed(() => this.type().startsWith('tool'));
  protected readonly notesLabel = computed(() => (this.out() ? 'Notes' : 'Optional Notes'));
  protected readonly notesHint = computed(() => notesHints[this.type()] ?? "Enter any notes that you'd like to add.");
  /**
   * Starts empty because required inputs can't be read while the class is being constructed.
   * ngOnInit adds the controls.
   */
  protected readonly form = new FormGroup<Record<string, FormControl>>({});
  /** Why tools were refused, by their asset numbers. */
  protected readonly problems = signal<ReadonlyMap<string, string>>(new Map());

  /** It was sent without an answer, and the device had no room to keep it. */
  private mayHaveArrived = false;

  constructor() {
    this.stack.takeOverBack(() => this.navigateBack());
  }

  ngOnInit(): void {
    const add = (name: string, check?: ValidatorFn) => this.form.addControl(name, new FormControl(null, check));
    // No check is passed for the days, since their validators are part of the field config that
    // the template hands to custom-form-item.
    for (const { formControlName } of this.entries().flatMap(({ fields }) => fields)) add(formControlName);
    // The template asks the same question before it shows these two inputs, and the two places
    // have to agree: an input whose control is missing makes Angular throw. For
    // 'maintenance-checkout' neither exists.
    if (this.isForWork()) {
      add('jobNumber', FormUtil.check('Job #', { maxLength: 50 }));
      add('employeeNumber', FormUtil.check('Employee', { maxLength: 50 }));
    }
    add('notes', FormUtil.check(this.notesLabel(), { maxLength: 500 }));
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Check In Out Verification');
  }

  protected async submitTransaction(): Promise<void> {
    const transaction = this.content();
    const { type, notes, tools } = transaction;
    const failed = `There was an error checking ${this.out() ? 'out' : 'in'} your tools.`;
    const kept = this.kept();
    // What maySend judges: the current state of the kept transaction if this one replaces it,
    // otherwise the new content with the flag left by an earlier attempt on this page. If it says
    // no, nothing has been submitted yet.
    const earlier = kept ? this.work.current(kept) : { ...transaction, mayHaveArrived: this.mayHaveArrived };
    if (!(await maySend(this.messages, earlier))) return;
    let outcome: WorkOutcome;
    try {
      outcome = await this.messages.whileLoading(this.out() ? 'Checking out tools…' : 'Checking in tools…', () =>
        this.outbox.submit(transaction, kept),
      );
    } catch (error) {
      // The form stays as it was filled in, so the user can submit again from here.
      await this.messages.alert({ message: failureText(error, failed) });
      return;
    }
    if (outcome.is === 'sent') {
      this.form.markAsPristine();
      // count covers all submitted tools, without taking off the refused ones: 5 tools of which 1
      // was refused give a count of 5 and a refused list of 1.
      const params = { type, notes, refused: outcome.refused, count: tools.length };
      // Not awaited, so takeBack, where the outcome has one, doesn't wait for the opened page.
      void this.stack.open('VmiToolCheckInOutConfirmationPage', params);
      await outcome.takeBack?.();
    } else if (outcome.is === 'refused') {
      // Only a refusal with a reason can be explained beside its tool. If three tools are refused
      // and one has no failReason, two are marked and the third is covered by the general alert
      // alone.
      const explained = outcome.refused.filter(({ failReason }) => failReason);
      // The new map replaces the old one, so a tool that was marked after an earlier attempt loses
      // its mark unless it is refused again. The template finds the text by asset number.
      this.problems.set(new Map(explained.map((tool) => [tool.assetNumber, failText(tool)])));
      await this.messages.alert({ message: failed });
      await outcome.takeBack?.();
    } else if (outcome.is === 'waits') {
      await leadOn(this.stack, this.messages, 'Offline Transactions', 'offlineTools', {
        header: `Thank you for checking ${this.out() ? 'out' : 'in'}!`,
        message:
          'This transaction has been saved to your Offline Tool Transactions and will be submitted as soon as you have an internet connection.',
      });
    } else if (outcome.isKept === false) {
      // The next submit passes this on to maySend as part of the earlier attempt. The user stays
      // on this page with the form filled in, because the device has not kept the transaction.
      this.mayHaveArrived = true;
      const message = `The connection was lost before an answer came, and this device has no room to keep your transaction. Please check ${whereItShows(transaction)} before you submit it again.`;
      await this.messages.alert({ header: 'Your transaction may have arrived', message });
    } else {
      // Here the answer was lost but the transaction was kept, so the user is led to the stored
      // one instead of being left with a form that could send it a second time.
      await leadOn(this.stack, this.messages, 'Failed Transactions', 'failedTools', {
        header: 'Your transaction may have arrived',
        message:
          'The connection was lost before an answer came. This transaction is among your Failed Tool Transactions: please check your Tool Catalogs before you submit it again.',
      });
    }
  }

  private content(): ToolTransactionContent {
    const text = (name: string) => FormUtil.getFormControlValTrim(this.form, name) as string | null;
    // Pairs each day with the value of its control. For the second tool of a checkout,
    // 'estimatedReturnDate' is read from 'estimatedReturnDate-1'.
    const days = ({ fields }: Entry) =>
      Object.fromEntries(fields.map(({ day, formControlName }) => [day, this.form.value[formControlName]]));
    // The order of the spreads matters for the tools: the listed tool comes first, its own
    // estimatedReturnDate is cleared, and the entered days are laid over that. A 'tool-checkin'
    // asks for no days, so a return date from the list doesn't pass for one entered now. For
    // maintenance, spreading false adds nothing, which leaves jobNumber and employeeNumber out
    // altogether.
    return {
      type: this.type(),
      accountId: this.accountId(),
      toolCatalogId: this.catalogId(),
      notes: text('notes'),
      tools: this.entries().map((entry) => ({ ...entry.tool, estimatedReturnDate: undefined, ...days(entry) })),
      ...(this.isForWork() && {
        jobNumber: text('jobNumber'),
        employeeNumber: text('employeeNumber'),
      }),
    };
  }

  /** Without a connection there are no catalogs to go back to. */
  private async navigateBack(): Promise<void> {
    if (!(await this.stack.mayGoBack('page'))) return;
    // Only tools picked from a catalog are a problem offline. Without a catalogId, or with a
    // connection, the page simply closes. Otherwise the user has to agree before closeTo goes back
    // to the choice of method, and Cancel leaves this page as it is.
    if (!this.catalogId() || this.device.isOnline()) return void this.stack.close();
    const alert = {
      header: 'Browse Tools Catalogs Unvailable',
      message:
        'While offline Tool catalogs are not available to browse. You can go back to Scan Tool Barcodes, but doing so will remove the items from your Tool cart. Would you like to continue?',
    };
    if (await this.messages.confirm(alert, 'Yes, continue', 'Cancel'))
      await this.stack.closeTo('VmiToolMethodSelectPage');
  }
}
