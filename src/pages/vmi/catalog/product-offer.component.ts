/*
 * Shows a product's price with its unit, and the quantity available. A price that is missing or 0
 * leaves out the whole price part, unit included. The quantity is shown unless the account hides
 * it, so it also appears when no account is passed.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { AmountPipe } from '../../../components/amount.pipe';
import { ValueDisplayPipe } from '../../../components/value-display.pipe';
import { priceUnitText } from '../../../models/amount';
import type { VmiAccount } from '../../../models/vmi-account';
import type { VmiProduct } from '../../stock-work/work-records';

/** What a stocked product costs, and how much of it is there. */
@Component({
  selector: 'product-offer',
  imports: [AmountPipe, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (product().Price; as price) {
      <span class="price"
        ><strong>{{ price | amount }}</strong> {{ unit() }}</span
      >
    }
    @if (!hidden()?.HideQtyAvailable) {
      <span
        ><strong>{{ product().QtyAvailable | valueDisplay }}</strong> Available</span
      >
    }
  `,
  host: { class: 'amounts' },
})
export class ProductOfferComponent {
  readonly product = input.required<VmiProduct>();
  /** What the account hides. */
  readonly hidden = input<VmiAccount>();

  /**
   * Computed lazily: it is first worked out when the template shows a price, and again only after
   * the product has changed.
   */
  protected readonly unit = computed(() => priceUnitText(this.product().PriceUOM));
}
