import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input } from '@angular/core';
import { AmountPipe } from '../../../components/amount.pipe';
import { priceUnitText } from '../../../models/amount';
import { VmiProductComponent } from '../vmi-product.component';
import { adjustmentNames, extendedPrice } from '../../stock-work/work-records';
import type { VmiOrderLine } from '../../stock-work/work-records';

/** A line of an order, as it will be or was submitted. */
@Component({
  selector: 'verify-product',
  imports: [AmountPipe, VmiProductComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let line = product();
    <vmi-product [product]="line" [displayBinLocation]="displayBinLocation()">
      @if (line.lineNotes) {
        <span class="detail">Line Notes: {{ line.lineNotes }}</span>
      }
      @if (line.AdjustmentType; as type) {
        <span class="detail">Adjustment: {{ adjustmentNames[type] }}</span>
      }
      @if (line.Price && line.PriceUOM) {
        <span class="detail">Unit Price: {{ line.Price | amount }} {{ unit() }}</span>
      }
      <div class="sum">
        <span>Qty: {{ line.QtyOrdered }}</span>
        <strong>{{ price() | amount }}</strong>
      </div>
    </vmi-product>
  `,
  styles: `
    .sum {
      display: flex;
      justify-content: space-between;
      margin-top: 6px;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class VerifyProductComponent {
  readonly product = input.required<VmiOrderLine>();
  readonly displayBinLocation = input(false, { transform: booleanAttribute });

  protected readonly adjustmentNames = adjustmentNames;
  protected readonly unit = computed(() => priceUnitText(this.product().PriceUOM));
  protected readonly price = computed(() => extendedPrice(this.product(), this.product().QtyOrdered));
}
