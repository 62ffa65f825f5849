import { Pipe } from '@angular/core';
import type { PipeTransform } from '@angular/core';
import { formatAmount } from '../models/amount';

/** For every price on screen. The framework's pipe would bring all currencies' data into the application's start. */
@Pipe({ name: 'amount' })
export class AmountPipe implements PipeTransform {
  readonly transform = formatAmount;
}
