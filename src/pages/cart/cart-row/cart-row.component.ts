import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, input, output } from '@angular/core';
import { ProductLineComponent } from '../../../components/cart-line/product-line.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { isAmount } from '../../../models/amount';
import type { LsiCartLine } from '../../../models/cart';
import { CartUtil } from '../../../services/cart-util';

/** Several taps on plus or minus are one change. */
const CALM = 600;

/** A line that can be changed in place. */
@Component({
  selector: 'cart-row',
  imports: [NumberSelectorComponent, ProductLineComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './cart-row.component.html',
  styleUrl: './cart-row.component.scss',
  host: { '[class.quantity-error]': 'wrong()' },
})
export class CartRowComponent {
  readonly line = input.required<LsiCartLine>();
  /** The quantity was refused. */
  readonly wrong = input(false);

  /** Each change of the quantity, also while it is being typed. */
  readonly quantityChange = output<number | ''>();
  /** The quantity is complete. */
  readonly quantityDone = output<void>();
  readonly options = output<void>();

  private readonly cartUtil = inject(CartUtil);

  protected readonly name = computed(() => this.line().catalogNumber || this.line().productName);
  protected readonly extendedPrice = computed(() => this.cartUtil.getPriceForDisplay(this.line(), true));
  protected readonly hasCaption = computed(() => isAmount(this.extendedPrice()));

  protected isTyping = false;
  private pending?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.pending));
  }

  protected changed(quantity: number | ''): void {
    // The control reports what a reload brings, too.
    if (quantity === (this.line().cartLine.Quantity_Ordered__c ?? '')) return;
    this.quantityChange.emit(quantity);
    clearTimeout(this.pending);
    this.pending = setTimeout(() => this.isTyping || this.finish(), CALM);
  }

  protected left(): void {
    this.isTyping = false;
    if (this.pending) this.finish();
  }

  private finish(): void {
    clearTimeout(this.pending);
    this.pending = undefined;
    this.quantityDone.emit();
  }
}
