import type { FastifyInstance } from 'fastify';

/** Tells the client that it really reaches the internet. */
export default function (app: FastifyInstance): void {
  app.get('/probe', async (_request, reply) => reply.header('cache-control', 'no-store').send('ok'));
}
