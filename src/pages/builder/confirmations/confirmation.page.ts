import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { EventBus } from '../../../services/events';
import { BuilderConfirmationComponent } from './builder-confirmation.component';

/** Tells the number of a quote request that the builder has sent. */
@Component({
  selector: 'page-confirmation',
  imports: [BuilderConfirmationComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <builder-confirmation
      heading="Request Confirmation"
      message="Thank you, we have received your request."
      detailsLabel="View Request Details"
      [number]="'Quote Request #' + (quoteRequestNumber() ?? '')"
      [showDetails]="showDetails"
    />
  `,
})
export class ConfirmationPage {
  readonly quoteRequestId = input.required<string>();
  readonly quoteRequestNumber = input<string>();

  private readonly events = inject(EventBus);
  protected readonly showDetails = () => this.events.publish('quoteRequest:view:details', this.quoteRequestId());
}
