import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { logFault } from '../backend-error';

/** What nobody else may read: in the system's keystore on a device, and for the life of the tab in a browser. */
@Injectable({ providedIn: 'root' })
export class SecretStore {
  async read<Secret>(name: string): Promise<Secret | undefined> {
    const { storage } = await this.open();
    try {
      const text = await storage.getItem(name);
      return text ? JSON.parse(text) : undefined;
    } catch (error) {
      return logFault(error); // such as on a new phone, which has the old one's data without its keys
    }
  }

  async write(name: string, secret: object): Promise<void> {
    const { storage } = await this.open();
    await storage.setItem(name, JSON.stringify(secret));
  }

  async remove(name: string): Promise<void> {
    const { storage } = await this.open();
    await storage.removeItem(name);
  }

  /** Gives an object around it: a plugin that a promise gives is asked for its `then`, which never answers. */
  private async open() {
    if (!Capacitor.isNativePlatform()) return { storage: sessionStorage };
    const { SecureStorage } = await import('@aparajita/capacitor-secure-storage');
    return { storage: SecureStorage };
  }
}
