const MOST_DIGITS = 13;
/** 1,000 and what other countries and spreadsheets make of it. */
const GROUPED = /^\d{1,3}(?:([ ,'’\u00a0\u2009\u202f])\d{3})(?:\1\d{3})*$/;

export class ItemQuantityUtil {
  static readonly NOT_WHOLE = 'The quantity must be a whole number.';

  /**
   * The quantity that somebody typed, pasted or scanned; undefined for all that is no whole number. A part of a text is
   * never taken for the whole: "1.000" may mean one piece or a thousand.
   */
  static read(typed: string): number | undefined {
    const text = typed.trim();
    const digits = GROUPED.test(text) ? text.replace(/\D/g, '') : text;
    return /^\d+$/.test(digits) && digits.length <= MOST_DIGITS ? Number(digits) : undefined;
  }

  /** Products are sold from a minimum on, and above it in whole multiples. */
  static orderQuantityValid(quantity: number, minimum?: number | null, multiple?: number | null): boolean {
    if (!(quantity >= 1)) return false;
    return !minimum || !multiple || (quantity >= minimum && (quantity - minimum) % multiple === 0);
  }

  /** What is wrong with a quantity, NaN being an unreadable one, in the words for the user; nothing if it can be ordered. */
  static problem(typed: unknown, minimum?: number | null, multiple?: number | null): string | undefined {
    const quantity = Number(typed ?? 0);
    if (Number.isNaN(quantity)) return ItemQuantityUtil.NOT_WHOLE;
    if (!quantity) return 'Please enter a quantity greater than zero.';
    if (ItemQuantityUtil.orderQuantityValid(quantity, minimum, multiple)) return undefined;
    return `Product must be purchased in multiples of ${multiple || 1} at a minimum quantity of ${minimum || 1}`;
  }

  /** The stricter rule for an item on its way into the cart: a missing minimum or multiple counts as 1. */
  static canBeAdded(quantity: number, minimum?: number | null, multiple?: number | null): boolean {
    const isStep = (quantity - (minimum || 1)) % (multiple || 1) === 0;
    return isStep && ItemQuantityUtil.orderQuantityValid(quantity, minimum, multiple);
  }

  /** Tells the user how a product is sold. */
  static orderRule(minimum?: number | null, multiple?: number | null): string {
    return `Order in multiples of ${multiple || 1} with a minimum of ${minimum || 1}`;
  }
}
