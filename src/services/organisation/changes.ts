import { Injectable, inject } from '@angular/core';
import { BackendError, ExplainedFailure, isReplyLost } from '../backend-error';
import { Messages, takeBack } from '../messages';
import { orNothing } from '../request-time';
import { LoginService } from './login.service';

/** A request can still arrive this long after its connection broke: until then "not there" is no answer. */
export const LATEST_ARRIVAL = 10_000;
/** How long the organisation may need for a request whose reply was lost; the next look comes as much later. */
const SETTLING_TIME = 2000;

/** What a look gives that was refused at last: nobody can tell any more. */
const UNCLEAR = Symbol('unclear');

/** It may have worked: even the look for it has failed. */
export class OutcomeUnknown extends ExplainedFailure {
  constructor(options?: ErrorOptions) {
    super('The connection was lost. This may have worked all the same: please check before you try again.', options);
  }
}

/** The user was asked, and doesn't want to send again what may have worked. */
export class NotRepeated extends OutcomeUnknown {
  override message = 'Nothing more was sent. Please check whether the first try has worked.';
}

/** What users were told of failures. */
const told = new WeakMap<object, string>();

/**
 * What to tell of a change that didn't come through: `failed`, unless there is more to tell, and `unknown` while it may
 * have worked. An alert or toast with this text closes by itself if it has.
 */
export function failureText(error: unknown, failed: string, unknown?: string): string {
  const explained = error instanceof ExplainedFailure ? error.message : failed;
  const text = error instanceof OutcomeUnknown ? (unknown ?? explained) : explained;
  if (error instanceof Error) told.set(error, text);
  return text;
}

/** Whether a look that failed like this can succeed later. One that was refused tells nothing, however often it is tried. */
export function canLookLater(error: unknown): boolean {
  return isReplyLost(error) || (error instanceof BackendError && error.status === 401);
}

/** Whether a change that has failed may still take effect: it was lost, not refused. */
export function mayHaveWorked(error: unknown): boolean {
  return error instanceof OutcomeUnknown || isReplyLost(error);
}

/** For `amend`, where nobody can change any more what has arrived: the user tells whether the new one is wanted too. */
export function orBesides<Reply>(messages: Messages, name: (done: Reply) => string) {
  return async (done: Reply): Promise<Reply | undefined> => {
    const message =
      `We have received your ${name(done)} after all, but without your latest changes. Do you want to send it once` +
      ' more as it is now? If not, please tell your branch what has changed.';
    return (await messages.confirm({ message }, 'Send Again', 'No')) ? undefined : done;
  };
}

interface Change {
  /** What is changed, such as "release 42": one change of it at a time. */
  about: string;
  /** What is to become of it, as JSON can tell it. The same again means a further try; other content, another change. */
  content: unknown;
}

/** Brings what is there into a wanted state: renames, moves, decides, removes. */
export interface Setting<Reply, Before = void> extends Change {
  /** Prepares the request. What fails here has changed nothing. */
  before?: () => Promise<Before>;
  send: (before: Before) => Promise<Reply>;
  /**
   * The reply, if everything is as wanted now; or else undefined. Where it may have been so before, look for a trace of the
   * request itself: one that is still on its way would undo the next change.
   */
  find: () => Promise<Reply | undefined>;
  /** What is refused may be so already, since someone else was quicker: then it counts as done. */
  canBeDoneByOthers?: boolean;
  /** It has worked after all, though the user was told otherwise: has it read anew where it shows. */
  late?: (reply: Reply) => void;
}

/**
 * Counts each time it arrives: a line added, a comment, an order. Where the same can be wanted twice, `content` includes
 * what the user sees of it, or `review` is called when that is shown: who has seen the first wants a second.
 */
export interface Addition<Reply, Before> extends Change {
  /** What may happen twice if it is sent again, such as "your comment was sent". */
  what: string;
  /** Reads what `find` has to compare with. What fails here has changed nothing. */
  before: () => Promise<Before>;
  send: (before: Before) => Promise<Reply>;
  /** Looks for what the request has done; undefined if nothing is there. At the last look it can't arrive any more. */
  find: (before: Before, isLastLook: boolean) => Promise<Reply | undefined>;
  /** It has worked after all, though the user was told otherwise: tells what, and has it read anew where it shows. */
  late: (reply: Reply) => void;
}

/** Makes a new record of what was entered in a form. */
export interface Creation<Reply, Before> extends Addition<Reply, Before> {
  /**
   * What the record is made from: the form's own object, which stays the same while it is open. What it sends again
   * replaces the first, another form's comes besides. For what can become only one record whatever the form, its id.
   */
  form: object | string;
  /**
   * An earlier try has worked, but with other content. Makes of `done` what is wanted now, and gives the reply; undefined
   * if the user wants this besides.
   */
  amend: (done: Reply) => Promise<Reply | undefined>;
}

/** What the three kinds come to. */
interface Step<Reply, Before> {
  about: string;
  content: unknown;
  what?: string;
  form?: object | string;
  before?: () => Promise<Before>;
  send: (before: Before) => Promise<Reply>;
  find: (before: Before, isLastLook: boolean) => Promise<Reply | undefined>;
  late?: (reply: Reply) => void;
  canBeDoneByOthers?: boolean;
  /** An earlier one has worked after all. Gives the reply to this one if that leaves nothing to send. */
  takeIn: (done: Reply, earlier: Doubt, isSameContent: boolean) => Promise<Reply | undefined>;
}

interface Doubt {
  about: string;
  content: string;
  what?: string;
  form?: object | string;
  find: (isLastLook: boolean) => Promise<unknown>;
  /** By the clock that nobody can set. */
  lostAt: number;
  late?: (reply: never) => void;
  isTold?: boolean;
  /** What the page was given, and has told. */
  failure?: unknown;
  /** What the change has done; it fails while only a later look can tell. */
  outcome?: Promise<unknown>;
}

/**
 * Makes changes that must not happen twice. If a reply is lost, it looks for what the request has done. What that
 * doesn't tell stays in doubt, whatever page closes, and is settled before anything more is sent about the same thing.
 * Where even the last look is refused, changes go on, but what would count twice is sent again only if the user wants it.
 */
@Injectable({ providedIn: 'root' })
export class Changes {
  private readonly login = inject(LoginService);
  private readonly messages = inject(Messages);
  private readonly doubts = new Map<string, Doubt>();
  /** Additions of which nobody can tell. */
  private readonly unclear = new Set<Doubt>();
  private readonly turns = new Map<string, Promise<unknown>>();

  /** For what only says how things are to be: twice does no harm. */
  set<Reply, Before = void>(change: Setting<Reply, Before>): Promise<Reply> {
    return this.inTurn({
      ...change,
      // Others may have changed it since.
      takeIn: async (done, earlier, isSameContent) =>
        isSameContent ? orNothing(change.find()) : besides(done, earlier),
    });
  }

  /** For what must not arrive twice. New records that a form makes have `create`. */
  once<Reply, Before>(change: Addition<Reply, Before>): Promise<Reply> {
    return this.inTurn({
      ...change,
      takeIn: async (done, earlier, isSameContent) => (isSameContent ? done : besides(done, earlier)),
    });
  }

  /** For a form that makes a new record, and makes only one. */
  create<Reply, Before>(change: Creation<Reply, Before>): Promise<Reply> {
    const { form, amend } = change;
    return this.inTurn({
      ...change,
      takeIn: async (done, earlier, isSameContent) => {
        const isSameForm = earlier.form === form;
        if (isSameContent && (isSameForm || !earlier.isTold)) return done;
        return isSameForm ? amend(done) : besides(done, earlier);
      },
    });
  }

  private inTurn<Reply, Before>(change: Step<Reply, Before>): Promise<Reply> {
    const { about } = change;
    const reply = (this.turns.get(about) ?? Promise.resolve()).then(() => this.settleAndSend(change));
    const turn = reply.catch(() => undefined);
    this.turns.set(about, turn);
    void turn.then(() => this.turns.get(about) === turn && this.turns.delete(about));
    return reply;
  }

  /** Whether one was reported as failed, or as uncertain, that may have worked. */
  isInDoubt(about: string): boolean {
    return this.doubts.has(about);
  }

  /**
   * For those about to show the user what is there now. If the last change has worked by then, the same again is a new
   * one; if not, a further try.
   */
  async review(about: string): Promise<void> {
    const doubt = this.doubts.get(about);
    const done = doubt && (await orNothing(doubt.find(false)));
    if (done === undefined || this.doubts.get(about) !== doubt) return;
    this.doubts.delete(about);
    this.unclear.delete(doubt!);
  }

  private async settleAndSend<Reply, Before>(change: Step<Reply, Before>): Promise<Reply> {
    const { about, what, before, send, find, form, late } = change;
    const content = JSON.stringify(change.content);
    const earlier = this.doubts.get(about);
    const done = earlier && ((await this.settle(earlier)) as Reply | typeof UNCLEAR | undefined);
    if (earlier && done !== UNCLEAR && done !== undefined) {
      const reply = await change.takeIn(done, earlier, earlier.content === content);
      this.doubts.delete(about);
      if (reply !== undefined) return reply;
    }
    const isAsked = what && (await this.askBeforeRepeating(about, content, form));
    if (done === UNCLEAR) {
      this.doubts.delete(about);
      if (!isAsked) this.correct(earlier!, done);
    }
    const state = (await before?.()) as Before;
    try {
      return await send(state);
    } catch (error) {
      if (!isReplyLost(error)) {
        const done = change.canBeDoneByOthers ? await orNothing(find(state, false)) : undefined;
        if (done === undefined) throw error;
        return done;
      }
      const doubt: Doubt = {
        about,
        content,
        what,
        form,
        find: (isLastLook) => find(state, isLastLook),
        lostAt: performance.now(),
        late,
      };
      this.doubts.set(about, doubt);
      await settlingTime();
      const look = await orNothing(find(state, false).then((found) => ({ found }))); // the user has waited long already
      if (look?.found !== undefined) {
        this.doubts.delete(about);
        return look.found;
      }
      doubt.failure = look ? error : new OutcomeUnknown({ cause: error });
      // Who has chosen not to log in now isn't asked again for this: the next change of it looks.
      if (this.login.isDeclined()) throw doubt.failure;
      void this.settle(doubt).then(
        (done) => !this.turns.has(about) && this.correct(doubt, done), // or else the next one sees to it
        () => undefined, // the next change of it looks again
      );
      throw doubt.failure;
    }
  }

  /** What the doubtful change has done; undefined if it will do nothing any more. */
  private settle(doubt: Doubt): Promise<unknown> {
    return (doubt.outcome ??= this.lookUntilCertain(doubt).then(
      (done) => {
        this.unclear.delete(doubt);
        if (done === undefined && this.doubts.get(doubt.about) === doubt) this.doubts.delete(doubt.about);
        return done;
      },
      (cause) => {
        doubt.outcome = undefined; // the next change looks once more
        if (canLookLater(cause)) throw new OutcomeUnknown({ cause });
        if (doubt.what) this.unclear.add(doubt);
        return UNCLEAR;
      },
    ));
  }

  private async lookUntilCertain({ find, lostAt }: Doubt): Promise<unknown> {
    const isCertain = () => performance.now() >= lostAt + LATEST_ARRIVAL;
    for (;;) {
      if (!isCertain()) await settlingTime();
      const isLastLook = isCertain();
      try {
        const done = await find(isLastLook);
        if (done !== undefined || isLastLook) return done;
      } catch (error) {
        if (isLastLook) throw error;
      }
    }
  }

  /** The user was told that it has failed. */
  private correct(doubt: Doubt, done: unknown): void {
    if (done !== UNCLEAR) return tellLate(doubt, done);
    if (!doubt.what || doubt.failure instanceof OutcomeUnknown) return;
    takeBack(told.get(doubt.failure as Error));
    doubt.failure = new OutcomeUnknown(); // it is told once
    const message = `${mayHaveDone(doubt.what)} Please check before you try again.`;
    void this.messages.toast({ message, duration: 10_000, buttons: ['OK'] });
  }

  /** Whether there was something to ask. */
  private async askBeforeRepeating(about: string, content: string, form: Doubt['form']): Promise<boolean> {
    const earlier = [...this.unclear].find(
      (each) => each.about === about && (each.content === content || (form && each.form === form)),
    );
    if (!earlier) return false;
    const message = `${mayHaveDone(earlier.what!)} If you try again, it may be there twice.`;
    if (!(await this.messages.confirm({ header: 'Try Again?', message }, 'Try Again', 'Cancel')))
      throw new NotRepeated();
    this.unclear.delete(earlier);
    return true;
  }
}

const mayHaveDone = (what: string) => `No answer came when ${what}, so it may have worked all the same.`;

/** The earlier one was another change: this one goes out too. */
function besides(done: unknown, earlier: Doubt): undefined {
  tellLate(earlier, done);
}

function tellLate(doubt: Doubt, done: unknown): void {
  if (done === undefined || doubt.isTold) return;
  doubt.isTold = true;
  takeBack(told.get(doubt.failure as Error));
  doubt.late?.(done as never);
}

export function settlingTime(): Promise<void> {
  return new Promise((passed) => setTimeout(passed, SETTLING_TIME));
}
