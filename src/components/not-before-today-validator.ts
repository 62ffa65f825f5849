import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { isBefore, parseISO, startOfToday } from 'date-fns';
import { StringUtil } from '../models/string-util';

export class NotBeforeTodayValidator {
  /** Checks a date, or a text of one; "today" is the device's own calendar day. */
  static isValid({ value }: AbstractControl<Date | string | null>): ValidationErrors | null {
    if (StringUtil.isBlank(value)) return { 'date is blank': true };
    const date = value instanceof Date ? value : parseISO(value!);
    return isBefore(date, startOfToday()) ? { 'selected date is before today': true } : null;
  }
}
