import { BackendError } from './backend-client';

/** How long the organisation may need for a request whose reply was lost. */
const SETTLING_TIME = 2000;

/** Whether the request may have worked all the same: the organisation itself has not refused it. */
export function isReplyLost(error: unknown): boolean {
  return error instanceof BackendError && (error.status < 400 || error.status === 502 || error.status === 504);
}

export function settlingTime(): Promise<void> {
  return new Promise((passed) => setTimeout(passed, SETTLING_TIME));
}

/** Sends a change. If its reply is lost, `find` looks for what it has done; without a find it has failed. */
export async function orFindOut<Reply>(
  send: () => Promise<Reply>,
  find: () => Promise<Reply | undefined>,
): Promise<Reply> {
  try {
    return await send();
  } catch (error) {
    if (!isReplyLost(error)) throw error;
    await settlingTime();
    const found = await find().catch(() => undefined);
    if (found === undefined) throw error;
    return found;
  }
}
