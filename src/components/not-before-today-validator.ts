import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { isBefore, parseISO, startOfToday } from 'date-fns';
import { StringUtil } from '../models/string-util';

export const PAST_DAY = 'Please enter a date that is not in the past.';

/** Whether a date, or a text of one, lies before the device's own calendar day. */
export function isPast(date: Date | string): boolean {
  return isBefore(date instanceof Date ? date : parseISO(date), startOfToday());
}

export class NotBeforeTodayValidator {
  /** Checks a date, or a text of one; "today" is the device's own calendar day. */
  static isValid({ value }: AbstractControl<Date | string | null>): ValidationErrors | null {
    if (StringUtil.isBlank(value)) return { 'date is blank': true };
    return isPast(value!) ? { 'selected date is before today': true } : null;
  }
}
