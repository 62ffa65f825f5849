import { createHash, randomBytes } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import { Refusal } from './errors';

/** The connected application's key. The client's settings file holds the same text. */
export const STANDIN_CONSUMER_KEY =
  'Tarnwick_Electric_Supply_Portal_Local_Organisation_Consumer_Key_0123456789_abcdefghij';
export const DEVICE_CALLBACK = 'zuvportal:///mobilesdk/detect/oauth/done';
export const ORGANISATION_ID = '00D5e000000ZuvEEAS';

const ACCESS_TOKEN_LIFE = 2 * 60 * 60_000;
const CODE_LIFE = 10 * 60_000;

interface Grant {
  userId: string;
  redirectUri: string;
  challenge: string;
  expires: number;
}

/** Who is signed in, and by what: passwords, login cookies, codes and tokens. */
export class Logins {
  private readonly passwords = new Map<string, string>();
  private readonly cookies = new Map<string, string>();
  private readonly grants = new Map<string, Grant>();
  private readonly refreshTokens = new Map<string, string>();
  private readonly accessTokens = new Map<string, { refreshToken: string; expires: number }>();

  setPassword(userId: string, password: string): void {
    this.passwords.set(userId, password);
  }

  passwordFits(userId: string | undefined, password: string): boolean {
    return userId !== undefined && this.passwords.get(userId) === password;
  }

  openBrowserSession(userId: string): string {
    const cookie = secret();
    this.cookies.set(cookie, userId);
    return cookie;
  }

  browserUser(cookie: string | undefined): string | undefined {
    return cookie === undefined ? undefined : this.cookies.get(cookie);
  }

  closeBrowserSession(cookie: string | undefined): void {
    if (cookie !== undefined) this.cookies.delete(cookie);
  }

  issueCode(userId: string, redirectUri: string, challenge: string): string {
    const code = secret();
    this.grants.set(code, { userId, redirectUri, challenge, expires: Date.now() + CODE_LIFE });
    return code;
  }

  /** A code buys tokens once, for the page it was issued to and for whoever knows the verifier. */
  redeemCode(code: string, redirectUri: string, verifier: string) {
    const grant = this.grants.get(code);
    this.grants.delete(code);
    if (!grant || grant.expires < Date.now()) throw new Error('expired authorization code');
    if (grant.redirectUri !== redirectUri) throw new Error('redirect_uri does not match');
    if (grant.challenge !== createHash('sha256').update(verifier).digest('base64url'))
      throw new Error('invalid code verifier');
    const refreshToken = secret();
    this.refreshTokens.set(refreshToken, grant.userId);
    return this.issueAccessToken(refreshToken);
  }

  refresh(refreshToken: string) {
    if (!this.refreshTokens.has(refreshToken)) throw new Error('expired access/refresh token');
    return this.issueAccessToken(refreshToken);
  }

  revoke(token: string): void {
    this.refreshTokens.delete(token);
    this.accessTokens.delete(token);
  }

  expireAccessTokens(): void {
    this.accessTokens.clear();
  }

  /** Everybody has to log in anew. */
  endSessions(): void {
    this.cookies.clear();
    this.refreshTokens.clear();
    this.accessTokens.clear();
  }

  /** The user behind an Authorization header. */
  bearer(header: string | undefined): string {
    const access = this.accessTokens.get(header?.replace(/^Bearer /i, '') ?? '');
    const userId = access && this.refreshTokens.get(access.refreshToken);
    if (!userId || access.expires < Date.now()) {
      throw new Refusal(401, 'INVALID_SESSION_ID', 'Session expired or invalid');
    }
    return userId;
  }

  private issueAccessToken(refreshToken: string) {
    const accessToken = `${ORGANISATION_ID}!${secret()}`;
    this.accessTokens.set(accessToken, { refreshToken, expires: Date.now() + ACCESS_TOKEN_LIFE });
    return { accessToken, refreshToken, userId: this.refreshTokens.get(refreshToken) as string };
  }
}

/** What the organisation's own pages know a browser by. */
export function sessionCookie(request: FastifyRequest): string | undefined {
  return /(?:^|; )sid=([^;]+)/.exec(request.headers.cookie ?? '')?.[1];
}

const secret = () => randomBytes(32).toString('base64url');
