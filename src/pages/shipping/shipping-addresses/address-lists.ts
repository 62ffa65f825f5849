import { Address } from '../../../models/address';
import type { AddressType, KnownAddress, SavedRecentlyUsedAddressesResult } from '../shipping-requests';

/**
 * The addresses to choose from. The order's current shipping address stands first in its list, chosen; for a
 * billing address it has a row of its own and leaves the lists.
 */
export function listAddresses(
  reply: SavedRecentlyUsedAddressesResult,
  type: AddressType,
  current: Address | null | undefined,
) {
  const id = current?.checkoutAddressId;
  const isCurrent = (record: KnownAddress) => !!id && record.Id === id;
  const others = (records: KnownAddress[] = []) =>
    records.filter((record) => !isCurrent(record)).map((record) => new Address(record));
  const saved = others(reply.savedAddresses);
  const account = others(reply.accountAddresses);

  const home = reply.savedAddresses?.some(isCurrent) ? saved : reply.accountAddresses?.some(isCurrent) ? account : [];
  const selected = type === 'Shipping' && (home === saved || home === account) ? current! : undefined;
  if (selected) home.unshift(selected);
  return { saved, account, recentlyUsed: (reply.recentlyUsed ?? []).map((record) => new Address(record)), selected };
}
