import { Validators } from '@angular/forms';
import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import { isBefore, parseISO, startOfToday } from 'date-fns';
import { StringUtil } from '../../models/string-util';

/*
 * What forms ask of their fields, each with the words that the field's row shows. Fields that are drawn from the
 * organisation's settings have the checks of `FormUtil`.
 */

/** Lets a validator say what is wrong: `withText(notBlank, 'Please enter a city.')`. */
export function withText(validator: ValidatorFn, problem: string): ValidatorFn {
  return (control) => (validator(control) ? { problem } : null);
}

export const notBlank: ValidatorFn = ({ value }) => (String(value ?? '').trim() ? null : { whitespace: true });

/** For choices, and texts that may be blanks. */
export const required = (name: string) => withText(Validators.required, `${name} is required.`);

/** Blanks alone don't count. */
export const written = (name: string) => withText(notBlank, `${name} is required.`);

export const atMost = (length: number) =>
  withText(Validators.maxLength(length), `At most ${length} characters fit here.`);

export const PAST_DAY = 'Please enter a date that is not in the past.';

/** Whether a date, or a text of one, lies before the device's own calendar day. */
export function isPast(date: Date | string): boolean {
  return isBefore(date instanceof Date ? date : parseISO(date), startOfToday());
}

/** Empty fields may be so. */
export const notPast = withText(({ value }) => (value && isPast(value) ? { past: true } : null), PAST_DAY);

/** Agreed to be offered, like `models/agreed-helpers.ts`, though no form uses it: an empty field has its own words. */
export class NotBeforeTodayValidator {
  /** Checks a date, or a text of one; "today" is the device's own calendar day. */
  static isValid({ value }: AbstractControl<Date | string | null>): ValidationErrors | null {
    if (StringUtil.isBlank(value)) return { 'date is blank': true };
    return isPast(value!) ? { 'selected date is before today': true } : null;
  }
}
