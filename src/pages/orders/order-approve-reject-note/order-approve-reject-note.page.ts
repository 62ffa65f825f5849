/*
 * Sends an approval or rejection with an optional note, then closes with whether it was confirmed.
 * One flag from the opener decides the texts and what is sent. If sending fails, the modal stays
 * open with the note, so the user can try again; if the order no longer waits, it closes and says
 * so.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { ModalHeaderComponent } from '../../../components/modal-header/modal-header.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { OrderRequests } from '../order-requests';

/** Takes a note with the approval or rejection of a web order, and sends the decision. */
@Component({
  selector: 'page-order-approve-reject-note',
  imports: [FormRowComponent, IonContent, IonFooter, ModalHeaderComponent, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <modal-header headerText="{{ rejected() ? 'Reject' : 'Approve' }} Order" />
    <ion-content>
      <form-row label="Enter an Optional Note">
        <textarea #field [value]="note()" (input)="note.set(field.value)"></textarea>
      </form-row>
    </ion-content>
    <ion-footer>
      <page-button label="Confirm {{ rejected() ? 'Rejection' : 'Approval' }}" (buttonClick)="confirm()" />
    </ion-footer>
  `,
})
export class OrderApproveRejectNotePage {
  /** `confirmed` is false if the order no longer waits, but this decision may not be the one that stands. */
  declare readonly closesWith: { confirmed: boolean };
  /**
   * True rejects the order and false approves it; required, so that neither is the silent default.
   */
  readonly rejected = input.required<boolean>();
  readonly webOrderId = input.required<string>();

  private readonly messages = inject(Messages);
  private readonly requests = inject(OrderRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly note = signal('');
  private readonly progress = computed(() => (this.rejected() ? 'Rejecting order…' : 'Approving order…'));

  constructor() {
    // Only a written note can be lost, so an empty one lets the user leave without a question.
    askBeforeLosing(() => !!this.note());
  }

  protected async confirm(): Promise<void> {
    // Wrapped in a function so that the request starts within the loading message. An empty note
    // is sent as an empty string.
    const send = () => this.requests.approveRejectWebOrder(this.webOrderId(), this.rejected(), this.note());
    let confirmed: boolean;
    try {
      confirmed = await this.messages.whileLoading(this.progress(), send);
    } catch (error) {
      const action = this.rejected() ? 'rejected' : 'approved';
      const message = failureText(error, `The order could not be ${action}. Please try again.`);
      await this.messages.alert({ message });
      // Returns before closing, so the opener gets no answer for a decision that failed to send.
      return;
    }
    // Closes before the alert below, so the opener has its answer and the user reads the message
    // outside this form.
    await this.stack.closeModal({ confirmed });
    if (confirmed) return;
    const message = 'This order no longer waits for your approval. Its status shows the decision.';
    await this.messages.alert({ message });
  }
}
