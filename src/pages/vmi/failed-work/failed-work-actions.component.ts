import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input, output } from '@angular/core';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { ExplainedFailure, logFault } from '../../../services/backend-error';
import { DeviceUtil } from '../../../services/device-util';
import { isReplyLost } from '../../../services/lost-reply';
import { Messages } from '../../../services/messages';
import { NetworkService } from '../../../services/network.service';
import { injectPageStack } from '../../../services/page-stack';
import { DataAbstractionService, DoneElsewhere } from '../data-abstraction.service';
import { submittingTexts } from '../order-in-progress';
import { isOrder } from '../../stock-work/work-records';
import type { VmiWork } from '../../stock-work/work-records';
import { VmiWorkStore } from '../../stock-work/work-store';

/** How a page of failed work closes. */
export type FailedWorkOutcome = 'submitted' | 'deleted';

const orderTexts = {
  thing: 'Order',
  warning:
    'We were unable to process this order. Edit the order to fix any errors, Resubmit the order as-is, or Delete the order.',
  invalid:
    'This order contains invalid products. Please press "Edit Order" to change the products or delete the order.',
  deletion: 'Delete Order?',
};
const transactionTexts = {
  thing: 'Transaction',
  warning:
    'We were unable to process this transaction. Edit to fix any errors, Resubmit the transaction as-is, or Delete the transaction.',
  invalid:
    'This transaction contains invalid tools. Please press "Edit Transaction" to change the tools or cancel the transaction.',
  deletion: 'Delete transaction?',
};

/** What can be done about work that the organisation did not take. The page closes once it is done with. */
@Component({
  selector: 'failed-work-actions',
  imports: [PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let thing = texts().thing;
    <p>{{ texts().warning }}</p>
    @if (work().mayHaveArrived) {
      <p><strong>No answer came when it was sent, so it may have arrived all the same.</strong></p>
    }
    @if (canSubmit()) {
      @if (canEdit()) {
        <page-button inline [label]="'Edit ' + thing" (buttonClick)="edit.emit()" />
      }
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
  readonly canEdit = input(true, { transform: booleanAttribute });
  readonly edit = output<void>();

  private readonly data = inject(DataAbstractionService);
  private readonly device = inject(DeviceUtil);
  private readonly messages = inject(Messages);
  private readonly network = inject(NetworkService);
  private readonly stack = injectPageStack<FailedWorkOutcome>();
  private readonly store = inject(VmiWorkStore);

  protected readonly texts = computed(() => (isOrder(this.work()) ? orderTexts : transactionTexts));

  protected async resubmit(): Promise<void> {
    if (!this.device.isOnline()) return this.network.displayNoNetworkAlertReminder();
    const work = this.work();
    try {
      await this.messages.whileLoading(submittingTexts[work.type], () => this.data.resubmit(work));
    } catch (error) {
      const isRefused = !(error instanceof ExplainedFailure) && !isReplyLost(error);
      const { thing, invalid } = this.texts();
      await this.messages.alert({
        header: `Couldn't Submit ${thing}`,
        message: isRefused ? invalid : (error as Error).message,
        buttons: ['Close'],
      });
      if (error instanceof DoneElsewhere) await this.stack.close();
      return;
    }
    await this.stack.close('submitted');
  }

  protected async delete(): Promise<void> {
    if (!(await this.messages.confirm({ header: this.texts().deletion }))) return;
    try {
      await this.store.remove(this.work().localOrderId);
    } catch (error) {
      logFault(error);
      await this.messages.alert({ message: 'It could not be deleted. Please try again.' });
      return;
    }
    await this.stack.close('deleted');
  }
}
