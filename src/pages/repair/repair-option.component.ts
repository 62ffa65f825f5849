/*
 * Shows one quote line as a block: the description, then the catalog number and manufacturer code
 * where they are filled, then the price with its unit in lower case. The description is bound as
 * HTML, so markup in it shows as formatting. Both inputs come from the parent.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { AmountPipe } from '../../components/amount.pipe';
import type { QuoteLineItem } from '../quotes/quote';

/** One of the ways to mend a thing that a quote offers. */
@Component({
  selector: 'repair-option',
  imports: [AmountPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let shown = option();
    <strong [innerHTML]="shown.description"></strong>
    @if (shown.catalogNumber) {
      <span class="detail">Catalog #: {{ shown.catalogNumber }}</span>
    }
    @if (shown.manufacturerCode) {
      <span class="detail">Mfr Code: {{ shown.manufacturerCode }}</span>
    }
    @if (showPrice() && (shown.price | amount); as price) {
      <span class="price">{{ price }} {{ shown.priceUOM?.toLowerCase() }}</span>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    .price {
      display: block;
      margin-top: 4px;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class RepairOptionComponent {
  readonly option = input.required<QuoteLineItem>();
  /**
   * Even when this is on, the price line is left out where the amount pipe gives an empty result.
   */
  readonly showPrice = input(false);
}
