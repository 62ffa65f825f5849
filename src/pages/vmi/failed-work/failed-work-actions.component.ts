/*
 * Offers editing, resubmitting and deleting for one piece of failed VMI work, be it an order or a
 * tool transaction. Editing is only announced to the parent page, while resubmitting goes through
 * the outbox and deleting through the work store. The stack then closes the surrounding page, with
 * 'submitted' or 'deleted' as its outcome, or with none when the work ended some other way.
 * Failures and refusals are explained in an alert.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input, output } from '@angular/core';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { logFault, reasonGiven } from '../../../services/backend-error';
import { DeviceUtil } from '../../../services/device-util';
import { NetworkService } from '../../../services/device/network.service';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { orNothing } from '../../../services/request-time';
import { doubtAbout, maySend, whereItShows } from '../../stock-work/doubts';
import { Outbox } from '../../stock-work/outbox';
import type { WorkOutcome } from '../../stock-work/work-states';
import { isOrder } from '../../stock-work/work-records';
import type { VmiWork } from '../../stock-work/work-records';
import { DoneElsewhere, VmiWorkStore } from '../../stock-work/work-store';
import { submittingTexts } from '../order-in-progress';
import { VmiRequests } from '../vmi-requests';

/** How a page of failed work closes. */
export type FailedWorkOutcome = 'submitted' | 'deleted';

/**
 * Both text tables share the same keys, so the template and the alerts can use either without
 * asking which kind of work it is. The thing is lowercased within a sentence: 'Order' becomes
 * 'this order'.
 */
const orderTexts = {
  thing: 'Order',
  kept: 'Offline Orders',
  warning:
    'We were unable to process this order. Edit the order to fix any errors, Resubmit the order as-is, or Delete the order.',
  invalid:
    'This order contains invalid products. Please press "Edit Order" to change the products or delete the order.',
  deletion: 'Delete Order?',
};
const transactionTexts = {
  thing: 'Transaction',
  kept: 'Offline Tool Transactions',
  warning:
    'We were unable to process this transaction. Edit to fix any errors, Resubmit the transaction as-is, or Delete the transaction.',
  invalid:
    'This transaction contains invalid tools. Please press "Edit Transaction" to change the tools or cancel the transaction.',
  deletion: 'Delete transaction?',
};

/**
 * Serves both as the fallback for a thrown error and as the answer to a refusal that gives no
 * reason.
 */
const tryAgain = 'It could not be submitted. Please try again later.';

/** What can be done about work that the organisation did not take. The page closes once it is done with. */
@Component({
  selector: 'failed-work-actions',
  imports: [PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let thing = texts().thing;
    <p>{{ texts().warning }}</p>
    @if (doubt(); as reason) {
      <p>
        <strong>{{ reason }}</strong>
      </p>
    }
    @if (canSubmit()) {
      <page-button inline [label]="'Edit ' + thing" (buttonClick)="edit.emit()" />
      <page-button inline [label]="'Resubmit ' + thing" (buttonClick)="resubmit()" />
    }
    <page-button inline outline [label]="'Delete ' + thing" (buttonClick)="delete()" />
  `,
  styles: `
    :host {
      padding: 16px 8px 8px;
    }
    p {
      margin: 0 8px 8px;
      line-height: 1.45;
    }
  `,
})
export class FailedWorkActionsComponent {
  readonly work = input.required<VmiWork>();
  /** Whether the user may still act for its account. */
  readonly canSubmit = input(true, { transform: booleanAttribute });
  readonly edit = output<void>();

  private readonly device = inject(DeviceUtil);
  private readonly messages = inject(Messages);
  private readonly network = inject(NetworkService);
  private readonly outbox = inject(Outbox);
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack<FailedWorkOutcome>();
  private readonly store = inject(VmiWorkStore);

  /**
   * Follows the work input, so the wording changes with the kind of record.
   */
  protected readonly texts = computed(() => (isOrder(this.work()) ? orderTexts : transactionTexts));

  protected readonly doubt = computed(() => doubtAbout(this.work()));

  protected async resubmit(): Promise<void> {
    // Being offline ends the attempt here, before maySend is asked and before the outbox is
    // touched.
    if (!this.device.isOnline()) return this.network.displayNoNetworkAlertReminder();
    // Read once, so that maySend, the outbox and the final message all concern the same record
    // even if the input changes during the waits.
    const work = this.work();
    if (!(await maySend(this.messages, work))) return;
    const { thing, kept } = this.texts();
    const header = `Couldn't Submit ${thing}`;
    let outcome: WorkOutcome;
    try {
      // A refusal comes back as an outcome, whereas a thrown error goes to the catch block. The
      // two are reported differently.
      outcome = await this.messages.whileLoading(submittingTexts[work.type], () => this.outbox.resubmit(work));
    } catch (error) {
      await this.messages.alert({ header, message: failureText(error, tryAgain), buttons: ['Close'] });
      // Work that was finished elsewhere leaves nothing to do here, so the page closes without an
      // outcome. After any other error it stays open for another try.
      if (error instanceof DoneElsewhere) await this.stack.close();
      return;
    }
    // Being sent is not enough: if one of three tools was refused, refused has length 1 and
    // control falls through to the alert below.
    if (outcome.is === 'sent' && !outcome.refused.length) return void this.stack.close('submitted');
    if (outcome.is === 'waits') {
      const message = `This ${thing.toLowerCase()} has been saved to your ${kept} and will be submitted as soon as you have an internet connection.`;
      await this.messages.alert({ message });
      // Closes without 'submitted', since the work is only waiting to be sent.
      return void this.stack.close();
    }
    // A lost answer must not be reported as a refusal, because the work may have arrived. The user
    // is told where to look first, to avoid submitting it twice.
    const message =
      outcome.is === 'unknown'
        ? `The connection was lost before an answer came. Please check ${whereItShows(work)} before you submit it again.`
        : await this.whyRefused(outcome);
    await this.messages.alert({ header, message, buttons: ['Close'] });
  }

  /** Only products or tools that the organisation doesn't know are the user's to mend. */
  private async whyRefused({ refused, error }: { refused: unknown[]; error?: unknown }): Promise<string> {
    const work = this.work();
    // An order is judged by a lookup of its products, and a lookup that yields nothing counts as
    // not invalid. A transaction is judged by the refusals alone: two refused tools give the
    // invalid text, none gives the stated reason or the fallback.
    const isInvalid = isOrder(work) ? await orNothing(this.requests.hasUnknownProducts(work)) : refused.length > 0;
    return isInvalid ? this.texts().invalid : (reasonGiven(error) ?? tryAgain);
  }

  protected async delete(): Promise<void> {
    // Declining the confirmation leaves the work and the page as they are.
    if (!(await this.messages.confirm({ header: this.texts().deletion }))) return;
    try {
      await this.store.remove(this.work().id);
    } catch (error) {
      logFault(error);
      await this.messages.alert({ message: 'It could not be deleted. Please try again.' });
      return;
    }
    // Reached only after the removal succeeded, so 'deleted' is never reported for work that is
    // still kept.
    await this.stack.close('deleted');
  }
}
