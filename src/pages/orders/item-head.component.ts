/*
 * Shows the head of an ordered item: manufacturer code with catalogue number or description, and
 * prices on the right. Permissions decide whether prices appear at all, and a setting whether the
 * customer's part number does; both are read once, on creation. The extended price passes through
 * a computed text, while the unit price is formatted in the template.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { AmountPipe } from '../../components/amount.pipe';
import { LabelledValueComponent } from '../../components/labelled-value/labelled-value.component';
import { formatAmount } from '../../models/amount';
import { GeneralDataService } from '../../services/organisation/general-data.service';

/** An ordered item by its numbers, or its description where it has none, with the prices that it has. */
@Component({
  selector: 'item-head',
  imports: [AmountPipe, LabelledValueComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="row">
      <span class="text">
        <strong>{{ item().manufacturerCode }} {{ item().catalogNumber || item().description }}</strong>
        @if (isCpnEnabled && item().customerPartNumber) {
          <span class="detail">Customer Part #: {{ item().customerPartNumber }}</span>
        }
      </span>
      @if (showPrices) {
        <span class="end">
          @if (total(); as total) {
            <labelled-value label="Ext. Price" [value]="total" />
          }
          @if (price() !== undefined) {
            <span class="detail">{{ price() | amount }} {{ unit() }}</span>
          }
        </span>
      }
    </div>
  `,
  styles: `
    labelled-value {
      --value-size: 16px;
      --value-weight: 700;
    }
  `,
})
export class ItemHeadComponent {
  /**
   * Asks only for the members it shows, so differing kinds of order lines fit. An empty catalogue
   * number gives way to the description, too.
   */
  readonly item = input.required<{
    manufacturerCode?: string;
    catalogNumber?: string;
    description?: string;
    customerPartNumber?: string;
  }>();
  readonly extPrice = input<number | 'TBD'>();
  /**
   * Left out only when undefined, so a price of 0 is shown.
   */
  readonly price = input<number>();
  readonly unit = input<string>();

  private readonly generalData = inject(GeneralDataService);
  protected readonly isCpnEnabled = this.generalData.getIsCpnEnabled();
  protected readonly showPrices = this.generalData.getPermissions().showPrices;
  protected readonly total = computed(() => {
    const total = this.extPrice();
    // "TBD" is shown as it is, since it isn't a number to format. The template leaves the label
    // out if the result is empty.
    return total === 'TBD' ? total : formatAmount(total);
  });
}
