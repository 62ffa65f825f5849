import type { Messages } from '../../services/messages';

/** Tells that the address typed in the step before has been stored. */
export function showAddressApplied(messages: Messages): Promise<unknown> {
  return messages.toast({
    message: 'Address applied and stored in "Recently Used Addresses."',
    duration: 5000,
    buttons: ['OK'],
  });
}
