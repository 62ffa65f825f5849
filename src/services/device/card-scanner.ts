import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

export interface ScannedCard {
  cardNumber: string;
  /** 1 to 12. */
  expiryMonth: number;
  expiryYear: number;
  cvv: string;
  cardholderName: string;
}

interface CardScannerPlugin {
  canScan(): Promise<{ available: boolean }>;
  /** Fails when the user cancels. */
  scan(options: Record<string, boolean>): Promise<ScannedCard>;
}

const PLUGIN = 'CardScanner';
const plugin = registerPlugin<CardScannerPlugin>(PLUGIN);

/**
 * Reads a card with the device's camera, where the installed app was built with a card scanner: a native
 * plugin of this name that answers the two calls above. A browser has none.
 */
@Injectable({ providedIn: 'root' })
export class CardScanner {
  async canScan(): Promise<boolean> {
    if (!Capacitor.isNativePlatform() || !Capacitor.isPluginAvailable(PLUGIN)) return false;
    return (await plugin.canScan().catch(() => undefined))?.available === true;
  }

  scan(): Promise<ScannedCard> {
    return plugin.scan({
      requireExpiry: true,
      scanExpiry: true,
      requireCVV: true,
      requireCardholderName: true,
      requirePostalCode: false,
      suppressManualEntry: true,
      hideLogo: true,
    });
  }
}
