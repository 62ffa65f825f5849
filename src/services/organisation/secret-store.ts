import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { logFault } from '../backend-error';

/** What nobody else may read: in the system's keystore on a device, and for the life of the tab in a browser. */
@Injectable({ providedIn: 'root' })
export class SecretStore {
  /** What the keystore didn't take holds until the application ends: nobody is kept out for that. */
  private readonly unkept = new Map<string, object>();

  async read<Secret>(name: string): Promise<Secret | undefined> {
    if (this.unkept.has(name)) return this.unkept.get(name) as Secret;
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
    try {
      await storage.setItem(name, JSON.stringify(secret));
      this.unkept.delete(name);
    } catch (error) {
      if (!Capacitor.isNativePlatform()) throw error; // the login page ends the application there
      this.unkept.set(name, secret);
      logFault(error);
    }
  }

  async remove(name: string): Promise<void> {
    this.unkept.delete(name);
    const { storage } = await this.open();
    try {
      await storage.removeItem(name);
    } catch (error) {
      logFault(error);
    }
  }

  /** Gives an object around it: a plugin that a promise gives is asked for its `then`, which never answers. */
  private async open() {
    if (!Capacitor.isNativePlatform()) return { storage: sessionStorage };
    const { SecureStorage } = await import('@aparajita/capacitor-secure-storage');
    return { storage: SecureStorage };
  }
}
