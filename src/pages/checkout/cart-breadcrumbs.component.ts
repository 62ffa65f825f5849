import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { BreadcrumbsHeaderComponent } from '../../components/breadcrumbs-header/breadcrumbs-header.component';

const steps = { cart: 'Cart', address: 'Address', payment: 'Payment', verify: 'Verify' };
export type CheckoutStep = keyof typeof steps;

/** The way from the cart to the order. Only a card needs the payment step. */
@Component({
  selector: 'cart-breadcrumbs',
  imports: [BreadcrumbsHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<breadcrumbs-header [breadcrumbs]="titles()" [activeIndex]="shown().indexOf(current())" />`,
})
export class CartBreadcrumbsComponent {
  readonly current = input.required<CheckoutStep>();
  readonly paymentMethod = input<string>();

  protected readonly shown = computed(() =>
    (Object.keys(steps) as CheckoutStep[]).filter(
      (step) => step !== 'payment' || this.paymentMethod() === 'Credit Card',
    ),
  );
  protected readonly titles = computed(() => this.shown().map((step) => steps[step]));
}
