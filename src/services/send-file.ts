import { BackendError } from './backend-error';
import { fetchInTime, requestTime } from './request-time';

/** For a large file over a bad connection. */
const UPLOAD_TIME = 15 * 60_000;

/** Where a file goes, and the fields that the form begins with, in their order. */
export interface UploadForm {
  formUrl: string;
  parameters?: Record<string, string>;
}

/** Sends a file to the address that the organisation gave for it, past the organisation itself and without its token. */
export async function sendFile({ formUrl, parameters }: UploadForm, file: File): Promise<void> {
  const form = new FormData();
  for (const [name, value] of Object.entries(parameters ?? {})) form.append(name, value);
  form.append('file', file);
  let reply: Response;
  let text: string;
  try {
    reply = await fetchInTime(formUrl, { method: 'POST', body: form }, requestTime(UPLOAD_TIME), webFetch());
    text = await reply.text();
  } catch (cause) {
    throw new BackendError(0, '', { cause });
  }
  if (!reply.ok || !isEmptyOrJson(text)) throw new BackendError(reply.status, text);
}

/** Anything else is no answer to an upload: a network's own login page, for one. */
function isEmptyOrJson(text: string): boolean {
  try {
    return !text || JSON.parse(text) !== undefined;
  } catch {
    return false;
  }
}

/** The web view's own `fetch`. What takes its place on a device would carry the whole file as text, and stall. */
function webFetch(): typeof fetch {
  const { CapacitorWebFetch = fetch } = window as { CapacitorWebFetch?: typeof fetch };
  return CapacitorWebFetch.bind(window);
}
