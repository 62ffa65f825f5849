import { JsonUtil } from './json-util';

const sameText = (a: string, b: string): boolean => a.toLowerCase().localeCompare(b.toLowerCase()) === 0;

export class StringUtil {
  static isNotBlank(value: unknown): value is string {
    return typeof value === 'string' && value.trim() !== '';
  }

  static isBlank(value: unknown): boolean {
    return !value || (typeof value === 'string' && value.trim() === '');
  }

  static isDefined<T>(value: T): value is NonNullable<T> {
    return value !== null && value !== undefined;
  }

  /** Two blank texts are never equal. */
  static lowercaseEquals(a: unknown, b: unknown): boolean {
    return StringUtil.isNotBlank(a) && StringUtil.isNotBlank(b) && sameText(a, b);
  }

  static lowercaseEqualsTrim(a: unknown, b: unknown): boolean {
    return StringUtil.isNotBlank(a) && StringUtil.isNotBlank(b) && sameText(a.trim(), b.trim());
  }

  static lowercaseContains(a: unknown, b: unknown): boolean {
    return StringUtil.isNotBlank(a) && StringUtil.isNotBlank(b) && a.toLowerCase().includes(b.toLowerCase());
  }

  static lowercaseContainsTrim(a: unknown, b: unknown): boolean {
    return StringUtil.isNotBlank(b) && StringUtil.lowercaseContains(a, b.trim());
  }

  /** What a screen shows for a value that may be missing. */
  static formatValueDisplay<T>(value: T): NonNullable<T> | '--' {
    return StringUtil.isDefined(value) && String(value).trim() !== '' ? value : '--';
  }

  /** "run NAME" is "Run Name". */
  static titleCase(text: string): string {
    return text.toLowerCase().replace(/(^|[\s(])[^\s(]/g, (start) => start.toUpperCase());
  }

  static removeWhiteSpace(text: string): string {
    return text.replace(/\s/g, '');
  }

  /** Makes the name of a form control from the label or name of a backend field. */
  static cleanFieldName(text: string): string {
    return JsonUtil.removeIllegalJsonCharacters(text);
  }

  static setColorBlockBackground(hex: string): string {
    return `#${hex}`;
  }
}
