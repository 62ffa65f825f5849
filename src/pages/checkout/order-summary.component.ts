import { AmountPipe } from '../../components/amount.pipe';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { Cart } from '../../models/general-data';

/** What the cart comes to. Further rows can stand before the total. */
@Component({
  selector: 'order-summary',
  imports: [AmountPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <h2>Order Summary</h2>
    <dl class="totals">
      <dt>Sub Total</dt>
      <dd>{{ cart().Subtotal__c | amount }}</dd>
      @if (cart().Discount_Amount__c) {
        <dt>Discount Applied</dt>
        <dd>{{ cart().Discount_Amount__c | amount }}</dd>
      }
      <dt>Shipping</dt>
      <dd>
        @switch (cart().Payment_Method__c) {
          @case ('On Account') {
            Fees May Be Incurred
          }
          @case ('Credit Card') {
            {{ cart().Shipping__c | amount }}
          }
        }
      </dd>
      <dt>Tax</dt>
      <dd>{{ tax() }}</dd>
      <ng-content />
      <dt class="total">Total</dt>
      <dd class="total">{{ cart().Total__c | amount }}</dd>
    </dl>
  `,
  styles: `
    :host {
      display: block;
      background: #fff;
    }
    h2 {
      margin: 0;
      padding: 16px 16px 0;
      font-size: 17px;
      font-weight: 600;
    }
    dl {
      padding-top: 8px;
    }
  `,
})
export class OrderSummaryComponent {
  readonly cart = input.required<Cart>();
  readonly tax = input<string | null>('Calculated at Checkout');
}
