import { Capacitor } from '@capacitor/core';

/**
 * What the organisation answered to a request with a body, which an installed app sends past the web view. There
 * Capacitor reads the JSON and writes it anew; on Android it takes the quotes off a text, but leaves what they escaped,
 * and on iOS it gives its own complaint for an empty reply.
 */
export function soundText(received: string, headers?: Headers): string {
  if (headers?.get('content-length') === '0') return '';
  if (Capacitor.getPlatform() !== 'android' || !received.startsWith('"')) return received;
  try {
    const inner: string = JSON.parse(received);
    const text = inner.startsWith('"') ? inner : `"${inner}"`;
    JSON.parse(text);
    return text;
  } catch {
    return received; // not JSON, though it came under that name
  }
}
