import { BackendError } from './backend-error';
import { orNothing } from './request-time';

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
    const found = await orNothing(find()); // the user has waited for the lost reply already
    if (found === undefined) throw error;
    return found;
  }
}

interface Creation<T> {
  /** What is to be created: the same text means a further try. */
  what: string;
  /** All that is like it, the oldest first. */
  find: () => Promise<T[]>;
  /** What `find` would give now, where that is known. */
  known?: T[];
  create: () => Promise<T>;
}

/**
 * Creates something once, however often the user tries while replies get lost: before a further try it looks whether
 * the last one has worked after all.
 */
export class CreatesOnce<T> {
  private inDoubt?: { what: string; count: number };

  async create({ what, find, known, create }: Creation<T>): Promise<T> {
    const doubt = this.inDoubt?.what === what ? this.inDoubt : undefined;
    const isKnown = !!doubt && !!known && known.length > doubt.count; // then the user wants another one
    const isSecondTry = !!doubt && !isKnown;
    const count = isSecondTry ? doubt.count : (known ?? (await find())).length;
    const findNew = async () => (await find()).at(count);
    let created = isSecondTry ? await findNew() : undefined;
    if (created === undefined) {
      this.inDoubt = { what, count };
      created = await orFindOut(create, findNew);
    }
    this.inDoubt = undefined;
    return created;
  }
}

/**
 * Sends changes that must not be made twice, as `orFindOut` does. After a failure, the next one is looked for before it
 * is sent: the user may just be trying again.
 */
export function sentOnce() {
  let isInDoubt = false;
  return async <Reply>(send: () => Promise<Reply>, find: () => Promise<Reply | undefined>): Promise<Reply> => {
    const found = isInDoubt ? await find() : undefined;
    isInDoubt = true;
    const reply = found ?? (await orFindOut(send, find));
    isInDoubt = false;
    return reply;
  };
}
