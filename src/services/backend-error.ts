/**
 * A failed request. `responseText` holds what the organisation answered; it is empty when no answer came. The message
 * can be shown to users.
 */
export class BackendError extends Error {
  constructor(
    readonly status: number,
    readonly responseText: string,
    options?: ErrorOptions,
  ) {
    const problem = status
      ? `That did not work. Please try again later. (Status ${status})`
      : 'No answer came. Please check your connection and try again.';
    super(problem, options);
  }
}

/** Whether the request may have worked all the same: the organisation itself has not refused it. */
export function isReplyLost(error: unknown): boolean {
  return error instanceof BackendError && (error.status < 400 || error.status === 502 || error.status === 504);
}

/** Whether the user has no right to what was asked for: the same again will be refused, too. */
export function isForbidden(error: unknown): boolean {
  // A limit on requests is reported the same way.
  return error instanceof BackendError && error.status === 403 && !/limit/i.test(error.responseText);
}

/**
 * Why the organisation refused a request, where it says so in plain words and not in records or a web page. Where its
 * refusals are always meant for users, they may also be long and stand in records.
 */
export function reasonGiven(error: unknown, { alwaysForUsers = false } = {}): string | undefined {
  if (!(error instanceof BackendError) || isReplyLost(error)) return undefined;
  const reason = sentenceIn(error.responseText, alwaysForUsers);
  const isPlain = error.status <= 500 && /^[^<[{]{1,300}$/.test(reason ?? '');
  return alwaysForUsers || isPlain ? reason : undefined;
}

/** Where a record can hold its sentence. */
const members = ['response', 'body', 'message', 'errorMessage', 'error'];

function sentenceIn(answer: unknown, inRecords: boolean): string | undefined {
  if (typeof answer === 'string') {
    const text = answer.trim();
    const content = parsed(text);
    if (content && (typeof content === 'string' || typeof content === 'object')) return sentenceIn(content, inRecords);
    return text && !/^[<{[]/.test(text) ? text : undefined;
  }
  if (!inRecords || !answer || typeof answer !== 'object') return undefined;
  const parts = Array.isArray(answer) ? answer : members.map((name) => (answer as Record<string, unknown>)[name]);
  return parts.map((part) => sentenceIn(part, inRecords)).find(Boolean);
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** A failure whose message tells the user more than that it has failed. */
export class ExplainedFailure extends Error {}

/** The language's own errors: nobody throws them on purpose. */
const mistakes = [TypeError, ReferenceError, RangeError, SyntaxError];
/** How browsers say that a page's code did not come. */
const codeNotLoaded = /import/i;
const logged = new WeakSet<Error>();

/**
 * For whoever goes on after a failure: logs what is no failed request, so that a mistake in the program doesn't pass
 * for a bad connection. What runs in `whileLoading`, `orNothing` or a `PagedList` is logged there.
 */
export function logFault(error: unknown): undefined {
  if (error instanceof BackendError || error instanceof ExplainedFailure) return;
  const isMistake = mistakes.some((kind) => error instanceof kind);
  if (error instanceof Error) {
    if (logged.has(error) || (isMistake && codeNotLoaded.test(error.message))) return;
    logged.add(error);
  }
  console[isMistake ? 'error' : 'warn']('Not a failed request:', error);
}
