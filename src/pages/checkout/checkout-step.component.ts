import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { CartBreadcrumbsComponent } from './cart-breadcrumbs.component';
import type { CheckoutStep } from './cart-breadcrumbs.component';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../components/order-step/order-step.component';

/** A step of the checkout: an `order-step` with its title and where it stands. */
@Component({
  selector: 'checkout-step',
  imports: [CartBreadcrumbsComponent, HeaderNavComponent, OrderStepComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart [headerText]="title()" />
    <order-step [action]="action()" [total]="total()" [ready]="ready()" [disabled]="disabled()" (next)="next.emit()">
      <cart-breadcrumbs above [current]="step()" [paymentMethod]="paymentMethod()" />
      <ng-content />
      <ng-content select="[summary]" ngProjectAs="[summary]" />
    </order-step>
  `,
  host: { style: 'display: contents' },
})
export class CheckoutStepComponent {
  readonly title = input.required<string>();
  readonly step = input.required<CheckoutStep>();
  readonly action = input.required<string>();
  readonly paymentMethod = input<string | null>();
  readonly total = input<number>();
  readonly ready = input(true);
  readonly disabled = input(false);
  readonly next = output<void>();
}
