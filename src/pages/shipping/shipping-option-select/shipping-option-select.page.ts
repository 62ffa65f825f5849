import { ChangeDetectionStrategy, Component, computed, input, linkedSignal } from '@angular/core';
import { InfoDialogComponent } from '../../../components/info-dialog/info-dialog.component';
import type { ShippingMatrixEntryWrapper } from '../../../models/shipping-matrix-entry-wrapper';

/**
 * Lets the user pick how the order gets to them. Open it with `openModal` and `infoDialogLook`; it closes with
 * the chosen option, or with nothing.
 */
@Component({
  selector: 'page-shipping-option-select',
  imports: [InfoDialogComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <info-dialog heading="Shipping Method" canCancel [result]="selected()">
      <div class="choices" role="radiogroup" aria-label="Shipping Method">
        @for (option of shippingOptions(); track option) {
          <label class="choice">
            <input
              type="radio"
              name="shipping-option"
              [checked]="option.id === selectedId()"
              (change)="selectedId.set(option.id)"
            />
            <span>
              @if (showPrices() && option.shippingCost) {
                <strong>{{ option.label }}</strong>
                <span class="detail">{{ option.shippingCost }}</span>
              } @else {
                {{ option.label }}
              }
            </span>
          </label>
        }
      </div>
    </info-dialog>
  `,
})
export class ShippingOptionSelectPage {
  declare readonly closesWith: ShippingMatrixEntryWrapper;
  readonly shippingOptions = input.required<readonly ShippingMatrixEntryWrapper[]>();
  readonly currentOption = input<ShippingMatrixEntryWrapper>();
  readonly showPrices = input.required<boolean>();

  protected readonly selectedId = linkedSignal(() => this.currentOption()?.id);
  protected readonly selected = computed(() =>
    this.shippingOptions().findLast((option) => option.id === this.selectedId()),
  );
}
