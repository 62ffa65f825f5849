import { Directive } from '@angular/core';

/** A field for a code with letters in it, such as a catalog number: the device neither corrects nor fills it. */
@Directive({
  selector: 'input[code]',
  host: { autocomplete: 'off', autocapitalize: 'characters', autocorrect: 'off', spellcheck: 'false' },
})
export class CodeInputDirective {}
