import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { ProductLineComponent } from '../../../components/cart-line/product-line.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { SaveOnLeavingDirective } from '../../../components/save-on-leaving.directive';
import type { NextStep } from '../../../components/save-on-leaving.directive';
import { isAmount } from '../../../models/amount';
import type { LsiCartLine } from '../../../models/cart';
import { CartUtil } from '../../../services/cart-util';

/** A line that can be changed in place. */
@Component({
  selector: 'cart-row',
  imports: [NumberSelectorComponent, ProductLineComponent, SaveOnLeavingDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './cart-row.component.html',
  styleUrl: './cart-row.component.scss',
  host: { '[class.quantity-error]': 'wrong()' },
})
export class CartRowComponent {
  readonly line = input.required<LsiCartLine>();
  /** The quantity was refused. */
  readonly wrong = input(false);

  /** Called when the quantity is complete. */
  readonly save = input.required<(id: string, next: NextStep) => Promise<boolean>>();
  /** Each change of the quantity, also while it is being typed. */
  readonly quantityChange = output<number | ''>();
  readonly options = output<void>();

  private readonly cartUtil = inject(CartUtil);

  protected readonly name = computed(() => this.line().catalogNumber || this.line().productName);
  protected readonly extendedPrice = computed(() => this.cartUtil.getPriceForDisplay(this.line(), true));
  protected readonly hasCaption = computed(() => isAmount(this.extendedPrice()));

  protected readonly saveQuantity = (next: NextStep) => this.save()(this.line().cartLine.Id, next);

  protected changed(quantity: number | ''): void {
    // The control reports what a reload brings, too.
    if (quantity !== (this.line().cartLine.Quantity_Ordered__c ?? '')) this.quantityChange.emit(quantity);
  }
}
