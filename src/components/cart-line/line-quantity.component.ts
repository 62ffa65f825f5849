import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { lineName } from '../../models/cart';
import type { LsiCartLine } from '../../models/cart';
import { NumberSelectorComponent } from '../number-selector/number-selector.component';
import { SaveOnLeavingDirective } from '../save-on-leaving.directive';
import type { NextStep } from '../save-on-leaving.directive';

/** How much of its product a line orders. It is saved as soon as the user has done with it. */
@Component({
  selector: 'line-quantity',
  imports: [NumberSelectorComponent, SaveOnLeavingDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span aria-hidden="true">Qty</span>
    <number-selector
      noMinReset
      [label]="'Quantity of ' + lineName(line())"
      [isWrong]="wrong()"
      [defaultQuantity]="line().cartLine.Quantity_Ordered__c"
      [minOrderQuantity]="line().salesMinOrderQuantity"
      [multiples]="line().soldInMultiples"
      [saveOnLeaving]="saveQuantity"
      (quantityChange)="changed($event)"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    span {
      color: var(--zuv-muted);
      font-size: 14px;
    }
    :host(.quantity-error) {
      --zuv-line: var(--zuv-error);
      color: var(--zuv-error);

      span {
        color: inherit;
        font-weight: 700;
      }
    }
  `,
  host: { '[class.quantity-error]': 'wrong()' },
})
export class LineQuantityComponent {
  readonly line = input.required<LsiCartLine>();
  /** The quantity was refused. */
  readonly wrong = input(false);

  /** Called when the quantity is complete. */
  readonly save = input.required<(id: string, next: NextStep) => Promise<boolean>>();
  /** Each change of the quantity, also while it is being typed. */
  readonly quantityChange = output<number | ''>();

  protected readonly lineName = lineName;
  protected readonly saveQuantity = (next: NextStep) => this.save()(this.line().cartLine.Id, next);

  protected changed(quantity: number | ''): void {
    // The control reports what a reload brings, too.
    if (!Object.is(quantity, this.line().cartLine.Quantity_Ordered__c ?? '')) this.quantityChange.emit(quantity);
  }
}
