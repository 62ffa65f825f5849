import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';

/** The user has closed the login page, or refused there. */
export class LoginDeclined extends Error {}

/** The system takes the old page away in its own time; a new one must not come before. */
const REMOVAL_TIME = 1000;

/**
 * The login page on a device, in the system's own browser. Its answer opens the application: perhaps after the user had
 * closed the page, and perhaps anew, where the system had ended the application meanwhile.
 */
@Injectable({ providedIn: 'root' })
export class DeviceLoginPage {
  /** What the page has answered last, perhaps to an earlier question. */
  answer?: URL;
  private leave: (isClosed: boolean) => void = () => undefined;

  constructor() {
    if (!Capacitor.isNativePlatform()) return;
    void App.addListener('appUrlOpen', ({ url }) => {
      this.answer = new URL(url);
      this.leave(false);
    });
    void Browser.addListener('browserFinished', () => this.leave(true));
    // Who opens the application by its icon, such as after a look at the mail, finds no login page there any more.
    if (Capacitor.getPlatform() !== 'android') return;
    void App.addListener('resume', () => {
      const { leave } = this;
      setTimeout(() => leave(false), REMOVAL_TIME);
    });
  }

  /** Shows the page until it is gone, which may be without an answer; fails when the user closes it. */
  async open(url: string): Promise<void> {
    // One may be left: iOS can end the web view alone and start it anew below the page. There is no room for a second.
    await this.close();
    await new Promise<void>((resolve, reject) => {
      this.leave = (isClosed) => (isClosed ? reject(new LoginDeclined('The login page was closed')) : resolve());
      Browser.open({ url }).catch(reject);
    });
    await this.close();
  }

  /** Android has closed it, and could take this for the wish to see it again. */
  private async close(): Promise<void> {
    if (Capacitor.getPlatform() !== 'ios') return;
    const removed = new Promise((over) => setTimeout(over, REMOVAL_TIME));
    await Promise.race([Browser.close().catch(() => undefined), removed]);
  }
}
