import type { FastifyContextConfig, FastifyInstance } from 'fastify';
import { shape } from './checks';
import { originOf } from './org';
import type { Apex, Caller, Handler, Org, Shape } from './org';
import type { Row } from './store';

/**
 * An answer as services write it from typed classes: null stands for whatever was never filled, lists included. Texts,
 * too, travel as JSON.
 */
export function written(answer: unknown): string {
  return JSON.stringify(answer ?? null, (_, value: unknown) =>
    value === undefined || (Array.isArray(value) && !value.length) ? null : value,
  );
}

export function apexRoutes(app: FastifyInstance, org: Org): Apex {
  function route<Body>(
    method: 'GET' | 'POST' | 'PUT' | 'DELETE',
    path: string,
    read: (body: unknown, caller: Caller, id: string) => Body,
    handler: Handler<Body>,
    config?: FastifyContextConfig,
  ) {
    app.route<{ Params: { id: string } }>({
      method,
      config,
      url: `/services/apexrest${path}`,
      handler: async (request, reply) => {
        const user = request.user;
        const contact = org.store.get('Contact', user.ContactId) as Row<'Contact'>;
        const body = read(request.body, { org, user }, request.params.id);
        org.store.userId = user.Id;
        const answer = await handler({ org, user, contact, body, origin: originOf(request) });
        return reply.type('application/json').send(written(answer));
      },
    });
  }
  const checked =
    <S extends Shape>(members: S) =>
    (body: unknown, caller: Caller) =>
      shape(members)(body, 'The body', caller);
  return {
    get: (path, handler) => route('GET', path, () => undefined, handler),
    post: (path, members, handler, config) => route('POST', path, checked(members), handler, config),
    put: (path, members, handler) => route('PUT', path, checked(members), handler),
    delete: (path, handler) => route('DELETE', `${path}/:id`, (_body, _caller, id) => id, handler),
  };
}
