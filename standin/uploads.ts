import { randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { FastifyReply } from 'fastify';
import { Refusal } from './errors';
import type { Org } from './org';
import type { Row, Store } from './store';

interface Upload {
  parameters: Record<string, string>;
  /** In bytes, where the client has announced it. */
  size?: number;
  take: (file: Row<'Attachment'>) => void;
}
const open = new WeakMap<Store, Map<string, Upload>>();

/** An address that takes one file, for the record that it belongs to. Its form begins with the parameters. */
export function offerUpload({ store }: Org, origin: string, upload: Pick<Upload, 'size' | 'take'>) {
  const key = randomUUID();
  const parameters = { key, success_action_status: '201', policy: Buffer.from(key).toString('base64') };
  if (!open.has(store)) open.set(store, new Map());
  open.get(store)!.set(key, { ...upload, parameters });
  return { formUrl: `${origin}/uploads/${key}`, parameters };
}

/** Takes a form that was sent to such an address. The address is used up, even when the form is refused. */
export async function takeUpload({ store }: Org, key: string, body: Buffer, contentType: string): Promise<void> {
  const upload = open.get(store)?.get(key);
  if (!upload) throw new Refusal(403, 'ACCESS_DENIED', 'This upload address is not valid any more');
  open.get(store)!.delete(key);
  const form = await new Response(new Uint8Array(body), { headers: { 'content-type': contentType } }).formData();
  const fields: [string, FormDataEntryValue][] = [];
  form.forEach((value, name) => fields.push([name, value]));
  const [name, file] = fields.pop() ?? [];
  if (name !== 'file' || !(file instanceof File)) throw new Refusal(400, 'INVALID_FORM', 'The file must come last');
  const offered = Object.entries(upload.parameters);
  // By name they come from a device that has lost their order.
  if (![offered, offered.toSorted()].some((order) => JSON.stringify(order) === JSON.stringify(fields)))
    throw new Refusal(403, 'ACCESS_DENIED', 'The form must begin with the fields that came with its address');
  if (upload.size !== undefined && upload.size !== file.size)
    throw new Refusal(400, 'WRONG_SIZE', `The file has ${file.size} bytes in place of ${upload.size}`);
  const attachment = store.insert('Attachment', {
    Name: file.name,
    ContentType: file.type || 'application/octet-stream',
    ParentId: key,
    Body: Buffer.from(await file.arrayBuffer()).toString('base64'),
  });
  upload.take(attachment);
}

/** What a browser can show without running anything in it. */
const HARMLESS = /^(image\/(png|jpeg|gif|webp)|application\/pdf|text\/plain)\b/;

/** Users choose these files: whatever else one is, a browser saves it instead of opening it beside the app. */
export async function serveFile(reply: FastifyReply, { File, Body, ContentType }: Row<'Attachment'>) {
  reply.type(ContentType).header('x-content-type-options', 'nosniff');
  if (!HARMLESS.test(ContentType))
    reply.headers({ 'content-disposition': 'attachment', 'content-security-policy': 'sandbox' });
  return reply.send(File ? await readFile(join(import.meta.dirname, File)) : Buffer.from(Body ?? '', 'base64'));
}
