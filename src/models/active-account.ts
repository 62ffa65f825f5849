import type { Account, GeneralData } from './general-data';

/** The account that the user acts for: the one last chosen, or the best of the visible ones. */
export function resolveActiveAccount(data?: GeneralData, accounts?: readonly Account[] | null): Account | undefined {
  const visible = (accounts ?? []).filter((account) => !account.Hide_On_Portal__c);
  if (!visible.length) return undefined;
  const stored = data?.activeAccount;
  if (stored && stored.Account_Name__c !== 'Not Logged In' && !stored.Hide_On_Portal__c) return stored;
  return visible.find((account) => account.Account_Type__c === 'Shop') ?? visible[0];
}
