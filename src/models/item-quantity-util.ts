export class ItemQuantityUtil {
  /** Products are sold from a minimum on, and above it in whole multiples. */
  static orderQuantityValid(quantity: number, minimum?: number | null, multiple?: number | null): boolean {
    if (!(quantity >= 1)) return false;
    return !minimum || !multiple || (quantity >= minimum && (quantity - minimum) % multiple === 0);
  }
}
