import type { FastifyInstance } from 'fastify';
import type { Org } from '../org';
import { serveFile, takeUpload } from '../uploads';

/** The largest file that a user may send, and the form around it. */
const BODY_LIMIT = 25 * 2 ** 20 + 2 ** 16;

/** Where files go, past the organisation's own services: without its token, as a form. */
export default function (app: FastifyInstance, org: Org): void {
  app.addContentTypeParser('multipart/form-data', { parseAs: 'buffer' }, (_request, body, done) => done(null, body));

  app.post<{ Params: { key: string }; Body: Buffer }>(
    '/uploads/:key',
    { bodyLimit: BODY_LIMIT, config: { secret: true } },
    async ({ params, body, headers }, reply) => {
      await takeUpload(org, params.key, body, headers['content-type']!);
      const answer = `<?xml version="1.0" encoding="UTF-8"?>\n<PostResponse><Key>${params.key}</Key></PostResponse>`;
      return reply.code(201).type('application/xml').send(answer);
    },
  );

  // The file's name ends the address, as a device names by it what it downloads.
  app.get<{ Params: { id: string } }>('/files/:id/:name', async ({ params }, reply) => {
    const attachment = org.store.get('Attachment', params.id);
    if (!attachment) return reply.callNotFound();
    return serveFile(reply, attachment);
  });
}
