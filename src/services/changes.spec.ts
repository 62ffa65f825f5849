/*
 * Runs `Changes` against a pretend backend, an array of stored texts, under fake timers, so that
 * waits of many seconds pass at once. `add` makes one change and picks how its request ends;
 * `after` runs the timers out and then hands over the outcome. Failures come back as values,
 * because `add` catches them, so a test compares an error like a reply. Each test gets an empty
 * array and a new `Changes`, so no doubt carries over.
 */
import { BackendError } from './backend-error';
import { Changes, OutcomeUnknown } from './changes';

let stored: string[];
let changes: Changes;
let isOffline: boolean;
let toldLate: string[];
/**
 * One shared instance, so that a test can tell by identity that the caller got this very error and
 * not a wrapper.
 */
const lost = new BackendError(0, '');

/** Adds a text to what is stored; the reply comes, gets lost, or gets lost before the request arrives. */
function add(text: string, how: 'replied' | 'lost' | 'late' | 'refused' = 'replied') {
  const answer = changes.make({
    about: 'texts',
    content: text,
    // The count before sending is the index at which the new text will lie. With one 'a' stored,
    // `find` looks at stored[1] and does not take the earlier 'a' for this one.
    before: async () => stored.length,
    send: async () => {
      if (how === 'refused') throw new BackendError(400, 'no');
      if (how === 'late') setTimeout(() => stored.push(text), 5000);
      else stored.push(text);
      if (how !== 'replied') throw lost;
      return text;
    },
    find: async (count) => {
      if (isOffline) throw lost;
      return stored[count];
    },
    late: () => toldLate.push(text),
  });
  return answer.catch((error: unknown) => error);
}
const after = async <T>(answer: Promise<T>): Promise<T> => {
  // The timers have to run before the wait: on a fake clock, an answer that depends on a delay
  // would not settle by itself.
  await vi.runAllTimersAsync();
  return answer;
};

beforeEach(() => {
  vi.useFakeTimers();
  [stored, changes, isOffline, toldLate] = [[], new Changes(), false, []];
});
afterEach(() => vi.useRealTimers());

it('finds what a request has done whose reply was lost', async () => {
  expect(await after(add('a', 'lost'))).toBe('a');
  expect(await after(add('a'))).toBe('a'); // no longer in doubt: this is another one
  expect(stored).toEqual(['a', 'a']);
});

it.each([
  ['the same again, which is sent once', 'a', ['a'], []],
  ['something else, which is sent too', 'b', ['a', 'b'], ['a']],
])('lets a late request arrive before %s', async (_, next, expected, told) => {
  const first = add('a', 'late');
  // At 2 seconds the first look is over and has found nothing; the text lands only at 5, within
  // the 10 seconds that `settle` allows for.
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe(lost);
  expect(await after(add(next))).toBe(next);
  expect([stored, toldLate]).toEqual([expected, told]);
});

it('sends no second order in place of the first one', async () => {
  const order = (content: string) =>
    changes
      .make({
        about: 'order',
        content,
        send: async () => {
          setTimeout(() => stored.push(content), 5000);
          throw lost;
        },
        find: async () => stored[0],
        isWantedOnce: true,
      })
      .catch((error: Error) => error);
  void order('2 reels');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await after(order('3 reels'))).toMatchObject({ message: expect.stringContaining('without your latest') });
  expect(stored).toEqual(['2 reels']);
});

it('tells of a late one without being asked, and gives its reply to a further try', async () => {
  const first = add('a', 'late');
  await after(first);
  expect(toldLate).toEqual(['a']);
  expect(await after(add('a'))).toBe('a');
  expect(stored).toEqual(['a']);
  expect(changes.isInDoubt('texts')).toBe(false);
});

it.each([
  ['a new one once the user has seen the first', 3, ['a', 'a']],
  ['a further try while there was nothing to see', 1, ['a']],
])('takes the same again for %s', async (_, seconds, expected) => {
  void add('a', 'late');
  // With 3 the clock stands at 5000, when the late text lands; with 1 it stands at 3000 and
  // nothing is stored yet.
  await vi.advanceTimersByTimeAsync(2000 + seconds * 1000);
  await changes.review('texts');
  expect(await after(add('a'))).toBe('a');
  expect(stored).toEqual(expected);
});

it('sends nothing more while nobody can tell what has happened', async () => {
  isOffline = true;
  expect(await after(add('a', 'lost'))).toBeInstanceOf(OutcomeUnknown);
  // The doubt left by the first try is looked into before anything is sent. That look fails too,
  // so this text never reaches `send`.
  expect(await after(add('a'))).toBeInstanceOf(OutcomeUnknown);
  expect(changes.isInDoubt('texts')).toBe(true);
  isOffline = false;
  // The look kept from the first try still has the count 0, finds stored[0] and returns it as the
  // reply, so 'a' is stored once.
  expect(await after(add('a'))).toBe('a');
  expect(stored).toEqual(['a']);
});

it('has no doubt of a refusal, and sends two quick ones one after the other', async () => {
  expect(await after(add('a', 'refused'))).toMatchObject({ status: 400 });
  // Both are made in the same tick, but the second waits for its turn and counts only then: it
  // gets 1, not 0, and so cannot mistake the first 'b' for its own.
  expect(await after(Promise.all([add('b', 'lost'), add('b')]))).toEqual(['b', 'b']);
  expect(stored).toEqual(['b', 'b']);
});
