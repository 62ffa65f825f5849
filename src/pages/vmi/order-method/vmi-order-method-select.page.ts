/*
 * Offers scanning or browsing as the way to add products, and opens the page for the chosen one.
 * Both get the same `OrderInProgress` that came in, so the form data entered so far goes along.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { MenuButtonConfig } from '../../../components/menu/menu.component';
import { MethodChoiceComponent } from '../../../components/menu/method-choice.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { DraftFlow } from '../../stock-work/work-records';
import type { OrderInProgress } from '../order-in-progress';

/** Asks how the user wants to pick the products. */
@Component({
  selector: 'page-vmi-order-method-select',
  imports: [MethodChoiceComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <method-choice
      [headerText]="order().kind.title"
      question="How would you like to add products to your VMI order?"
      [choices]="choices()"
    />
  `,
})
export class VmiOrderMethodSelectPage {
  readonly order = input.required<OrderInProgress>();

  private readonly stack = injectPageStack();

  protected readonly choices = computed(() => {
    const scan: MenuButtonConfig = {
      icon: 'zuv-barcode',
      label: 'Scan Product Barcodes',
      description: 'Scan the barcodes of products to add to your order.',
      isOfflineEnabled: true,
      destination: () => this.open('VmiPlaceOrderScanPage', 'Scan'),
    };
    // Not marked as enabled offline, unlike scanning: the catalog is searched over the connection.
    const browse: MenuButtonConfig = {
      icon: 'zuv-list',
      label: 'Browse Product Catalog',
      description: 'Search your VMI catalog to add products to your order.',
      destination: () => this.open('VmiPlaceOrderPage', 'Browse'),
    };
    return [scan, browse];
  });

  /** A draft is continued in the way in which it was begun; the other way begins a new order, and the draft stays. */
  private open(page: 'VmiPlaceOrderScanPage' | 'VmiPlaceOrderPage', flow: DraftFlow): void {
    const order = this.order();
    // With a draft begun by scanning, choosing "Browse" clears `kept`, so the next save has no
    // earlier draft to update and makes a new one. The form data stays. For an order without a
    // draft this changes nothing.
    if (order.kept()?.draftFlow !== flow) order.kept.set(undefined);
    void this.stack.open(page, { order });
  }
}
