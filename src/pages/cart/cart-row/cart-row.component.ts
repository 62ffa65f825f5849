/*
 * Shows one cart line with its quantity field and hands changes to the parent, keeping no state of
 * its own. Name, price, caption and problem are all derived from the line, so they follow when the
 * parent passes a new line object. Storing goes through the callback, whose promise answers
 * whether the quantity was taken.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { LineQuantityComponent } from '../../../components/cart-line/line-quantity.component';
import { ProductLineComponent } from '../../../components/cart-line/product-line.component';
import type { NextStep } from '../../../components/save-on-leaving.directive';
import { isAmount } from '../../../models/amount';
import { lineName } from '../../../models/cart';
import type { LsiCartLine } from '../../../models/cart';
import { CartUtil } from '../../../services/organisation/cart-util';
import { quantityProblem } from '../cart-rules';

/** A line that can be changed in place. */
@Component({
  selector: 'cart-row',
  imports: [LineQuantityComponent, ProductLineComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './cart-row.component.html',
  styleUrl: './cart-row.component.scss',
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

  protected readonly name = computed(() => lineName(this.line()));
  protected readonly extendedPrice = computed(() => this.cartUtil.getPriceForDisplay(this.line(), true));
  /**
   * Worked out from the line as it stands, typed text included: with a minimum of 10 in multiples
   * of 5, a quantity of 12 gives a message and 15 gives undefined.
   */
  protected readonly problem = computed(() => quantityProblem(this.line()));
  protected readonly hasCaption = computed(() => isAmount(this.extendedPrice()));
}
