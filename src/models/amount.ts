const units: Record<string, string> = { E: 'each', C: 'per hundred', M: 'per thousand' };
const dollars = new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' });

/** In US dollars: 1234.5 is "$1,234.50". What is missing or no number is no text. */
export function formatAmount(amount: number | null | undefined): string {
  return Number.isFinite(Number(amount ?? NaN)) ? dollars.format(amount!) : '';
}

/** Whether a price's text is an amount; else it is a word in its place, such as "TBD", or nothing. */
export function isAmount(price: string): boolean {
  return /\d/.test(price);
}

/** What the unit code of a catalog price stands for; nothing for an unknown one. */
export function priceUnitText(unitCode: string | null | undefined): string {
  return units[unitCode ?? ''] ?? '';
}
