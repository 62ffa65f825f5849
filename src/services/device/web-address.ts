import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';
import type { Messages } from '../messages';

/** Addresses come from others: one of another kind could run a script or start another application. */
export function isWebAddress(address: string | null | undefined): address is string {
  try {
    return /^https?:$/.test(new URL(address ?? '').protocol);
  } catch {
    return false;
  }
}

/** Opens a document or site beside the application; anything but a web address stays closed. */
export async function openWebAddress(address: string): Promise<void> {
  if (!isWebAddress(address)) return;
  if (Capacitor.isNativePlatform()) await Browser.open({ url: address });
  else window.open(address, '_blank', 'noopener');
}

/**
 * Opens what came well after the tap, a web address or a file that this application has made. A browser may block the
 * new tab by then: the user gets it with another tap, which `ready` asks for.
 */
export async function openLate(address: string, ready: string, messages: Messages): Promise<void> {
  if (Capacitor.isNativePlatform()) await Browser.open({ url: address });
  else if (!openTab(address)) {
    const open = { text: 'Open', handler: () => void openTab(address) };
    const alert = await messages.alert({ message: ready, buttons: [{ text: 'Cancel', role: 'cancel' }, open] });
    await alert.onDidDismiss();
  }
}

/** False when the browser has blocked it, which it doesn't tell with "noopener". */
function openTab(address: string): boolean {
  const tab = window.open('', '_blank');
  if (!tab) return false;
  tab.opener = null;
  tab.location.href = address;
  return true;
}
