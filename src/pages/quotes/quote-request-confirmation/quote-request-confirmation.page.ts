/*
 * Shows the outcome of a quote request that has been submitted and offers two ways on. The page
 * loads nothing, as its texts come from its inputs, and it does not navigate either: each button
 * only publishes an event on the shared bus, and the listener for that event decides where to go.
 * Renaming an event here therefore breaks its button without any compile error.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';

/** Tells the number of a submitted request, and leads on. */
@Component({
  selector: 'page-quote-request-confirmation',
  imports: [HeaderNavComponent, IonContent, IonFooter, IonIcon, PageButtonComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" hideBack />
    <ion-content>
      <page-header headerText="Quote Request Confirmation" />
      <section class="outcome">
        <ion-icon name="zuv-check" aria-hidden="true" />
        <h1>Your quote was submitted for processing.</h1>
        <p>
          <strong>Quote Request #{{ quoteRequestNumber() }}</strong>
        </p>
        @if (emails()) {
          <p>An email confirmation has been sent to {{ emails() }}.</p>
        }
      </section>
      <button type="button" class="row" (click)="viewRequestDetails()">
        <ion-icon class="leading" name="zuv-requested-quotes" aria-hidden="true" />
        <span class="text">View Request Details</span>
        <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
      </button>
    </ion-content>
    <ion-footer><page-button label="Continue Shopping" (buttonClick)="continueShopping()" /></ion-footer>
  `,
})
export class QuoteRequestConfirmationPage {
  readonly quoteRequestNumber = input<string>();
  /**
   * Without a value the sentence about the email confirmation is left out.
   */
  readonly emails = input<string>();
  /**
   * Required, unlike the number above: the number is only displayed, while this id is what the
   * details are opened with.
   */
  readonly quoteRequestId = input.required<string>();

  private readonly events = inject(EventBus);

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Request Confirmation');
  }

  /**
   * Carries the id, not the displayed number, to the listener.
   */
  protected viewRequestDetails(): void {
    this.events.publish('quoteRequest:view:details', this.quoteRequestId());
  }

  /**
   * Carries no data, so the listener must know by itself which pages to leave.
   */
  protected continueShopping(): void {
    this.events.publish('quoteRequest:continue:shopping');
  }
}
