import type { ValidatorFn } from '@angular/forms';
import { withText } from '../../components/checked-form/checks';
import { ItemQuantityUtil } from '../../models/item-quantity-util';

export const WRONG_ORDER = 'The minimum quantity must be less than or equal to the maximum quantity.';

/** How much of a product should lie there at least or at most, as it was typed or comes from the organisation. */
export type Limit = string | number | null | undefined;

export function readLimit(limit: Limit): number | undefined {
  return ItemQuantityUtil.read(String(limit ?? ''));
}

/** For a field called `name`, which may be empty. */
export function wholeLimit(name: string): ValidatorFn {
  const isWrong = (limit: Limit) => String(limit ?? '').trim() !== '' && readLimit(limit) === undefined;
  return withText(({ value }) => (isWrong(value) ? { quantity: true } : null), `${name} must be a whole number.`);
}
