import { Injectable, inject, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type { OAuthResult } from '../../models/oauth-result';
import { BackendError } from '../backend-error';
import { EventBus } from '../events';
import { Messages } from '../messages';
import { Settings } from '../settings';
import { LoginDeclined } from './device-login-page';
import { OAuth } from './oauth';

/** Signs the user in and tells the application by "login:…" events. */
@Injectable({ providedIn: 'root' })
export class LoginService {
  private readonly oauth = inject(OAuth);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly settings = inject(Settings);
  private readonly native = Capacitor.isNativePlatform();

  /** Why the login page could not be used, in a browser, where nothing else can sign the user in. */
  readonly problem = signal<unknown>(undefined);

  /** The user has closed the login page, or was refused there, and decides when to log in. */
  readonly isDeclined = signal(false);

  /** Whether the device keeps work that goes out by itself after the next login. Set by the outbox, which loads later. */
  hasWaitingWork = () => false;

  private running?: Promise<void>;
  private offer?: Promise<void>;
  private isLeaving = false;
  /** The user was asked to log in, and has done nothing since. */
  private isAnswered = false;

  constructor() {
    this.events.on('doLogout', () => (this.isLeaving = true));
  }

  get isUnderWay(): boolean {
    return !!(this.running ?? this.offer);
  }

  /** A second call joins a login that is under way: the login page, too, sends the application to the background. */
  async doLogin(isResume: boolean): Promise<void> {
    if (this.isLeaving) return;
    await (this.running ??= this.login(isResume).finally(() => (this.running = undefined)));
  }

  /**
   * For whoever finds that the organisation has ended the session, while the user is at work. Settles once the user has
   * logged in anew, or will not.
   */
  async offerLogin(): Promise<void> {
    if (this.isLeaving || (this.isAnswered && !this.running)) return;
    await (this.running ?? (this.offer ??= this.tellOfEnd().finally(() => this.waitForUser())));
  }

  /** One tap can lead to several requests, one after the other: who has said "Not Now" to the first means them all. */
  private waitForUser(): void {
    this.offer = undefined;
    this.isAnswered = true;
    const goOn = () => (this.isAnswered = false);
    for (const act of ['click', 'keydown']) window.addEventListener(act, goOn, { capture: true, once: true });
  }

  private async tellOfEnd(): Promise<void> {
    // Who takes for lost what is kept enters it again, and has ordered twice.
    const kept = this.hasWaitingWork()
      ? 'What you have submitted for VMI stock or tools is kept and will be sent after the login: don’t enter it again.\n\n'
      : '';
    const losses = this.native
      ? 'Your open pages stay as they are.'
      : `${kept ? 'Anything else that' : 'What'} you have entered here and not saved will be lost.`;
    const header = 'Your session has ended';
    let message = `Please log in again. ${kept}${losses}`;
    while (await this.messages.confirm({ header, message, backdropDismiss: false }, 'Log In', 'Not Now')) {
      // What the user typed until then would be lost, too.
      const couldLeave = await this.messages.whileLoading('Opening the login page…', () => this.leaveForLogin());
      if (couldLeave) return;
      message = new BackendError(0, '').message;
    }
    this.isDeclined.set(true);
  }

  /** Without a connection, a browser would lose the open pages and find no login page: false, and nothing has happened. */
  private async leaveForLogin(): Promise<boolean> {
    try {
      if (!this.native) await this.settings.load();
    } catch {
      return false;
    }
    await this.doLogin(false);
    return true;
  }

  private async login(isResume: boolean): Promise<void> {
    this.problem.set(undefined);
    if (!isResume) this.isDeclined.set(false);
    let session: OAuthResult | undefined;
    try {
      session = (await this.oauth.finishSignIn()) ?? (await this.oauth.resume());
      if (!session && !this.native) session = await this.oauth.signIn();
    } catch (error) {
      if (error instanceof LoginDeclined) this.isDeclined.set(true);
      else if (!this.native) this.problem.set(error);
      if (!this.native) return;
      // A bad connection says nothing about the session: that is tried again, not replaced by a login page.
      if (!this.oauth.isRefusal(error)) {
        this.events.publish('login:failure');
        return;
      }
    }
    if (session) {
      this.isDeclined.set(false);
      this.events.publish(isResume ? 'login:success:resume' : 'login:success', session);
      return;
    }
    // Closing the login page, too, brings the application back to the foreground.
    if (isResume && this.isDeclined()) return;
    await this.signInAnew();
  }

  /** On a device without a session to continue, the user signs in; that is a fresh login, whatever led to it. */
  private async signInAnew(): Promise<void> {
    try {
      this.events.publish('login:success', await this.oauth.signIn());
    } catch (error) {
      this.isDeclined.set(error instanceof LoginDeclined);
      this.events.publish('login:failure');
    }
  }
}
