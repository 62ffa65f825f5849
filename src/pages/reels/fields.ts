import { NumberUtil } from '../../models/number-util';
import { StringUtil } from '../../models/string-util';
import type { ReelKind, WireReelField } from '../builder/reel-records';

/** What was entered, by the names of the controls. */
export type Values = Readonly<Record<string, string | boolean | null>>;

const { cleanFieldName, lowercaseEquals: isSame, titleCase } = StringUtil;
const LONGEST_TEXT = 255;

export const controlOf = (field: WireReelField) => cleanFieldName(field.Name);
/** The number that a definition may hold as a text, too. */
export function limitOf(limit?: number | string): number | undefined {
  const number = NumberUtil.parseNumber(String(limit ?? ''));
  return Number.isNaN(number) ? undefined : number;
}

/** The whole numbers to choose from; none where a limit is missing. */
export function numbersBetween(least?: number | string, most?: number | string): number[] {
  const [from = Infinity, to = 0] = [least, most].map(limitOf);
  return Array.from({ length: Math.max(0, to - from + 1) }, (_, at) => from + at);
}

/** The controls that hold nothing yet, or what was stored in them. */
export function valuesOf(fields: readonly WireReelField[], stored?: Values | null, nothing: '' | null = null): Values {
  return Object.fromEntries(fields.map(controlOf).map((name) => [name, stored?.[name] ?? nothing]));
}

/**
 * The controls whose values are missing or wrong. Of several fields with one control, the first rules in a parallel
 * reel, and the last in a single one.
 */
export function problemsIn(fields: readonly WireReelField[], values: Values, kind: ReelKind): string[] {
  const ruling = new Map(
    (kind === 'parallel' ? fields.toReversed() : fields).map((field) => [controlOf(field), field]),
  );
  return [...ruling].filter(([name, field]) => !isRight(field, values[name], kind)).map(([name]) => name);
}

function isRight(field: WireReelField, value: Values[string] | undefined, kind: ReelKind): boolean {
  if ((value ?? '') === '') return !field.Required;
  if (typeof value !== 'string') return true;
  if (value.length > (longestText(field, kind) ?? Infinity)) return false;
  const minimum = isSame(field.InputType, 'Number') ? limitOf(field.Minimum) : undefined;
  return minimum === undefined || Number(value) >= minimum;
}

function longestText({ Type, MaxLength }: WireReelField, kind: ReelKind): number | undefined {
  const limits = [Type === 'textarea' ? LONGEST_TEXT : undefined, kind === 'single' ? limitOf(MaxLength) : undefined];
  const set = limits.filter(StringUtil.isDefined);
  return set.length ? Math.min(...set) : undefined;
}

/** A field for a number brings up the device's keys for numbers. */
export function inputTypeOf({ Type, InputType }: WireReelField, kind: ReelKind): string {
  const type = InputType?.trim().toLowerCase() || 'text';
  return type === 'number' && kind === 'single' && Type === 'Text' ? 'tel' : type;
}

export function labelOf(field: WireReelField, kind: ReelKind): string {
  const { Name, Type, UnitOfMeasurement: unit, Required } = field;
  if (kind === 'parallel') {
    if (Type === 'Color') return titleCase(field.Voltage || Name);
    return titleCase(!Required ? `${Name} (Optional)` : unit ? `${Name} (in ${unit})` : Name);
  }
  const label = Required || isSame(Type, 'Checkbox') ? nameWithUnit(field) : `${Name} (Optional)`;
  return unit && ['Select', 'Text', 'textarea'].includes(Type) ? label : titleCase(label);
}

/** "Run Length (in feet)" */
export function nameWithUnit({ Name, UnitOfMeasurement: unit }: WireReelField): string {
  return unit ? `${titleCase(Name)} (in ${unit.toLowerCase()})` : Name;
}
