import type { FastifyContextConfig, FastifyInstance } from 'fastify';
import { shape, type Caller, type Checked, type Shape } from './checks';
import { originOf, type Org } from './org';
import type { Row } from './store';

export interface Call<Body> extends Caller {
  body: Body;
  /** The user's Contact. */
  contact: Row<'Contact'>;
  /** The address under which the client reached this server. */
  origin: string;
}
type Handler<Body> = (call: Call<Body>) => unknown;

export interface Apex {
  get(path: string, handler: Handler<undefined>): void;
  /** `members` says what the body must hold; any other body is refused before the handler runs. */
  post<S extends Shape>(path: string, members: S, handler: Handler<Checked<S>>, config?: FastifyContextConfig): void;
  put<S extends Shape>(path: string, members: S, handler: Handler<Checked<S>>): void;
  /** The handler gets what the address ends with. */
  delete(path: string, handler: Handler<string>): void;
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
        // Texts, too, travel as JSON.
        return reply.type('application/json').send(JSON.stringify(answer ?? null));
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
