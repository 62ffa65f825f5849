import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { injectPageStack } from '../../../services/navigation/page-stack';

/** The end of a payment that failed. The only way on is back to the cart. */
@Component({
  selector: 'page-checkout-error',
  imports: [HeaderNavComponent, IonContent, IonFooter, IonIcon, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideBack hideCart headerText="Checkout Error" />
    <ion-content>
      <section class="outcome">
        <ion-icon class="bad" name="zuv-alert" aria-hidden="true" />
        <h1>An error was encountered during checkout.</h1>
        <p>An error was encountered during checkout.</p>
        <p>Your order has not been placed.</p>
      </section>
    </ion-content>
    <ion-footer><page-button label="Return to Cart" (buttonClick)="returnToCart()" /></ion-footer>
  `,
})
export class CheckoutErrorPage {
  private readonly stack = injectPageStack();

  constructor() {
    this.stack.takeOverBack(() => undefined);
  }

  protected returnToCart(): void {
    void this.stack.closeToRoot();
  }
}
