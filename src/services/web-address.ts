import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';

/** Addresses come from others: one of another kind could run a script or start another application. */
export function isWebAddress(address: string | null | undefined): address is string {
  return !!address && URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);
}

/** Opens a document or site beside the application; anything but a web address stays closed. */
export async function openWebAddress(address: string): Promise<void> {
  if (!isWebAddress(address)) return;
  if (Capacitor.isNativePlatform()) await Browser.open({ url: address });
  else window.open(address, '_blank', 'noopener');
}
