import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import type { AlertOptions } from '@ionic/angular';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EditRowComponent } from '../../../components/rows/edit-row.component';
import { OutcomeUnknown } from '../../../services/changes';
import { DeviceUtil } from '../../../services/device-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/page-stack';
import { DataAbstractionService, DoneElsewhere } from '../data-abstraction.service';
import type { OrderInProgress } from '../order-in-progress';
import { submittingTexts } from '../order-in-progress';
import type { VmiOrderLine } from '../../stock-work/work-records';
import { goOn } from '../../stock-work/way-on';
import type { KeptList, WayOn } from '../../stock-work/way-on';
import { OrderDetailsComponent } from './order-details.component';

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

  private readonly data = inject(DataAbstractionService);
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  protected readonly stack = injectPageStack<WayOn>();

  protected readonly canRequestQuote = computed(
    () => this.device.isOnline() && this.order().type === 'replenishment' && this.order().kept()?.state !== 'failed',
  );

  constructor() {
    this.stack.takeOverBack(() => this.goBack());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Order Verification');
  }

  protected async submitOrder(): Promise<void> {
    const order = this.order();
    const submission = await this.send(submittingTexts[order.type], () =>
      this.data.submitOrder(order.content(this.products()), order.kept()?.localOrderId),
    );
    if (submission === 'sent') void this.stack.open('VmiOrderConfirmationPage', { of: order.type });
    if (submission === 'queued')
      await this.leadOn('Offline Orders', 'offlineOrders', {
        header: 'Thank you for your order!',
        message:
          'Your order has been saved to your Offline Orders and will be submitted as soon as you have an internet connection.',
      });
    if (submission === 'unknown')
      await this.leadOn('Failed Orders', 'failedOrders', {
        header: 'Your order may have arrived',
        message:
          'The connection was lost before an answer came. Your order is among your Failed Orders: please check your VMI Order History before you submit it again.',
      });
  }

  protected async requestQuote(): Promise<void> {
    const order = this.order();
    const submission = await this.send('Submitting quote request…', async () => {
      await this.data.requestVmiQuote(order.content(this.products()), order.kept()?.localOrderId);
      return 'sent';
    });
    if (submission === 'sent') void this.stack.open('VmiOrderConfirmationPage', { of: 'quote' });
    if (submission === 'unknown')
      await this.messages.alert({
        header: 'Your request may have arrived',
        message:
          'The connection was lost before an answer came. Please check your Requested Quotes before you send it again.',
      });
  }

  private async goBack(): Promise<void> {
    if (!this.isBrowsed() || this.device.isOnline()) return this.stack.close();
    const message =
      'While offline VMI catalogs are not available to browse. You can go back to Scan Product Barcodes, but doing so will remove the items from your VMI cart. Would you like to continue?';
    const alert = { header: 'Browse VMI Catalogs Unvailable', message };
    if (!(await this.messages.confirm(alert, 'Yes, continue', 'Cancel'))) return;
    // A draft was opened from the list of them.
    if (!(await this.stack.closeTo('VmiOrderMethodSelectPage'))) await this.stack.closeTo('VmiOfflineOrdersPage');
  }

  /** Undefined when it wasn't taken; the user has been told. */
  private async send<Result>(message: string, send: () => Promise<Result>): Promise<Result | 'unknown' | undefined> {
    try {
      const result = await this.messages.whileLoading(message, send);
      this.order().isSubmitted = true;
      return result;
    } catch (error) {
      if (error instanceof OutcomeUnknown) return 'unknown';
      const isDone = error instanceof DoneElsewhere;
      if (isDone) this.order().kept.set(undefined); // from here on it is an order of its own
      await this.messages.alert({
        message: isDone
          ? `${error.message} If you want to order the same once more, submit it again.`
          : 'There was an error submitting your order. Please try again later.',
      });
      return undefined;
    }
  }

  private async leadOn(label: string, list: KeptList, alert: AlertOptions): Promise<void> {
    const choice = await this.messages.alert({
      ...alert,
      backdropDismiss: false,
      buttons: [
        { text: 'Return to VMI', role: 'vmi' },
        { text: label, role: list },
      ],
    });
    this.order().isSubmitted = true;
    await goOn(this.stack, (await choice.onDidDismiss()).role === list ? list : 'vmi');
  }
}
