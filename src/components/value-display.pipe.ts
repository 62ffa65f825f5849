import { Pipe } from '@angular/core';
import type { PipeTransform } from '@angular/core';
import { format } from 'date-fns';
import { formatAmount } from '../models/amount';
import { readDate } from '../models/day';
import { StringUtil } from '../models/string-util';

/** For a value that may be missing: "--" stands in its place, and $0.00 in that of an amount. */
@Pipe({ name: 'valueDisplay' })
export class ValueDisplayPipe implements PipeTransform {
  transform(value: unknown, option?: 'currency' | 'date', pattern = 'MMM d, yyyy'): unknown {
    const shown = StringUtil.formatValueDisplay(value);
    if (option === 'currency') return formatAmount(Number(value) || 0);
    if (option !== 'date' || shown === '--') return shown;
    const date = typeof value === 'string' ? readDate(value) : (value as number | Date);
    return date ? format(date, pattern) : '--';
  }
}
