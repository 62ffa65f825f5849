import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { confirmationSentence } from '../verification/recipients';

/** Confirms a placed order. It stands alone in the cart's stack: every way back closes the cart. */
@Component({
  selector: 'page-checkout-complete',
  imports: [HeaderNavComponent, IonContent, IonFooter, IonIcon, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Order Confirmation" />
    <ion-content>
      <section class="outcome">
        <ion-icon name="zuv-check" aria-hidden="true" />
        <h1>Thank you, we have received your order.</h1>
        @if (orderNumber()) {
          <p>
            <strong>Web Order #{{ orderNumber() }}</strong>
          </p>
        }
        @if (confirmation()) {
          <p>{{ confirmation() }}</p>
        }
      </section>
      @if (orderId()) {
        <button type="button" class="row" (click)="viewOrderDetails()">
          <ion-icon class="leading" name="zuv-orders" aria-hidden="true" />
          <span class="text">View Order Details</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      }
    </ion-content>
    <ion-footer><page-button label="Continue Shopping" (buttonClick)="closeOrder()" /></ion-footer>
  `,
})
export class CheckoutCompletePage {
  readonly orderNumber = input<string>();
  readonly orderId = input<string>();
  readonly emails = input<string>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();
  protected readonly confirmation = computed(() => confirmationSentence(this.emails()));

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Order Confirmation');
  }

  protected async closeOrder(): Promise<void> {
    await this.stack.closeModal();
  }

  protected async viewOrderDetails(): Promise<void> {
    const id = this.orderId();
    const below = this.stack.below();
    await this.stack.closeModal();
    if (id) void below?.open('WebOrderDetailPage', { order: { id } });
  }
}
