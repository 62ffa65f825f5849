import type { FastifyRequest } from 'fastify';
import type { Apex } from './apex';
import type { Logins } from './auth';
import type { Store } from './store';

/** What every feature works on. `store` and `logins` are new after a reset: read them from here at each request. */
export interface Org {
  store: Store;
  logins: Logins;
  /** Declares the organisation's own services, under /services/apexrest. */
  apex: Apex;
  /** Puts everything back as it was at the start. */
  reset(): void;
}

/** The address under which the caller reached this server. */
export function originOf(request: FastifyRequest): string {
  return `${request.protocol}://${request.host}`;
}
