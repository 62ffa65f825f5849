import { Directive } from '@angular/core';

const LONGEST_QUANTITY = 13;

/** Lets a quantity field take digits only. */
@Directive({ selector: 'input[cart-quantity]', host: { '(keypress)': 'filter($event)' } })
export class NumericInputDirective {
  protected filter(event: KeyboardEvent): void {
    const { value } = event.target as HTMLInputElement;
    if (value.length < LONGEST_QUANTITY && /^\d$/.test(event.key)) return;
    event.preventDefault();
    event.stopPropagation();
  }
}
