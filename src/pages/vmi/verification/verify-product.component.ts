/*
 * Shows one order line inside the general product display, adding notes, adjustment, unit price,
 * quantity and the price for that quantity. The unit and the price are computed from the line, so
 * they follow when the input gets another object, but not when the same object is changed in
 * place.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input } from '@angular/core';
import { AmountPipe } from '../../../components/amount.pipe';
import { LabelledValueComponent } from '../../../components/labelled-value/labelled-value.component';
import { priceUnitText } from '../../../models/amount';
import { adjustmentNames, extendedPrice } from '../../stock-work/work-records';
import type { VmiOrderLine } from '../../stock-work/work-records';
import { VmiProductComponent } from '../vmi-product.component';

/** A line of an order, as it will be or was submitted. */
@Component({
  selector: 'verify-product',
  imports: [AmountPipe, LabelledValueComponent, VmiProductComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let line = product();
    <vmi-product [product]="line" [displayBinLocation]="displayBinLocation()">
      <div class="labelled-values">
        @if (line.lineNotes) {
          <labelled-value label="Line Notes:" [value]="line.lineNotes" />
        }
        @if (line.AdjustmentType; as type) {
          <labelled-value label="Adjustment:" [value]="adjustmentNames[type]" />
        }
        @if (line.Price && !line.isUnitLost) {
          <labelled-value label="Unit Price:" [value]="(line.Price | amount) + ' ' + unit()" />
        }
      </div>
      <div class="amounts">
        <span
          >Qty: <strong>{{ line.QtyOrdered }}</strong></span
        >
        <strong class="price">{{ price() | amount }}</strong>
      </div>
    </vmi-product>
  `,
})
export class VerifyProductComponent {
  readonly product = input.required<VmiOrderLine>();
  readonly displayBinLocation = input(false, { transform: booleanAttribute });

  /**
   * Held as a member because a template reaches only what belongs to its class.
   */
  protected readonly adjustmentNames = adjustmentNames;
  /**
   * Stands behind the unit price, a row that is left out when the price is missing or zero or when
   * `isUnitLost` is set.
   */
  protected readonly unit = computed(() => priceUnitText(this.product().PriceUOM));
  /**
   * Goes by the ordered quantity, and is shown even where the unit price is left out.
   */
  protected readonly price = computed(() => extendedPrice(this.product(), this.product().QtyOrdered));
}
