import { TestBed } from '@angular/core/testing';
import { BackendError } from '../backend-error';
import { Messages } from '../messages';
import { Changes, OutcomeUnknown } from './changes';

let stored: string[];
let changes: Changes;
/** Why nobody can look for what a request has done. */
let noLook: Error | undefined;
let toldLate: string[];
/** What the user was told or asked, and answers. */
let said: string[];
let wantsAgain: boolean;
const lost = new BackendError(0, '');
const refused = new BackendError(500, 'Attempt to de-reference a null object');

/** Adds a text to what is stored; the reply comes, gets lost, or gets lost before the request arrives. */
function add(text: string, how: 'replied' | 'lost' | 'late' | 'refused' = 'replied') {
  const answer = changes.once({
    about: 'texts',
    content: text,
    what: `your text ${text} was sent`,
    before: async () => stored.length,
    send: async () => {
      if (how === 'refused') throw new BackendError(400, 'no');
      if (how === 'late') setTimeout(() => stored.push(text), 5000);
      else stored.push(text);
      if (how !== 'replied') throw lost;
      return text;
    },
    find: async (count) => {
      if (noLook) throw noLook;
      return stored[count];
    },
    late: () => toldLate.push(text),
  });
  return answer.catch((error: unknown) => error);
}
const after = async <T>(answer: Promise<T>): Promise<T> => {
  await vi.runAllTimersAsync();
  return answer;
};

beforeEach(() => {
  vi.useFakeTimers();
  [stored, toldLate, said, wantsAgain, noLook] = [[], [], [], false, undefined];
  const toast = async ({ message }: { message: string }) => void said.push(message);
  const confirm = async ({ message }: { message: string }) => {
    said.push(message);
    return wantsAgain;
  };
  TestBed.configureTestingModule({ providers: [{ provide: Messages, useValue: { toast, confirm } }] });
  changes = TestBed.inject(Changes);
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
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe(lost);
  expect(await after(add(next))).toBe(next);
  expect([stored, toldLate]).toEqual([expected, told]);
});

it('waits no longer for a late request though the clock was set back', async () => {
  await vi.advanceTimersByTimeAsync(1000);
  const first = add('a', 'late');
  await vi.advanceTimersByTimeAsync(2000);
  await first;
  vi.setSystemTime(Date.now() - 3600_000);
  const next = add('b');
  await vi.advanceTimersByTimeAsync(12_000);
  expect(stored).toEqual(['a', 'b']);
  await next;
});

describe('a form', () => {
  const first = {};
  /** Orders from a form; the request arrives five seconds after its connection has broken. */
  const order = (form: object, content: string, amend = async (done: string) => `${done}, changed to ${content}`) =>
    changes
      .create({
        about: 'order',
        content,
        what: 'your order was sent',
        form,
        amend,
        before: async () => stored.length,
        send: async () => {
          setTimeout(() => stored.push(content), 5000);
          throw lost;
        },
        find: async (count) => {
          if (noLook) throw noLook;
          return stored[count];
        },
        late: (reply) => toldLate.push(reply),
      })
      .catch((error: Error) => error);

  it.each([
    ['the same form, as a change of the first', first, '3 reels', '2 reels, changed to 3 reels', ['2 reels']],
    ['the same form, unchanged', first, '2 reels', '2 reels', ['2 reels']],
    ['a form opened anew for a further try', {}, '2 reels', '2 reels', ['2 reels']],
    ['another form, for another thing', {}, '1 box', lost, ['2 reels', '1 box']],
  ])('that was sent and arrives late is followed by %s', async (_, form, content, reply, sent) => {
    void order(first, '2 reels');
    await vi.advanceTimersByTimeAsync(2000);
    expect(await after(order(form, content))).toBe(reply);
    expect(stored).toEqual(sent);
    expect(toldLate).toEqual(content === '1 box' ? sent : []);
  });

  it('can be wanted besides what has arrived, and again where the user knows of the first', async () => {
    await after(order(first, '2 reels'));
    void order(first, '3 reels', async () => undefined as never);
    await vi.runAllTimersAsync();
    void order({}, '3 reels');
    await vi.runAllTimersAsync();
    expect(stored).toEqual(['2 reels', '3 reels', '3 reels']);
  });

  it('asks before it makes a second one, where nobody can tell of the first', async () => {
    noLook = refused;
    await after(order(first, '2 reels'));
    expect(await after(order(first, '3 reels'))).toBeInstanceOf(OutcomeUnknown);
    await after(order({}, '1 box'));
    expect(stored).toEqual(['2 reels', '1 box']);
    expect(said).toEqual([expect.stringContaining('when your order was sent')]);
  });

  it('keeps its place while what it has made cannot be changed', async () => {
    await after(order(first, '2 reels'));
    const refuse = async () => Promise.reject(new BackendError(400, 'no'));
    expect(await after(order(first, '3 reels', refuse))).toMatchObject({ status: 400 });
    expect(await after(order(first, '3 reels'))).toBe('2 reels, changed to 3 reels');
  });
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
  await vi.advanceTimersByTimeAsync(2000 + seconds * 1000);
  await changes.review('texts');
  expect(await after(add('a'))).toBe('a');
  expect(stored).toEqual(expected);
});

it('sends nothing more while only a later look can tell what has happened', async () => {
  noLook = lost;
  expect(await after(add('a', 'lost'))).toBeInstanceOf(OutcomeUnknown);
  expect(await after(add('a'))).toBeInstanceOf(OutcomeUnknown);
  expect(await after(add('b'))).toBeInstanceOf(OutcomeUnknown);
  expect(changes.isInDoubt('texts')).toBe(true);
  noLook = undefined;
  expect(await after(add('a'))).toBe('a');
  expect([stored, said]).toEqual([['a'], []]);
});

describe('where the organisation refuses to tell what has happened', () => {
  const question = expect.stringMatching(/your text a was sent, .* may be there twice/);

  beforeEach(async () => {
    noLook = refused;
    expect(await after(add('a', 'lost'))).toBeInstanceOf(OutcomeUnknown);
  });

  it('sends the same again only if the user wants it, and asks once', async () => {
    expect(await after(add('a'))).toBeInstanceOf(OutcomeUnknown);
    expect([stored, said]).toEqual([['a'], [question]]);
    wantsAgain = true;
    expect(await after(add('a'))).toBe('a');
    expect(await after(add('a'))).toBe('a');
    expect([stored, said]).toEqual([
      ['a', 'a', 'a'],
      [question, question],
    ]);
  });

  it('sends something else, and still asks before it repeats the first', async () => {
    expect(await after(add('b'))).toBe('b');
    expect(said).toEqual([]);
    expect(await after(add('a'))).toBeInstanceOf(OutcomeUnknown);
    expect([stored, said]).toEqual([['a', 'b'], [question]]);
  });

  it('lets pass what does no harm twice', async () => {
    const clear = () =>
      changes.set({
        about: 'texts',
        content: 'none',
        send: async () => {
          stored = [];
          if (noLook) throw lost;
        },
        find: async () => Promise.reject(refused),
      });
    await after(clear().catch(() => undefined));
    noLook = undefined;
    await after(clear());
    expect([stored, said]).toEqual([[], []]);
  });

  it.each([
    ['for the same again', false, ['a']],
    ['for a new one once the user has seen the first', true, ['a', 'a']],
  ])('takes what a later look tells %s', async (_, isSeen, expected) => {
    noLook = undefined;
    if (isSeen) await changes.review('texts');
    expect(await after(add('a'))).toBe('a');
    expect([stored, said]).toEqual([expected, []]);
  });
});

it.each([0, 20_000])('tells once that what was called a failure may have worked (%i ms later)', async (pause) => {
  const first = add('a', 'late');
  await vi.advanceTimersByTimeAsync(2000);
  expect(await first).toBe(lost);
  noLook = refused;
  await vi.advanceTimersByTimeAsync(pause);
  expect(await after(add('b'))).toBe('b');
  expect(said).toEqual([expect.stringMatching(/your text a was sent, .* Please check/)]);
});

it('has no doubt of a refusal, and sends two quick ones one after the other', async () => {
  expect(await after(add('a', 'refused'))).toMatchObject({ status: 400 });
  expect(await after(Promise.all([add('b', 'lost'), add('b')]))).toEqual(['b', 'b']);
  expect(stored).toEqual(['b', 'b']);
});

it.each([
  ['sends it once more if a colleague has changed it since', 'theirs', ['mine', 'theirs', 'mine']],
  ['leaves it there', 'mine', ['mine', 'mine']],
])('sets what had arrived late, and is wanted again: %s', async (_, since, expected) => {
  let isLost = true;
  const rename = () =>
    changes.set({
      about: 'name',
      content: 'mine',
      send: async () => {
        if (isLost) setTimeout(() => stored.push('mine'), 5000);
        if (isLost) throw lost;
        stored.push('mine');
        return 'mine';
      },
      find: async () => (stored.at(-1) === 'mine' ? 'mine' : undefined),
    });
  await after(rename().catch(() => undefined));
  stored.push(since);
  isLost = false;
  expect(await after(rename())).toBe('mine');
  expect(stored).toEqual(expected);
});
