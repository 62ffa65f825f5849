import { Injectable, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Browser } from '@capacitor/browser';
import { Capacitor } from '@capacitor/core';
import type { TokenEndpointResponse } from 'oauth4webapi';
import type { OAuthResult } from '../../models/oauth-result';
import { logFault } from '../backend-error';
import { fetchInTime } from '../request-time';
import { Settings } from '../settings';
import { TokenStore } from './token-store';

/** What a running sign-in must remember while the browser is at the login page. */
interface PendingSignIn {
  verifier: string;
  state: string;
}
const PENDING_KEY = 'sign-in';
const LONGEST_WAIT = 30_000;

/** Signs in at the organisation by the authorization code flow with PKCE, and keeps the session's tokens. */
@Injectable({ providedIn: 'root' })
export class OAuth {
  private readonly settings = inject(Settings);
  private readonly tokens = inject(TokenStore);
  private readonly native = Capacitor.isNativePlatform();
  private signedOut = false;

  /** Continues a session without asking the user; nothing when there is none to continue. */
  async resume(): Promise<OAuthResult | undefined> {
    const known = await this.tokens.read().catch(logFault);
    if (!known) return undefined;
    // A browser tab keeps its access token; a device keeps the refresh token alone.
    return known.accessToken ? (known as OAuthResult) : this.refresh(known.refreshToken);
  }

  /** Leads the user through the login page. In a browser this leaves the application and does not return. */
  async signIn(): Promise<OAuthResult> {
    if (this.native) return this.signInOnDevice();
    this.leave(await this.authorizeAddress());
    return new Promise((_, reject) => setTimeout(reject, LONGEST_WAIT, new Error('The login page did not open')));
  }

  /** Finishes a sign-in that comes back from the login page; nothing when the address holds none. */
  async finishSignIn(address = new URL(location.href)): Promise<OAuthResult | undefined> {
    const pending = sessionStorage.getItem(PENDING_KEY);
    if (!pending || !(address.searchParams.has('code') || address.searchParams.has('error'))) return undefined;
    sessionStorage.removeItem(PENDING_KEY);
    if (!this.native) history.replaceState(null, '', address.pathname);
    return this.exchange(address, JSON.parse(pending));
  }

  /** A renewal comes late in a session: by then the connection or, after a new release, the library may be gone. */
  async preload(): Promise<void> {
    await import('oauth4webapi');
  }

  async refresh(refreshToken: string): Promise<OAuthResult> {
    const { oauth, server, client, options } = await this.protocol();
    const response = await oauth.refreshTokenGrantRequest(server, client, oauth.None(), refreshToken, options);
    try {
      return await this.keep(await oauth.processRefreshTokenResponse(server, client, response), refreshToken);
    } catch (error) {
      if (this.isRefusal(error)) await this.tokens.clear();
      throw error;
    }
  }

  /** Whether a failed renewal is the organisation's final no, and not a lost connection. */
  isRefusal(error: unknown): boolean {
    return error instanceof Error && 'error' in error && error.error === 'invalid_grant';
  }

  /** Ends the session here and at the organisation; in a browser the login page follows. */
  async signOut(refreshToken: string | undefined): Promise<void> {
    this.signedOut = true;
    await this.tokens.clear();
    if (refreshToken) {
      const { oauth, server, client, options } = await this.protocol();
      // Without a connection the token lives on at the organisation, but no longer on this device.
      await oauth.revocationRequest(server, client, oauth.None(), refreshToken, options).catch(() => undefined);
    }
    if (this.native) {
      location.reload();
      return;
    }
    const back = encodeURIComponent(this.settings.current.loginCallbackUrl);
    this.leave(`${this.settings.current.loginBaseUrl}/secur/logout.jsp?retUrl=${back}`);
  }

  /** Back from there, a browser may show this page as it was left: waiting, or with the data of the user who left. */
  private leave(address: string): void {
    window.addEventListener('pageshow', ({ persisted }) => persisted && location.reload());
    location.assign(address);
  }

  private async signInOnDevice(): Promise<OAuthResult> {
    const callback = this.settings.current.deviceLoginCallbackUrl;
    const loginPage = await this.authorizeAddress();
    const returned = new Promise<URL>((resolve, reject) => {
      const listeners = [
        App.addListener('appUrlOpen', ({ url }) => {
          if (!url.startsWith(callback)) return;
          done();
          resolve(new URL(url));
        }),
        Browser.addListener('browserFinished', () => {
          done();
          reject(new Error('The login page was closed'));
        }),
      ];
      const done = () => listeners.forEach((listener) => void listener.then((handle) => handle.remove()));
    });
    await Browser.open({ url: loginPage });
    const answer = await returned;
    await Browser.close().catch(() => undefined); // Android closes the page by itself
    const result = await this.finishSignIn(answer);
    if (!result) throw new Error('The login page gave no answer');
    return result;
  }

  private async authorizeAddress(): Promise<string> {
    const { oauth, server, client } = await this.protocol();
    const pending: PendingSignIn = { verifier: oauth.generateRandomCodeVerifier(), state: oauth.generateRandomState() };
    sessionStorage.setItem(PENDING_KEY, JSON.stringify(pending));
    const address = new URL(server.authorization_endpoint);
    address.search = new URLSearchParams({
      response_type: 'code',
      client_id: client.client_id,
      redirect_uri: this.callback,
      scope: 'web api refresh_token visualforce',
      state: pending.state,
      code_challenge: await oauth.calculatePKCECodeChallenge(pending.verifier),
      code_challenge_method: 'S256',
      // The device's browser may still hold the session of a user who has logged out of the app.
      ...(this.native ? { prompt: 'login' } : {}),
    }).toString();
    return address.href;
  }

  private async exchange(address: URL, pending: PendingSignIn): Promise<OAuthResult> {
    const { oauth, server, client, options } = await this.protocol();
    const parameters = oauth.validateAuthResponse(server, client, address, pending.state);
    const response = await oauth.authorizationCodeGrantRequest(
      server,
      client,
      oauth.None(),
      parameters,
      this.callback,
      pending.verifier,
      options,
    );
    return this.keep(await oauth.processAuthorizationCodeResponse(server, client, response));
  }

  private async keep(reply: TokenEndpointResponse, earlierRefreshToken = ''): Promise<OAuthResult> {
    const result: OAuthResult = {
      accessToken: reply.access_token,
      instanceURL: String(reply['instance_url']),
      refreshToken: reply.refresh_token ?? earlierRefreshToken,
      // The identity address ends in the organisation's and the user's id.
      userId: String(reply['id']).split('/').pop() ?? '',
    };
    if (!this.signedOut) await this.tokens.write(result); // a renewal may end after the logout
    return result;
  }

  private get callback(): string {
    const { loginCallbackUrl, deviceLoginCallbackUrl } = this.settings.current;
    return this.native ? deviceLoginCallbackUrl : loginCallbackUrl;
  }

  /** The sign-in protocol's library, loaded when first needed, with the two parties of this installation. */
  private async protocol() {
    const oauth = await import('oauth4webapi');
    const { loginBaseUrl, consumerKey, deviceConsumerKey } = this.settings.current;
    const { origin, hostname } = new URL(loginBaseUrl);
    const services = `${loginBaseUrl}/services/oauth2`;
    return {
      oauth,
      server: {
        issuer: origin,
        authorization_endpoint: `${services}/authorize`,
        token_endpoint: `${services}/token`,
        revocation_endpoint: `${services}/revoke`,
      },
      client: { client_id: this.native ? deviceConsumerKey : consumerKey },
      // Plain http is for an organisation on this very machine only.
      options: {
        [oauth.allowInsecureRequests]: ['localhost', '127.0.0.1'].includes(hostname),
        [oauth.customFetch]: (address: string, init: RequestInit) => fetchInTime(address, init),
      },
    };
  }
}
