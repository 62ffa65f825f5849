/*
 * Shows the minimum, maximum and ordered quantities of a product inside one wide button, and tells
 * the parent when it is pressed. It changes nothing itself. The ordered quantity is left out when
 * the account hides it or when it is null or undefined, but a 0 is shown. Minimum and maximum
 * appear regardless of the account, so a parent that must hide them has to leave out the whole
 * row.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { LabelledValueComponent } from '../../../components/labelled-value/labelled-value.component';
import { ValueDisplayPipe } from '../../../components/value-display.pipe';
import type { VmiAccount } from '../../../models/vmi-account';
import type { VmiProduct } from '../../stock-work/work-records';

/** How much of a product should lie there and how much is on order, and the way to change the first. */
@Component({
  selector: 'quantity-row',
  imports: [IonIcon, LabelledValueComponent, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = this.product();
    <button type="button" (click)="editButtonClick.emit()">
      <span class="for-screen-reader">Edit {{ product.CatalogNumber ?? product.ItemNum }}</span>
      <span class="labelled-values">
        <labelled-value label="Min Qty:" [value]="product.MinimumQty | valueDisplay" />
        <labelled-value label="Max Qty:" [value]="product.MaximumQty | valueDisplay" />
        @if (!hidden()?.HideQtyOrdered && (product.QtyOrdered ?? null) !== null) {
          <labelled-value label="Qty Ordered:" [value]="product.QtyOrdered" />
        }
      </span>
      <ion-icon name="zuv-edit" aria-hidden="true" />
    </button>
  `,
  styles: `
    button {
      position: relative;
      z-index: 1; /* above the way to the details */
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: 6px 12px;
      border: 0;
      border-radius: 8px;
      background: var(--zuv-band);
      text-align: left;
    }
    .labelled-values {
      flex: 1;
    }
    ion-icon {
      color: var(--zuv-theme);
      font-size: 22px;
    }
  `,
})
export class QuantityRowComponent {
  /**
   * Its catalog number names the button for screen readers, and the item number steps in only if
   * that is null or undefined.
   */
  readonly product = input.required<VmiProduct>();
  /** What the account hides. */
  readonly hidden = input<VmiAccount>();
  /**
   * Carries no value, since the parent that bound the product knows which one is meant.
   */
  readonly editButtonClick = output<void>();
}
