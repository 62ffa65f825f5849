import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { OAuthResult } from '../../models/oauth-result';

const KEY = 'session';
type KeptSession = Pick<OAuthResult, 'refreshToken'> & Partial<OAuthResult>;

/**
 * The session across restarts. A device keeps only the refresh token, in the system's keystore;
 * a browser keeps the session for the life of the tab.
 */
@Injectable({ providedIn: 'root' })
export class TokenStore {
  private readonly native = Capacitor.isNativePlatform();

  async read(): Promise<KeptSession | undefined> {
    if (!this.native) {
      const text = sessionStorage.getItem(KEY);
      return text ? JSON.parse(text) : undefined;
    }
    const refreshToken = await (await this.keystore()).SecureStorage.get(KEY);
    return typeof refreshToken === 'string' ? { refreshToken } : undefined;
  }

  async write(session: OAuthResult): Promise<void> {
    if (this.native) await (await this.keystore()).SecureStorage.set(KEY, session.refreshToken);
    else sessionStorage.setItem(KEY, JSON.stringify(session));
  }

  async clear(): Promise<void> {
    if (this.native) await (await this.keystore()).SecureStorage.remove(KEY);
    else sessionStorage.removeItem(KEY);
  }

  /** Within its module: a plugin that a promise gives is asked for its `then`, which never answers. */
  private keystore() {
    return import('@aparajita/capacitor-secure-storage');
  }
}
