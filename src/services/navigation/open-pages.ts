import { FASTEST_ON_PURPOSE } from '../under-finger';

/** What is known of the pages that are open, by their elements. */

/** The `open` call that a page has to answer. */
interface Call {
  result: Promise<unknown>;
  /** Only the first answer counts; one that is a promise makes the call wait for it. */
  answer: (result?: unknown) => void;
}
const calls = new WeakMap<HTMLElement, Call>();
export const names = new WeakMap<HTMLElement, string>();
/** Pages on their way out, which a second tap must not close again, and since when. */
export const leaving = new WeakMap<HTMLElement, number>();

/** Who goes back again after this time means the page that comes, however long the last one slides. */
export const isLeft = (page: HTMLElement): boolean => performance.now() - leaving.get(page)! > FASTEST_ON_PURPOSE;

/** What a closing page's buttons say has been done: a second tap on "Save" must not save twice. */
export function endTaps(page: HTMLElement | undefined): () => void {
  const drop = (event: Event) => event.isTrusted && event.stopPropagation();
  page?.addEventListener('click', drop, true);
  return () => page?.removeEventListener('click', drop, true);
}

export function callOf(page: HTMLElement): Call {
  let call = calls.get(page);
  if (!call) {
    let answer!: Call['answer'];
    const result = new Promise<unknown>((resolve) => (answer = resolve));
    calls.set(page, (call = { result, answer }));
  }
  return call;
}
