import type { AbstractControl, FormGroup, ValidatorFn } from '@angular/forms';
import { differenceInCalendarDays, format, parseISO } from 'date-fns';
import { today } from '../../models/day';
import { StringUtil } from '../../models/string-util';
import type { FormControlConfig, ValidatorEntry, ValidatorName, ValidatorParameters } from './form-control-config';

type Checks = Pick<FormControlConfig, 'label' | 'validators'>;
type ErrorMap = Partial<Record<ValidatorName, true>>;

interface Validator<Parameter> {
  fails(value: unknown, parameter: Parameter): boolean;
  message(label: string, parameter: Parameter): string;
}

const isSet = StringUtil.isDefined;
const isRequired = (label: string) => `${label} is required.`;
const characters = (count: number) => `${count} character${count > 1 ? 's' : ''}`;
const shownDate = (date: string) => format(parseISO(date), 'M/dd/yyyy');
/** Whole days from the other date to the value; NaN for an empty value, so that no comparison with it is true. */
const daysAfter = (value: unknown, other: string | Date) =>
  StringUtil.isBlank(value)
    ? NaN
    : differenceInCalendarDays(parseISO(String(value)), typeof other === 'string' ? parseISO(other) : other);

const validators: { [Name in ValidatorName]: Validator<ValidatorParameters[Name]> } = {
  required: { fails: (value) => StringUtil.isBlank(value), message: isRequired },
  noSpaces: {
    fails: (value) => isSet(value) && String(value).includes(' '),
    message: (label) => `${label} cannot contain spaces.`,
  },
  notWhitespaceOnly: { fails: (value) => isSet(value) && !String(value).trim(), message: isRequired },
  invalidCharacters: {
    fails: (value, texts) => isSet(value) && texts.some((text) => String(value).includes(text)),
    message: (_, texts) => `The following characters are not allowed: ${texts.join(', ')}`,
  },
  minLength: {
    fails: (value, length) => isSet(value) && String(value).trim().length < length,
    message: (label, length) => `${label} must be at least ${characters(length)} long.`,
  },
  maxLength: {
    fails: (value, length) => isSet(value) && String(value).trim().length > length,
    message: (label, length) => `${label} cannot exceed ${characters(length)}.`,
  },
  minValue: {
    fails: (value, bound) => isSet(value) && Number(value) < bound,
    message: (label, bound) => `${label} must be greater than ${bound}.`,
  },
  maxValue: {
    fails: (value, bound) => isSet(value) && Number(value) > bound,
    message: (label, bound) => `${label} must be less than ${bound}.`,
  },
  minDate: {
    fails: (value, date) => daysAfter(value, date) < 0,
    message: (label, date) => `${label} must be on or after ${shownDate(date)}.`,
  },
  maxDate: {
    fails: (value, date) => daysAfter(value, date) > 0,
    message: (label, date) => `${label} must be on or before ${shownDate(date)}.`,
  },
  dateInPast: {
    fails: (value) => daysAfter(value, new Date()) >= 0,
    message: (label) => `${label} must be before today's date.`,
  },
  dateInFuture: {
    fails: (value) => daysAfter(value, new Date()) <= 0,
    message: (label) => `${label} must be after today's date.`,
  },
};

/** For days of which today is the first, or the last, whenever they are checked. */
export const fromToday: ValidatorEntry = {
  get minDate() {
    return today();
  },
};
export const untilToday: ValidatorEntry = {
  get maxDate() {
    return today();
  },
};

/** Reads and checks forms that are drawn from configuration records. Their controls have no validators of their own. */
export class FormUtil {
  /**
   * The validators that the control's value breaks. After `required` has failed, each further validator drops
   * every error but that one before it adds its own.
   */
  static getFormControlErrors({ value }: AbstractControl, config: Checks): ErrorMap {
    let errors: ErrorMap = {};
    for (const [name, parameter] of entries(config)) {
      if (errors.required) errors = { required: true };
      if (validators[name]?.fails(value, parameter)) errors[name] = true;
    }
    return errors;
  }

  /** What is wrong with the value, by the control's first error. */
  static getErrorMessage({ errors }: Pick<AbstractControl, 'errors'>, config: Checks): string {
    const [first] = Object.keys(errors ?? {});
    const [name, parameter] = entries(config).find(([name]) => name === first) ?? [];
    return (name && validators[name]?.message(config.label, parameter!)) ?? 'The entered value is invalid.';
  }

  /** The same checks and texts for a field that stands in a template, with `<form-row>`. */
  static check(label: string, ...validators: ValidatorEntry[]): ValidatorFn {
    const config = { label, validators };
    return (control) => {
      const errors = this.getFormControlErrors(control, config);
      return Object.keys(errors).length ? { problem: this.getErrorMessage({ errors }, config), atOnce: true } : null;
    };
  }

  /** Checks the whole form and shows every error. The form may be submitted when the count is 0. */
  static setFormControlErrors(form: FormGroup, configs: Record<string, FormControlConfig[]>): number {
    let count = 0;
    for (const [name, control] of Object.entries(form.controls)) {
      control.markAsDirty();
      control.markAsTouched();
      control.updateValueAndValidity();
      for (const group of Object.values(configs)) {
        const config = group.find(({ formControlName }) => formControlName === name);
        if (config) count += this.applyErrors(control, config);
      }
    }
    return count;
  }

  /** Puts the current value's errors into the control and returns their number. */
  static applyErrors(control: AbstractControl, config: FormControlConfig): number {
    const errors = this.getFormControlErrors(control, config);
    const count = Object.keys(errors).length;
    control.setErrors(count ? errors : null); // an empty map would count as invalid
    return count;
  }

  /** The value of every control by name, texts trimmed. */
  static getRawFormDataTrimmed(form?: FormGroup | null): Record<string, unknown> {
    const controls = Object.entries(form?.controls ?? {});
    return Object.fromEntries(controls.map(([name, { value }]) => [name, trimmed(value)]));
  }

  /** The named control's value, a text trimmed; null without such a control. */
  static getFormControlValTrim(form: FormGroup | null | undefined, name: string) {
    const control = form?.controls[name];
    return control ? trimmed(control.value) : null;
  }

  static isString(value: unknown): value is string {
    return typeof value === 'string';
  }
}

function trimmed<T>(value: T) {
  return FormUtil.isString(value) ? value.trim() : value;
}

/** The configured validators in order. Their type says which parameter goes with which name; a list cannot. */
function entries(config: Checks): [ValidatorName, never][] {
  return (config.validators ?? []).map((entry) => Object.entries(entry)[0] as [ValidatorName, never]);
}
