import { StringUtil } from '../../../models/string-util';

export type CreditCardType = 'Amex' | 'Disc' | 'MC' | 'Visa';

const discoverPrefixes = [
  [601100, 601109],
  [601120, 601149],
  [601174, 601174],
  [601177, 601179],
  [601186, 601199],
  [644000, 659999],
];

/** Judged by its length and first digits alone. */
export function inferCardType(number: string): CreditCardType | undefined {
  if (/^3[47].{13}$/.test(number)) return 'Amex';
  if (number.length !== 16) return undefined;
  const prefix = Number(number.slice(0, 6));
  const within = (first: number, last: number) => first <= prefix && prefix <= last;
  if (discoverPrefixes.some(([first, last]) => within(first, last))) return 'Disc';
  if (within(510000, 559999) || within(222100, 272099)) return 'MC';
  return number.startsWith('4') ? 'Visa' : undefined;
}

export function isSecurityCodeValid(code: string, type: CreditCardType | undefined): boolean {
  return StringUtil.isNotBlank(code) && !!type && code.length === (type === 'Amex' ? 4 : 3);
}

/** "03/2027" or "03/27" as "2027-03"; nothing for any other text. */
export function readExpiration(text: string): string | undefined {
  const [, month, year] = /^(0?[1-9]|1[0-2])\/?(20[1-4]\d|\d\d)$/.exec(text.replace(/\s/g, '')) ?? [];
  return month && `${year.length === 2 ? `20${year}` : year}-${month.padStart(2, '0')}`;
}

/** What is wrong with the date typed; nothing when the card is good for this month. */
export function expirationProblem(text: string, today = new Date()): string | undefined {
  if (StringUtil.isBlank(text)) return 'Please enter an expiration date.';
  const thisMonth = `${today.getFullYear()}-${String(today.getMonth() + 1).padStart(2, '0')}`;
  const expiration = readExpiration(text);
  return expiration && expiration >= thisMonth ? undefined : 'Please enter a valid expiration date.';
}

/** "2027-03" as "0327", the way the payment gateway reads it. */
export function gatewayExpiration(expiration: string): string {
  return expiration.slice(5) + expiration.slice(2, 4);
}

/** The token that the payment gateway left in the address where its form ended. */
export function tokenOf({ status, url }: { status: number; url: string }): string {
  const token = status === 200 && url ? decodeURIComponent(url).split('token-id=')[1] : '';
  if (!token) throw new Error('The payment gateway gave no token');
  return token;
}
