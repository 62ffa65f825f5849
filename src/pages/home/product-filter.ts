import type { AccountSummary } from '../../models/account-summary';

/** What the list of frequently purchased products is restricted to. */
export interface ProductFilter {
  account?: AccountSummary;
}

/** What the filter page closes with: another filter, none at all, or nothing to change. */
export type FilterAnswer = ProductFilter | 'clear' | undefined;

export function isWholeAccount(account?: AccountSummary): account is AccountSummary {
  return !!account?.accountName && !!account.accountNumberForDisplay;
}
