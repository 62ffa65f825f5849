import { StringUtil } from './string-util';

const suffixes = [
  ['t', 1e12],
  ['b', 1e9],
  ['m', 1e6],
  ['k', 1e3],
] as const;

export class NumberUtil {
  /** A short text for a badge: 1250 with one decimal is "1.3k". */
  static abbreviateNumber(value: number, decimals: number): string {
    const index = suffixes.findIndex(([, size]) => size <= value);
    if (index < 0) return String(value);
    const [suffix, size] = suffixes[index];
    const factor = 10 ** decimals;
    const short = Math.round((value * factor) / size) / factor;
    return short === 1000 && index > 0 ? `1${suffixes[index - 1][0]}` : `${short}${suffix}`;
  }

  /** The number that a text begins with; undefined also for 0. */
  static parseFloat(value: unknown): number | undefined {
    return value ? Number.parseFloat(String(value)) || undefined : undefined;
  }

  /** Reads the digits alone: signs, points and separators are dropped, so "-12.5" is 125. */
  static parseNumber(text: unknown): number | undefined {
    return StringUtil.isNotBlank(text) ? Number.parseInt(text.replace(/\D/g, ''), 10) : undefined;
  }

  static isDefined<T>(value: T): value is NonNullable<T> {
    return StringUtil.isDefined(value);
  }

  /** Whether `parseNumber` finds a number in it; "12.5" counts. */
  static isInteger(value: unknown): boolean {
    return StringUtil.isDefined(value) && Number.isInteger(NumberUtil.parseNumber(String(value)));
  }
}
