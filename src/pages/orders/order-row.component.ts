/*
 * Draws one order of a list as a button, with its numbers, its status and, if the user may see
 * prices, its total. A tap emits `chosen` without a value, so the parent has to know which order
 * it gave to this row.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../components/amount.pipe';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { OrderListItem } from './order-list-item';
import { statusLook } from './status-look';

/** An order of a list. */
@Component({
  selector: 'order-row',
  imports: [AmountPipe, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let shown = order();
    <button type="button" class="row" (click)="chosen.emit()">
      @if (icon()) {
        <ion-icon class="leading" [name]="icon()" aria-hidden="true" />
      }
      <span class="text">
        <strong>{{ shown.orderNumber }}</strong>
        <span class="detail">PO: {{ shown.poNumber }}</span>
        <span class="detail">Acct: {{ shown.accountNumber }}</span>
      </span>
      <span class="end">
        <span class="status {{ statusLook(shown.status) }}">{{ shown.status }}</span>
        @if (permissions.showPrices) {
          <strong>{{ shown.total | amount }}</strong>
        }
      </span>
      <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
    </button>
  `,
  host: { style: 'display: block' },
})
export class OrderRowComponent {
  readonly order = input.required<OrderListItem>();
  /**
   * Without a name, or with an empty one, the leading icon is left out.
   */
  readonly icon = input<string>();
  readonly chosen = output<void>();

  protected readonly permissions = inject(GeneralDataService).getPermissions();
  /**
   * A template reaches members of its class but not imports, so the function is held in a field to
   * style the status.
   */
  protected readonly statusLook = statusLook;
}
