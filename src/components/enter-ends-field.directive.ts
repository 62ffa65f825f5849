import { Directive } from '@angular/core';

/** For fields that take codes: a hand scanner ends each with Enter, so only the page's own button submits the form. */
@Directive({ selector: '[enterEndsField]', host: { '(keydown.enter)': 'endField($event)' } })
export class EnterEndsFieldDirective {
  protected endField(event: Event): void {
    if (!(event.target instanceof HTMLInputElement)) return;
    event.preventDefault();
    if (event.target.type !== 'checkbox') event.target.blur();
  }
}
