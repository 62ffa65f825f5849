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
      (details)="events.publish('quoteRequest:view:details', quoteRequestId())"
    />
  `,
})
export class ConfirmationPage {
  readonly quoteRequestId = input.required<string>();
  readonly quoteRequestNumber = input<string>();
  protected readonly events = inject(EventBus);
}
