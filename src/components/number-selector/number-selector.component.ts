import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  OnChanges,
  SimpleChanges,
  booleanAttribute,
  computed,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { ItemQuantityUtil } from '../../models/item-quantity-util';
import { NumberUtil } from '../../models/number-util';
import { SelectsTextDirective } from '../selects-text.directive';

/** '' is a field that the user has emptied, NaN one whose text is no quantity, undefined one that never had any. */
export type Quantity = number | '' | undefined;

/** What a cycle count reports for a line that was not counted, as opposed to a count of 0. */
const NOT_COUNTED = -1;

/** A quantity between a minus and a plus button that step by what the product is sold in. */
@Component({
  selector: 'number-selector',
  imports: [IonIcon, SelectsTextDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './number-selector.component.html',
  styleUrl: './number-selector.component.scss',
})
export class NumberSelectorComponent implements OnChanges {
  /** Names the field for a screen reader where a page shows several. */
  readonly label = input('Quantity');
  readonly defaultQuantity = input<unknown>();
  readonly minOrderQuantity = input<unknown>();
  readonly maxOrderQuantity = input<unknown>();
  readonly multiples = input<unknown>();
  /** Leaves an empty or zero quantity alone, and lets the minimum be 0. */
  readonly noMinReset = input(false, { transform: booleanAttribute });
  /** Its owner has refused the quantity. */
  readonly isWrong = input(false);
  /** For a share of what is left: between 0 and the maximum, and a step past either end leads on at the other. */
  readonly wraps = input(false, { transform: booleanAttribute });
  /** "cyclecount" for a cycle count, where a line that was not counted differs from a count of 0. */
  readonly vmiType = input<string>();

  readonly hasFocus = output<void>();
  readonly lostFocus = output<void>();
  /** NaN for a text that is no quantity: whoever takes it for one has to refuse it. */
  readonly quantityChange = output<number | ''>();

  private readonly quantity = signal<Quantity>(undefined);
  /** The current quantity. */
  readonly totalProduct = this.quantity.asReadonly();
  /** What the field holds: until it is left, or for as long as it is no quantity, what the user typed. */
  protected readonly text = signal('');
  /** The field holds a text that is no quantity. It stays, so that nothing is ordered that nobody wanted. */
  readonly isUnreadable = computed(() => Number.isNaN(this.quantity()));
  /** The user has left it so. */
  readonly isRefused = signal(false);
  /** What a screen reader is told after a press of a button. */
  protected readonly spoken = signal<Quantity>(undefined);

  private minimum = 1;
  private maximum = Infinity;
  private step = 1;
  private isShown = false;
  /** The quantity is the minimum and not the user's choice, so it changes when the minimum does. */
  private isPreset = false;
  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');

  ngOnChanges(changes: SimpleChanges<NumberSelectorComponent>): void {
    let quantity = this.quantity();
    let isPreset = this.isPreset;
    if (changes.defaultQuantity && NumberUtil.isDefined(this.defaultQuantity())) {
      const given = this.defaultQuantity();
      quantity = Number.isNaN(given) ? NaN : wholeNumber(given);
      isPreset = false;
    }
    if (changes.maxOrderQuantity) this.maximum = wholeNumber(this.maxOrderQuantity()) ?? this.maximum;
    if (changes.minOrderQuantity) {
      const minimum = wholeNumber(this.minOrderQuantity());
      if (minimum || (minimum === 0 && this.noMinReset())) this.minimum = minimum;
      isPreset = !this.noMinReset() && (isPreset || !quantity);
      if (isPreset) quantity = this.minimum;
    }
    if (changes.multiples) this.step = wholeNumber(this.multiples()) || this.step;

    if (this.isShown) this.setQuantity(quantity);
    else {
      this.quantity.set(quantity);
      this.showQuantity();
    }
    this.isShown = true;
    this.isPreset = isPreset;
  }

  /** Shows another quantity and reports it. */
  setQuantity(quantity: Quantity): void {
    const changed = !Object.is(quantity ?? '', this.quantity() ?? '');
    this.take(quantity);
    if (changed) this.showQuantity();
  }

  protected subtractProduct(): void {
    if (this.vmiType() === 'cyclecount' && !this.quantity()) {
      this.setQuantity('');
      this.quantityChange.emit(NOT_COUNTED);
    } else this.setQuantity(this.stepped(-this.step));
    this.afterPress();
  }

  protected addProduct(): void {
    const isUncounted = this.vmiType() === 'cyclecount' && !this.quantity() && this.quantity() !== 0;
    this.setQuantity(isUncounted ? 0 : this.stepped(this.step));
    this.afterPress();
  }

  protected blurEvent(): void {
    this.isRefused.set(this.isUnreadable());
    if (!this.isRefused()) {
      if (!this.quantity() && (this.wraps() || !this.noMinReset())) this.setQuantity(this.minimum);
      this.showQuantity();
    }
    this.lostFocus.emit();
  }

  protected onQuantityChange(typed: string): void {
    // Without what parts its digits, "1,5" or "1/2" would become another quantity.
    const text = this.wraps() ? typed.replace(/[^\d.,/]/g, '') : typed;
    const quantity = text.trim() ? (ItemQuantityUtil.read(text) ?? NaN) : '';
    const isTooMuch = this.wraps() && Number(quantity) > this.maximum;
    this.text.set(typed);
    this.isRefused.set(false);
    this.take(isTooMuch ? this.maximum : quantity);
    if (isTooMuch) this.showQuantity();
  }

  private take(quantity: Quantity): void {
    this.isPreset = false;
    const changed = !Object.is(quantity ?? '', this.quantity() ?? '');
    this.quantity.set(quantity);
    if (changed) this.quantityChange.emit(quantity ?? '');
  }

  private stepped(step: number): number {
    const quantity = this.quantity();
    if (quantity === undefined) return this.minimum;
    const candidate = (quantity || 0) + step;
    if (candidate < this.minimum) return this.wraps() ? this.maximum : this.minimum;
    return candidate > this.maximum && this.wraps() ? this.minimum : Math.min(candidate, this.maximum);
  }

  private afterPress(): void {
    this.showQuantity();
    this.spoken.set(this.quantity());
  }

  private showQuantity(): void {
    const text = String(this.quantity() || (this.quantity() === 0 ? 0 : ''));
    this.text.set(text);
    this.isRefused.set(false);
    // The same text again would not be drawn anew over what was typed.
    const field = this.field()?.nativeElement;
    if (field) field.value = text;
  }
}

/** The whole number that a text begins with. */
function wholeNumber(value: unknown): number | undefined {
  const number = Number.parseInt(String(value), 10);
  return Number.isNaN(number) ? undefined : number;
}
