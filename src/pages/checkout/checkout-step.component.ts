import { ChangeDetectionStrategy, Component, ElementRef, inject, input, output } from '@angular/core';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../components/order-step/order-step.component';
import { injectEvents } from '../../services/events';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { CartBreadcrumbsComponent } from './cart-breadcrumbs.component';
import type { CheckoutStep } from './cart-breadcrumbs.component';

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
  readonly paymentMethod = input<string>();
  readonly total = input<number>();
  readonly ready = input(true);
  readonly disabled = input(false);
  readonly next = output<void>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const generalData = inject(GeneralDataService);
    const stack = injectPageStack();
    const cartId = generalData.getActiveCart().Id;
    const leave = () => void stack.closeToRoot();
    // The cart may become an order while the user is here, or on a page that this step has opened: the next one is not to
    // be ordered yet. The last step waits for its order itself.
    injectEvents().on('cartLines:updated', () => {
      if (this.step() === 'verify' || generalData.getActiveCart().Id === cartId) return;
      const page = element.closest<HTMLElement>('.ion-page');
      if (page?.offsetParent) leave();
      else page?.addEventListener('ionViewDidEnter', leave, { once: true });
    });
  }
}
