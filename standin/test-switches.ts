import { setTimeout as pause } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import { Refusal } from './errors';
import type { Org } from './org';

declare module 'fastify' {
  interface FastifyContextConfig {
    /** Keeps what is sent to a route out of the log. */
    secret?: boolean;
  }
}

interface Fault {
  /** The beginning of an address, or a regular expression found anywhere in it. */
  path: string;
  status?: number;
  body?: unknown;
  /** Milliseconds. A fault that only delays lets the request through afterwards. */
  delay?: number;
  /** After so many requests the fault is gone. */
  times?: number;
  /** Cuts the connection without an answer. */
  drop?: boolean;
}
interface LogEntry {
  method: string;
  path: string;
  body: unknown;
}

/** What browser tests use to provoke failures and to see what was sent. Runs before any other work on a request. */
export function testSwitches(app: FastifyInstance, org: Org): void {
  let faults: (Fault & { pattern?: RegExp })[] = [];
  let log: LogEntry[] = [];

  app.addHook('preHandler', async (request, reply) => {
    const path = request.url;
    if (path.startsWith('/standin/')) return;
    const body = request.routeOptions.config.secret ? 'secret' : request.body;
    log = [...log.slice(-499), { method: request.method, path, body }];

    const fault = faults.find((each) => path.startsWith(each.path) || each.pattern?.test(path));
    if (!fault) return;
    if (fault.times && --fault.times === 0) faults = faults.filter((each) => each !== fault);
    if (fault.delay) await pause(fault.delay);
    if (fault.drop) {
      reply.hijack();
      request.raw.socket.destroy();
    } else if (fault.status || fault.body !== undefined) {
      const body = fault.body ?? [{ errorCode: 'FAULT', message: 'A test asked for this failure' }];
      await reply
        .code(fault.status ?? 200)
        .type('application/json')
        .send(JSON.stringify(body));
    }
  });

  app.post<{ Body: Fault | undefined }>('/standin/faults', async ({ body }, reply) => {
    if (typeof body?.path !== 'string') throw new Refusal(400, 'INVALID_INPUT', 'path must be a string');
    faults.push({ ...body, pattern: pattern(body.path) });
    return reply.code(204).send();
  });
  app.delete('/standin/faults', async (_request, reply) => {
    faults = [];
    return reply.code(204).send();
  });
  app.post('/standin/expire-tokens', async (_request, reply) => {
    org.logins.expireAccessTokens();
    return reply.code(204).send();
  });
  app.get('/standin/log', async () => log);
  app.post('/standin/reset', async (_request, reply) => {
    faults = [];
    log = [];
    org.reset();
    return reply.code(204).send();
  });
}

function pattern(text: string): RegExp | undefined {
  try {
    return new RegExp(text);
  } catch {
    return undefined;
  }
}
