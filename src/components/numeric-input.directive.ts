import { Directive } from '@angular/core';
import { ItemQuantityUtil } from '../models/item-quantity-util';

const LONGEST_QUANTITY = 13;

/** Lets a quantity field take digits only, however they get there. */
@Directive({
  selector: 'input[cart-quantity]',
  host: { '(keypress)': 'filter($event)', '(beforeinput)': 'note($event)', '(input)': 'check($event)' },
})
export class NumericInputDirective {
  private before = '';

  protected filter(event: KeyboardEvent): void {
    const { value } = event.target as HTMLInputElement;
    if (value.length < LONGEST_QUANTITY && /^\d$/.test(event.key)) return;
    event.preventDefault();
    event.stopPropagation();
  }

  protected note({ target }: Event): void {
    this.before = (target as HTMLInputElement).value;
  }

  /** What is pasted, and the keys of phones, which tell no page what they are. */
  protected check({ target }: Event): void {
    const field = target as HTMLInputElement;
    const quantity = ItemQuantityUtil.read(field.value);
    if (!field.value || (quantity !== undefined && !/\D/.test(field.value))) return;
    field.value = quantity === undefined ? this.before : String(quantity);
    // Others may have read the field already.
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
