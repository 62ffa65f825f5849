import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { CartBreadcrumbsComponent } from './cart-breadcrumbs.component';
import type { CheckoutStep } from './cart-breadcrumbs.component';
import { FooterTotalComponent } from './footer-total.component';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../components/page-button/page-button.component';

/**
 * A step of the checkout: its title, where it stands, its content, and the way on. On a wide screen what is
 * marked `summary` and the way on stand beside the content; else the way on stays in reach of the thumb.
 */
@Component({
  selector: 'checkout-step',
  imports: [
    FooterTotalComponent,
    CartBreadcrumbsComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart [headerText]="title()" />
    <ion-content>
      @if (ready()) {
        <cart-breadcrumbs [current]="step()" [paymentMethod]="paymentMethod()" />
        <div class="columns">
          <main><ng-content /></main>
          <aside>
            <ng-content select="[summary]" />
            <page-button class="beside" [label]="action()" [disabled]="disabled()" (buttonClick)="next.emit()" />
          </aside>
        </div>
      }
    </ion-content>
    @if (ready()) {
      <ion-footer class="below">
        @if (total() !== undefined) {
          <footer-total [total]="total()" />
        }
        <page-button [label]="action()" [disabled]="disabled()" (buttonClick)="next.emit()" />
      </ion-footer>
    }
  `,
  styleUrl: './checkout-step.component.scss',
})
export class CheckoutStepComponent {
  readonly title = input.required<string>();
  readonly step = input.required<CheckoutStep>();
  readonly action = input.required<string>();
  readonly paymentMethod = input<string | null>();
  /** What the action will cost, to be seen beside it. */
  readonly total = input<number>();
  /** The step stays empty until its data has loaded. */
  readonly ready = input(true);
  readonly disabled = input(false);
  readonly next = output<void>();
}
