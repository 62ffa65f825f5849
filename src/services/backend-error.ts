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

/** Why the organisation refused a request, where it says so in plain words and not in records or a web page. */
export function reasonGiven(error: unknown): string | undefined {
  if (!(error instanceof BackendError) || error.status < 400 || error.status > 500) return undefined;
  const text = error.responseText.trim().replace(/^"(.*)"$/s, '$1');
  return /^[^<[{]{1,300}$/s.test(text) ? text : undefined;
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
