import type { SortOption } from '../../models/sort-option';

export interface ValidatorParameters {
  required: true;
  noSpaces: true;
  notWhitespaceOnly: true;
  invalidCharacters: string[];
  minLength: number;
  maxLength: number;
  minValue: number;
  maxValue: number;
  minDate: string;
  maxDate: string;
  dateInPast: true;
  dateInFuture: true;
}
export type ValidatorName = keyof ValidatorParameters;
/** One validator with its parameter: `{ maxLength: 50 }`. */
export type ValidatorEntry = { [Name in ValidatorName]: Pick<ValidatorParameters, Name> }[ValidatorName];

/** One field of a form that is drawn from records like this one. */
export interface FormControlConfig {
  label: string;
  formControlName: string;
  inputType:
    | 'text'
    | 'numberInput'
    | 'inputScan'
    | 'toggle'
    | 'select'
    | 'selectScan'
    | 'sortSelect'
    | 'textarea'
    | 'date'
    | 'checkbox';
  /** Their order decides which error is shown. */
  validators?: ValidatorEntry[];
  /** The page creates the control with it. */
  defaultValue?: unknown;
  placeholder?: string;
  selectOptions?: { label: string; value: unknown }[];
  /** The control's value is the position of the chosen one. */
  sortSelectOptions?: SortOption[];
  /** What a toggle says when on, and when off. */
  toggleLabels?: [on: string, off: string];
  /** Offers dates a century ahead instead of up to the end of this year. */
  futureYears?: boolean;
  hideLabel?: boolean;
  showIcon?: { icon: string; iconColor?: string };
}
