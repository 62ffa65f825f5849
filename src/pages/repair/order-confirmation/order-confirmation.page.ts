/*
 * Turns the reply to a submitted order into the texts of the shared confirmation, and opens the
 * order's details on request. The reply comes in as an input, so nothing is loaded here.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { RepairConfirmationComponent } from '../confirmation.component';
import type { RepairOrderSubmitResult } from '../repair-requests';

/** Tells the number of a new order. */
@Component({
  selector: 'page-repair-warranty-order-confirmation',
  imports: [RepairConfirmationComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let reply = responseData();
    <repair-confirmation
      message="Thank you, we have received your order."
      [number]="reply.orderRefId && 'Web Order #' + reply.orderRefId"
      [emails]="reply.emailsToDisplay"
      [notes]="reply.quoteNotes"
      icon="zuv-orders"
      detailsLabel="View Order Details"
      (viewDetails)="viewOrderDetails()"
    />
  `,
})
export class RepairWarrantyOrderConfirmationPage {
  /**
   * Two ids are used: `orderRefId` is the number shown, as in 'Web Order #' followed by it, and
   * `webOrderId` opens the details. Without the first, no such label is built.
   */
  readonly responseData = input.required<RepairOrderSubmitResult>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyOrderConfirmation');
  }

  protected viewOrderDetails(): void {
    const { webOrderId } = this.responseData();
    // Without an id nothing is opened. The page gets only the id and the mark `repairWarranty`,
    // not the reply.
    if (webOrderId) void this.stack.open('WebOrderDetailPage', { order: { id: webOrderId }, repairWarranty: true });
  }
}
