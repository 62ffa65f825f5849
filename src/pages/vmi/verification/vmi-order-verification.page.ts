/*
 * Shows the order's products for a last look and hands them to the outbox, as an order or as a
 * quote request. Both buttons go through `send`, which asks first where there is doubt, submits,
 * and tells the user of each outcome except `sent`, for which the callers open the confirmation.
 * The order object comes in as an input and is written to here: its link to kept work, whether it
 * was submitted, and whether an answer is still owing.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EditRowComponent } from '../../../components/rows/edit-row.component';
import { DeviceUtil } from '../../../services/device-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { maySend, maySendOlder, whereItShows } from '../../stock-work/doubts';
import { Outbox } from '../../stock-work/outbox';
import type { WorkOutcome } from '../../stock-work/work-states';
import { leadOn } from '../../stock-work/way-on';
import type { WayOn } from '../../stock-work/way-on';
import type { VmiOrderLine } from '../../stock-work/work-records';
import { ChangedElsewhere, DoneElsewhere, VmiWorkStore } from '../../stock-work/work-store';
import { submittingTexts } from '../order-in-progress';
import type { OrderInProgress } from '../order-in-progress';
import { OrderDetailsComponent } from './order-details.component';

/**
 * Told both for a refusal and for an error that has no handling of its own.
 */
const failed = 'There was an error submitting your order. Please try again later.';

/** Shows an order for a last check, and submits it; without a connection it waits on the device for one. */
@Component({
  selector: 'page-vmi-order-verification',
  imports: [
    BreadcrumbsHeaderComponent,
    BrowsingOfflineComponent,
    EditRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    OrderDetailsComponent,
    PageButtonComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Order Verification"><browsing-offline /></header-nav>
    <ion-content>
      <breadcrumbs-header [breadcrumbs]="['VMI Cart', 'Verify']" activeIndex="1" />
      <vmi-order-details [products]="products()" [account]="order().account">
        <edit-row label="Edit VMI Cart" (edit)="stack.goBack()" />
      </vmi-order-details>
    </ion-content>
    <ion-footer>
      <div class="two-actions">
        @if (canRequestQuote()) {
          <page-button inline outline label="Request Quote" (buttonClick)="requestQuote()" />
        }
        <page-button inline label="Submit Order" (buttonClick)="submitOrder()" />
      </div>
    </ion-footer>
  `,
})
export class VmiOrderVerificationPage {
  readonly order = input.required<OrderInProgress>();
  readonly products = input.required<readonly VmiOrderLine[]>();
  /** The products come from the catalog, to which nothing leads back without a connection. */
  readonly isBrowsed = input(false, { transform: booleanAttribute });

  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly outbox = inject(Outbox);
  protected readonly stack = injectPageStack<WayOn>();
  private readonly work = inject(VmiWorkStore);

  /**
   * A failed order that was not a quote request cannot be turned into one here, while a failed
   * quote request can be sent again. Other types than replenishment, and a device without a
   * connection, get no button.
   */
  protected readonly canRequestQuote = computed(() => {
    const kept = this.order().kept();
    const isFailedOrder = kept?.state === 'failed' && !kept.isQuoteRequest;
    return this.device.isOnline() && this.order().type === 'replenishment' && !isFailedOrder;
  });

  constructor() {
    // Leaving needs a question in one case, so going back runs through this page's own method.
    this.stack.takeOverBack(() => this.goBack());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Order Verification');
  }

  protected async submitOrder(): Promise<void> {
    const { type } = this.order();
    // Other outcomes need nothing more here, as `send` has already told the user or led on.
    if ((await this.send(submittingTexts[type])) === 'sent')
      void this.stack.open('VmiOrderConfirmationPage', { of: type });
  }

  protected async requestQuote(): Promise<void> {
    if ((await this.send('Submitting quote request…', true)) === 'sent')
      void this.stack.open('VmiOrderConfirmationPage', { of: 'quote' });
  }

  private async goBack(): Promise<void> {
    // Only a catalog without a connection needs the detour below; otherwise the page simply
    // closes.
    if (!this.isBrowsed() || this.device.isOnline()) return void this.stack.close();
    const message =
      'While offline VMI catalogs are not available to browse. You can go back to Scan Product Barcodes, but doing so will remove the items from your VMI cart. Would you like to continue?';
    const alert = { header: 'Browse VMI Catalogs Unvailable', message };
    if (!(await this.messages.confirm(alert, 'Yes, continue', 'Cancel'))) return;
    // A draft was opened from the list of them.
    if (!(await this.stack.closeTo('VmiOrderMethodSelectPage'))) await this.stack.closeTo('VmiOfflineOrdersPage');
  }

  /** Tells what has become of it unless it was taken, and leads on if it is kept. */
  private async send(message: string, isQuoteRequest?: boolean): Promise<WorkOutcome['is'] | undefined> {
    const order = this.order();
    // The content before this attempt's choice between order and quote is put on it; with nothing
    // kept, the question about doubts goes by this one.
    const earlier = order.content(this.products());
    // The flag is overwritten even when undefined, so a plain submission does not carry on an
    // earlier quote request.
    const content = { ...earlier, isQuoteRequest };
    // Read once before any waiting, so that the question and the submission concern the same kept
    // work.
    const kept = order.kept();
    if (!(await maySend(this.messages, kept ? this.work.current(kept) : earlier))) return undefined;
    let outcome: WorkOutcome;
    try {
      // Only the submission stands in the `try`, so errors from the messages further down are not
      // taken for a failed order.
      outcome = await this.messages.whileLoading(message, () => this.outbox.submit(content, kept));
    } catch (error) {
      // The kept draft was changed in the meantime. If the user agrees, the link is dropped and
      // `send` starts over with nothing kept; its result is passed up, so a `sent` from the second
      // round still opens the confirmation.
      if (error instanceof ChangedElsewhere) {
        if (!(await maySendOlder(this.messages))) return undefined;
        order.kept.set(undefined); // it is an order of its own, beside the newer draft
        return this.send(message, isQuoteRequest);
      }
      // Work already done elsewhere is not repeated by itself: the user has to submit again. After
      // any other error the link to the kept work stays, so a new attempt is still about the same
      // work.
      const isDone = error instanceof DoneElsewhere;
      if (isDone) order.kept.set(undefined); // from here on it is an order of its own
      const repeat = 'If you want to order the same once more, submit it again.';
      await this.messages.alert({ message: isDone ? `${error.message} ${repeat}` : failed });
      return undefined;
    }
    if (outcome.is === 'refused') {
      await this.messages.alert({ message: failed });
      // Runs after the user has closed the alert, and only if the outcome brings such a step. The
      // order is not marked as submitted.
      await outcome.takeBack?.();
      return 'refused';
    }
    // Compares with `false` itself: an unknown outcome that says nothing about keeping goes on to
    // the Failed Orders message below.
    if (outcome.is === 'unknown' && outcome.isKept === false) {
      // Set before the alert, so the order already bears the doubt while the message is open.
      order.unanswered = { mayHaveArrived: true, isQuoteRequest };
      const message = `The connection was lost before an answer came, and this device has no room to keep your order. Please check ${whereItShows(content)} before you submit it again.`;
      await this.messages.alert({ header: 'Your order may have arrived', message });
      return 'unknown';
    }
    // Reached by all outcomes but a refusal and an unknown one that was not kept. It is set before
    // leading on, so the mark is there when the page is left.
    order.isSubmitted = true;
    const what = isQuoteRequest ? 'quote request' : 'order';
    if (outcome.is === 'waits')
      await leadOn(this.stack, this.messages, 'Offline Orders', 'offlineOrders', {
        header: `Thank you for your ${what}!`,
        message: `Your ${what} has been saved to your Offline Orders and will be submitted as soon as you have an internet connection.`,
      });
    if (outcome.is === 'unknown')
      await leadOn(this.stack, this.messages, 'Failed Orders', 'failedOrders', {
        header: 'Your order may have arrived',
        message: `The connection was lost before an answer came. Your order is among your Failed Orders: please check ${whereItShows(content)} before you submit it again.`,
      });
    // `sent` comes here without a message, and the caller opens the confirmation.
    return outcome.is;
  }
}
