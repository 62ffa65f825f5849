import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { AmountPipe } from '../../components/amount.pipe';
import type { Cart } from '../../models/general-data';

type Amounts = Partial<
  Pick<Cart, 'Subtotal__c' | 'Discount_Amount__c' | 'Payment_Method__c' | 'Shipping__c' | 'Total__c'>
>;

/** What an order comes to. Further rows can stand before the total. */
@Component({
  selector: 'order-summary',
  imports: [AmountPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (heading()) {
      <h2>{{ heading() }}</h2>
    }
    <dl class="totals">
      <dt>Sub Total</dt>
      <dd>{{ order().Subtotal__c | amount }}</dd>
      @if (order().Discount_Amount__c) {
        <dt>Discount Applied</dt>
        <dd>{{ order().Discount_Amount__c | amount }}</dd>
      }
      <dt>Shipping</dt>
      <dd>
        @switch (order().Payment_Method__c) {
          @case ('On Account') {
            Fees May Be Incurred
          }
          @case ('Credit Card') {
            {{ order().Shipping__c | amount }}
          }
        }
      </dd>
      <dt>Tax</dt>
      <dd>{{ tax() }}</dd>
      <ng-content />
      <dt class="total">Total</dt>
      <dd class="total">{{ order().Total__c | amount }}</dd>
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
  readonly heading = input('Order Summary');
  readonly order = input.required<Amounts>();
  readonly tax = input<string | null>('Calculated at Checkout');
}
