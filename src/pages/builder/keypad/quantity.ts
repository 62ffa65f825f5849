/** Eight digits. */
const HIGHEST = 99_999_999;

export const withDigit = (quantity: number, digit: number) => {
  const longer = quantity * 10 + digit;
  return longer > HIGHEST ? quantity : longer;
};
export const withoutDigit = (quantity: number) => Math.floor(quantity / 10);
export const stepped = (quantity: number, step: number) => Math.min(HIGHEST, Math.max(0, quantity + step));

/** What is wrong with a quantity, if anything; a product may be sold from a minimum on, and in multiples. */
export function quantityProblem(quantity: number, minimum?: number, multiple?: number): string {
  const rule = minimum && multiple ? `a minimum of ${minimum} and in multiples of ${multiple}.` : '';
  if (!quantity) return rule ? `Enter a value greater than 0, ${rule}` : 'Enter a value greater than 0.';
  const isSold = !minimum || !multiple || (quantity >= minimum && (quantity - minimum) % multiple === 0);
  return isSold ? '' : `Enter ${rule}`;
}
