/*
 * Takes a list of email addresses and asks the backend to share the order with them. The text
 * lives in the `emails` signal, which also tells whether leaving would lose input. `shareOrder`
 * brings refusals and thrown errors into one shape, then either shows an alert and keeps the modal
 * open, or closes it with a result for the opener.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { ModalHeaderComponent } from '../../../components/modal-header/modal-header.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EmailUtil } from '../../../models/email-util';
import { isReplyLost } from '../../../services/backend-error';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { OrderRequests } from '../order-requests';

/** Sends an order to others by email. */
@Component({
  selector: 'page-share-order',
  imports: [FormRowComponent, IonContent, IonFooter, ModalHeaderComponent, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <modal-header headerText="Share Order" />
    <ion-content>
      <form-row label="Enter a list of emails to share this order, separated by a comma or semi-colon">
        <textarea
          #field
          placeholder="Enter Emails Here"
          inputmode="email"
          autocapitalize="off"
          autocorrect="off"
          spellcheck="false"
          [value]="emails()"
          (input)="emails.set(field.value)"
        ></textarea>
      </form-row>
    </ion-content>
    <ion-footer>
      <page-button label="Share Order" (buttonClick)="shareOrder()" />
    </ion-footer>
  `,
})
export class ShareOrderPage {
  /**
   * Exists for the type alone: `declare` creates no field at run time, and the page stack takes
   * its result type from here.
   */
  declare readonly closesWith: { orderShared: true };
  readonly orderId = input.required<string>();

  private readonly events = injectEvents();
  private readonly messages = inject(Messages);
  private readonly requests = inject(OrderRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly emails = signal('');

  constructor() {
    // The function is asked later, so it reads the text of that moment; even a single space counts
    // as input.
    askBeforeLosing(() => !!this.emails());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Share Order');
  }

  protected async shareOrder(): Promise<void> {
    const share = () => this.requests.shareOrder(this.orderId(), EmailUtil.compactEmails(this.emails()));
    // A thrown error becomes a failure reply, so one branch below handles both. A lost reply gets
    // its own message because the request may have arrived, and sending again could share the
    // order twice. Other errors leave the message empty, which `||` replaces with the general one.
    const reply = await this.messages.whileLoading('Sharing order…', share).catch((error: unknown) => ({
      result: 'failure',
      resultMessage: isReplyLost(error) ? 'The connection was lost. The order may have been shared all the same.' : '',
    }));
    // Just the exact result "failure" counts as refused; a reply without a result closes the modal
    // as shared. After a failure the addresses stay in the field for another try.
    if (reply?.result === 'failure')
      await this.messages.alert({ message: reply.resultMessage || 'There was an error sharing the order.' });
    else await this.stack.closeModal({ orderShared: true });
  }
}
