/*
 * Shows a failed tool transaction with its tools, its notes and the actions to edit, resubmit or
 * delete it. The tools and values come from the store's current record instead of the one the page
 * was opened with, so they follow a partial resubmission. The transaction's type chooses the
 * headings, the dates beside each tool and whether job and employee are shown. No canSubmit is
 * passed, so editing and resubmitting are offered whatever the account lookup finds.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { LabelInfoItemComponent } from '../../../components/rows/label-info-item.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { isCheckout } from '../../stock-work/tool-records';
import { toolTransactionKinds } from '../../stock-work/tool-transaction-kinds';
import type { KeptTransaction } from '../../stock-work/work-records';
import { VmiWorkStore } from '../../stock-work/work-store';
import { VmiAccounts, accountText } from '../vmi-accounts';
import { FailedWorkActionsComponent } from './failed-work-actions.component';
import type { FailedWorkOutcome } from './failed-work-actions.component';
import { VerifyTransactionComponent } from './verify-transaction.component';

/** Tools whose return or checkout the organisation did not take. */
@Component({
  selector: 'page-vmi-failed-transaction-details',
  imports: [
    BrowsingOfflineComponent,
    FailedWorkActionsComponent,
    HeaderNavComponent,
    IonContent,
    LabelInfoItemComponent,
    PageHeaderComponent,
    VerifyTransactionComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let transaction = current();
    <header-nav><browsing-offline /></header-nav>
    <ion-content>
      <page-header [headerText]="'Account: ' + account()" [subheaderText]="'Failed ' + kind().name" />
      <failed-work-actions [work]="transaction" (edit)="editFailedTransaction()" />
      <page-header isMidPageHeader headerText="Tools" />
      @for (tool of transaction.tools; track $index) {
        <verify-transaction
          [tool]="tool"
          [displayReturnDate]="isCheckout(transaction.type)"
          [displayServiceDates]="transaction.type === 'maintenance-checkin'"
        />
      }
      <page-header isMidPageHeader [headerText]="kind().details" />
      @if (transaction.type === 'tool-checkout') {
        <label-info-item label="Job #" [value]="transaction.jobNumber" />
        <label-info-item label="Employee" [value]="transaction.employeeNumber" />
      }
      <label-info-item [label]="kind().notes" [value]="transaction.notes" />
    </ion-content>
  `,
})
export class VmiFailedTransactionDetailsPage {
  /**
   * The outcome is given by the nested actions component, which closes the page; this class only
   * opens another one.
   */
  declare readonly closesWith: FailedWorkOutcome;
  readonly transaction = input.required<KeptTransaction>();

  private readonly accounts = inject(VmiAccounts);
  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();
  private readonly work = inject(VmiWorkStore);

  /** Sent again, it may have been taken in part: the rest is left. */
  protected readonly current = computed(() => this.work.current(this.transaction()));
  /**
   * A template can reach only members of its class, so the imported function is exposed as a
   * field.
   */
  protected readonly isCheckout = isCheckout;
  /**
   * Supplies the name for the subheader, the title of the details section and the label of the
   * notes.
   */
  protected readonly kind = computed(() => toolTransactionKinds[this.transaction().type]);
  /**
   * The lookup goes by account id here, and accountText turns its result into the text of the
   * header.
   */
  protected readonly account = computed(() => accountText(this.accounts.withId(this.transaction().accountId)));

  ionViewDidEnter(): void {
    // Reported on every entry, including the return from the scan page.
    this.events.publish('analytics:screenview', 'VMI Failed Transaction Details');
  }

  protected editFailedTransaction(): void {
    // Taking the current record keeps tools that were already accepted out of the edit. It is read
    // once, so that type, accountId and kept belong together.
    const kept = this.current();
    const { type, accountId } = kept;
    void this.stack.open('VmiToolCheckInOutScanPage', { type, accountId, kept });
  }
}
