import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { ValueDisplayPipe } from '../../components/value-display.pipe';
import type { VmiToolCatalog } from '../stock-work/tool-records';
import { VmiAccounts } from '../vmi/vmi-accounts';

/** A catalog of tools in a list. */
@Component({
  selector: 'tool-catalog-row',
  imports: [IonIcon, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let catalog = this.catalog();
    <button type="button" class="row" (click)="chosen.emit()">
      <span class="text">
        <strong>{{ catalog.catalogName | valueDisplay }}</strong>
        <span class="detail">Acct: {{ accounts.shownNumber(catalog.accountNo) | valueDisplay }}</span>
      </span>
      <span class="end">
        <span>{{ catalog.numberOfTools ?? '--' }} {{ catalog.numberOfTools === 1 ? 'tool' : 'tools' }}</span>
        <span class="status" [class.good]="catalog.isActive" [class.error]="!catalog.isActive">
          {{ catalog.isActive ? 'Active' : 'Inactive' }}
        </span>
      </span>
      <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
    </button>
  `,
  host: { style: 'display: block' },
})
export class CatalogRowComponent {
  readonly catalog = input.required<VmiToolCatalog>();
  readonly chosen = output<void>();

  protected readonly accounts = inject(VmiAccounts);
}
