import { Directive } from '@angular/core';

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
    if (/\D/.test(field.value)) field.value = this.before;
  }
}
