import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { EventBus } from '../../../services/events';
import type { PlacedOrder } from '../builder-requests';
import { BuilderConfirmationComponent } from './builder-confirmation.component';

/** Tells the number of an order that the builder has placed. */
@Component({
  selector: 'page-pb-order-confirmation',
  imports: [BuilderConfirmationComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <builder-confirmation
      heading="Order Confirmation"
      message="Thank you, we have received your order."
      detailsLabel="View Order Details"
      [number]="'Web Order #' + (webOrder().Web_Order_Number__c ?? '')"
      [showDetails]="showDetails"
    />
  `,
})
export class PbOrderConfirmationPage {
  readonly webOrder = input.required<PlacedOrder>();

  private readonly events = inject(EventBus);
  protected readonly showDetails = () => this.events.publish('webOrder:view:details', this.webOrder().Id);
}
