/*
 * Passes three fixed steps to the shared breadcrumbs header and marks the current one by its place
 * in the list.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { BreadcrumbsHeaderComponent } from '../../components/breadcrumbs-header/breadcrumbs-header.component';

const steps = ['Quote', 'Address', 'Verify'];

/** The way from the quote of a repair to its order. */
@Component({
  selector: 'repair-warranty-checkout-breadcrumbs',
  imports: [BreadcrumbsHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<breadcrumbs-header [breadcrumbs]="steps" [activeIndex]="steps.indexOf(activeStep())" />`,
})
export class RepairWarrantyCheckoutBreadcrumbsComponent {
  /**
   * 'Address' gives index 1 and 'Verify' 2. The names must match those in `steps`, or `indexOf`
   * gives -1.
   */
  readonly activeStep = input.required<'Address' | 'Verify'>();
  protected readonly steps = steps;
}
