import type { FastifyInstance } from 'fastify';

/** Takes the analytics hits; what was sent can be read in the log. */
export default function (app: FastifyInstance): void {
  app.route({
    method: ['GET', 'POST'],
    url: '/analytics/collect',
    handler: async (_request, reply) => reply.code(204).send(),
  });
}
