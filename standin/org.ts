import type { FastifyContextConfig, FastifyRequest } from 'fastify';
import type { Logins } from './auth';
import type { Row, Store } from './store';

/** What every feature works on. `store` and `logins` are new after a reset: read them from here at each request. */
export interface Org {
  store: Store;
  logins: Logins;
  /** Declares the organisation's own services, under /services/apexrest. */
  apex: Apex;
  /** Puts everything back as it was at the start. */
  reset(): void;
}

export interface Caller {
  org: Org;
  user: Row<'User'>;
}
/** Returns the checked value, or refuses it, naming the member that held it. */
export type Check<T> = (value: unknown, name: string, caller: Caller) => T;
export type Shape = Record<string, Check<unknown>>;
export type Checked<S extends Shape> = { [Name in keyof S]: ReturnType<S[Name]> };

export interface Call<Body> extends Caller {
  body: Body;
  /** The user's Contact. */
  contact: Row<'Contact'>;
  /** The address under which the client reached this server. */
  origin: string;
}
export type Handler<Body> = (call: Call<Body>) => unknown;

export interface Apex {
  get(path: string, handler: Handler<undefined>): void;
  /** `members` says what the body must hold; any other body is refused before the handler runs. */
  post<S extends Shape>(path: string, members: S, handler: Handler<Checked<S>>, config?: FastifyContextConfig): void;
  put<S extends Shape>(path: string, members: S, handler: Handler<Checked<S>>): void;
  /** The handler gets what the address ends with. */
  delete(path: string, handler: Handler<string>): void;
}

/** The address under which the caller reached this server. */
export function originOf(request: FastifyRequest): string {
  return `${request.protocol}://${request.host}`;
}
