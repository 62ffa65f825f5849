import { BackendError } from './backend-error';

/** Whether the request may have worked all the same: the organisation itself has not refused it. */
export function isReplyLost(error: unknown): boolean {
  return error instanceof BackendError && (error.status < 400 || error.status === 502 || error.status === 504);
}
