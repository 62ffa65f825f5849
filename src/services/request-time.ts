import { logFault } from './backend-error';

/** An ordinary request that has no answer by then is given up: it may hold up the whole screen. */
export const REQUEST_TIME = 30_000;
/** For what carries much, or what should not be tried again lightly: uploads, documents, orders. */
export const LONG_REQUEST_TIME = 120_000;
/** The longest wait for something that the user can do without. */
const LONGEST_EXTRA = 15_000;

const timeouts = (time: number) => ({ connectTimeout: time, readTimeout: time });
/** For requests past the web view: without it a device waits ten minutes, or for ever. */
export const deviceTimeout = timeouts(REQUEST_TIME);
export const longDeviceTimeout = timeouts(LONG_REQUEST_TIME);

export const requestTime = (time = REQUEST_TIME): AbortSignal => AbortSignal.timeout(time);

/** `fetch` that ends with the signal on a device too: there, what sends a request with a body knows no signals. */
export function fetchInTime(
  address: string | URL,
  init: RequestInit = {},
  signal = requestTime(),
  send = fetch,
): Promise<Response> {
  return Promise.race([send(address, { ...init, signal }), endOf(signal)]);
}

/** For an answer that the user can do without: undefined if it fails or takes too long. */
export function orNothing<T>(answer: Promise<T>): Promise<T | undefined> {
  return Promise.race([answer.catch(logFault), endOf(requestTime(LONGEST_EXTRA)).catch(() => undefined)]);
}

function endOf(signal: AbortSignal): Promise<never> {
  return new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason), { once: true }));
}
