import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { VmiAccount } from '../../../models/vmi-account';
import type { VmiProduct } from '../../stock-work/work-records';

/** How much of a product should lie there and how much is on order, and the way to change the first. */
@Component({
  selector: 'quantity-row',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = this.product();
    <button type="button" [attr.aria-label]="'Edit ' + product.CatalogNumber" (click)="editButtonClick.emit()">
      <span class="figures">
        <span>Min Qty: {{ product.MinimumQty }}</span>
        <span>Max Qty: {{ product.MaximumQty }}</span>
        @if (!hidden()?.HideQtyOrdered && (product.QtyOrdered ?? null) !== null) {
          <span>Qty Ordered: {{ product.QtyOrdered }}</span>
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
      margin-top: 8px;
      padding: 6px 12px;
      border: 0;
      border-radius: 8px;
      background: var(--zuv-band);
      font-size: 14px;
      text-align: left;
    }
    .figures {
      display: flex;
      flex: 1;
      flex-wrap: wrap;
      gap: 2px 16px;
    }
    ion-icon {
      color: var(--zuv-theme);
      font-size: 22px;
    }
  `,
})
export class QuantityRowComponent {
  readonly product = input.required<VmiProduct>();
  /** What the account hides. */
  readonly hidden = input<VmiAccount>();
  readonly editButtonClick = output<void>();
}
