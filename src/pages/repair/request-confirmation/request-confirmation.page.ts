/*
 * Shows the outcome of a submitted repair request and offers the way to its details. The reply is
 * handed in by whoever opens the page, so nothing is loaded here. The number line is built only
 * where the reply has a request number.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { RepairConfirmationComponent } from '../confirmation.component';
import type { RepairQuoteSubmitResult } from '../repair-requests';

/** Tells the number of a new request. */
@Component({
  selector: 'page-repair-warranty-quote-request-confirmation',
  imports: [PageHeaderComponent, RepairConfirmationComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let reply = responseData();
    <repair-confirmation
      message="Your quote was submitted for processing."
      [number]="reply.requestNumber && 'Quote Request #' + reply.requestNumber"
      [emails]="reply.emails"
      icon="zuv-requested-quotes"
      detailsLabel="View Request Details"
      (viewDetails)="viewRequestDetails()"
    >
      <page-header headerText="Quote Request Confirmation" />
    </repair-confirmation>
  `,
})
export class RepairWarrantyQuoteRequestConfirmationPage {
  readonly responseData = input.required<RepairQuoteSubmitResult>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyQuoteRequestConfirmation');
  }

  protected viewRequestDetails(): void {
    // The id is optional in the reply; without one the button does nothing, since the detail page
    // would have no request to load.
    const { requestId } = this.responseData();
    if (requestId) void this.stack.open('RepairWarrantyPendingQuoteDetailPage', { quoteId: requestId });
  }
}
