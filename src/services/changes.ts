import { Injectable } from '@angular/core';
import { isReplyLost, settlingTime } from './lost-reply';
import { orNothing } from './request-time';

/** A request can still arrive this long after its connection broke: until then "not there" is no answer. */
const LATEST_ARRIVAL = 10_000;

/** It may have worked: even the look for it has failed. The message can be shown to users. */
export class OutcomeUnknown extends Error {
  constructor(options?: ErrorOptions) {
    super('The connection was lost. This may have worked all the same: please check before you try again.', options);
  }
}

export interface Change<Reply, Before = void> {
  /** What is changed, such as "release 42": one change of it at a time. */
  about: string;
  /** What is to become of it. The same content again means a further try; other content is another change. */
  content?: unknown;
  /** Reads what `find` has to compare with, just before sending. */
  before?: () => Promise<Before>;
  send: (before: Before) => Promise<Reply>;
  /** Looks for what the request has done; undefined if nothing is there. */
  find: (before: Before) => Promise<Reply | undefined>;
}

interface Doubt {
  content: string;
  find: () => Promise<unknown>;
  lostAt: number;
}

/**
 * Makes changes that must not happen twice. If a reply is lost, it looks for what the request has done. What that
 * doesn't tell stays in doubt, whatever page closes, and is settled before anything more is sent about the same thing.
 */
@Injectable({ providedIn: 'root' })
export class Changes {
  private readonly doubts = new Map<string, Doubt>();
  private readonly turns = new Map<string, Promise<unknown>>();

  make<Reply, Before = void>(change: Change<Reply, Before>): Promise<Reply> {
    const { about } = change;
    const reply = (this.turns.get(about) ?? Promise.resolve()).then(() => this.settleAndSend(change));
    const turn = reply.catch(() => undefined);
    this.turns.set(about, turn);
    void turn.then(() => this.turns.get(about) === turn && this.turns.delete(about));
    return reply;
  }

  isInDoubt(about: string): boolean {
    return this.doubts.has(about);
  }

  /** For those who have shown the user what has become of it: the same again is a new change then. */
  forget(about: string): void {
    this.doubts.delete(about);
  }

  private async settleAndSend<Reply, Before>(change: Change<Reply, Before>): Promise<Reply> {
    const { about, before, send, find } = change;
    const content = JSON.stringify(change.content) ?? '';
    const doubt = this.doubts.get(about);
    if (doubt) {
      const done = await this.settle(about, doubt);
      if (done !== undefined && doubt.content === content) return done as Reply;
    }
    const state = (await before?.()) as Before;
    try {
      return await send(state);
    } catch (error) {
      if (!isReplyLost(error)) throw error;
      const look = () => find(state);
      this.doubts.set(about, { content, find: look, lostAt: Date.now() });
      await settlingTime();
      const isThere = await orNothing(look().then((found) => ({ found }))); // the user has waited long already
      if (!isThere) throw new OutcomeUnknown({ cause: error });
      if (isThere.found === undefined) throw error;
      this.doubts.delete(about);
      return isThere.found;
    }
  }

  /** What the doubtful change has done; undefined if it will do nothing any more. */
  private async settle(about: string, { find, lostAt }: Doubt): Promise<unknown> {
    const look = () =>
      find().catch((cause) => {
        throw new OutcomeUnknown({ cause });
      });
    let done = await look();
    const rest = lostAt + LATEST_ARRIVAL - Date.now();
    if (done === undefined && rest > 0) {
      await new Promise((arrived) => setTimeout(arrived, rest));
      done = await look();
    }
    this.doubts.delete(about);
    return done;
  }
}
