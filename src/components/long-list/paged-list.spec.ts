import { BackendError } from '../../services/backend-error';
import { FilteredList } from './filtered-list';
import type { Place, RowsPage } from './paged-list';

interface Filter {
  sortDir?: string;
  text?: string;
  account?: object;
}

/** The requests under way, to be answered in any order. */
let asked: { from: Place; filter: Filter; answer(page: string | RowsPage<string>): Promise<void> }[];
/**
 * The timer fires after the waiting promise callbacks have run, so by then the list has taken in
 * its reply.
 */
const settled = () => new Promise<void>((resolve) => setTimeout(resolve));

/** A list of letters, each with the number of its edition; a text stands for a page of them, "!" for a failure. */
function open(first?: () => Filter | Promise<Filter>, clearsSorting = false) {
  asked = [];
  const list = new FilteredList(
    (from, filter: Filter) =>
      new Promise<string[] | RowsPage<string>>((resolve, reject) => {
        // An empty text gives a page without rows: splitting it yields one empty string, which the
        // filter removes.
        const answer = (page: string | RowsPage<string>) => {
          if (page === '!') reject(new BackendError(0, ''));
          else resolve(typeof page === 'string' ? page.split(' ').filter(Boolean) : page);
          return settled();
        };
        asked.push({ from, filter, answer });
      }),
    { none: { sortDir: 'DESC' }, first, clearsSorting },
    (row) => row[0],
  );
  void list.begin();
  return list;
}
const pages = () => asked.map(({ from }) => from.page);

// The columns are the name, the replies in order, the rows shown, the final state and the pages
// asked for. With "a", "!", "b" and an empty page, the failure leaves the place at page 2, so the
// pages are 1, 2, 2, 3.
it.each<[string, (string | RowsPage<string>)[], string, string, number[]]>([
  ['goes on to an empty page', ['a b', 'c', ''], 'a b c', 'idle', [1, 2, 3]],
  [
    'goes on to its known length',
    [
      { rows: ['a', 'b'], total: 3 },
      { rows: ['c'], total: 3 },
    ],
    'a b c',
    'idle',
    [1, 2],
  ],
  ['ends where a page says so', [{ rows: ['a'], isLast: true }], 'a', 'idle', [1]],
  ['goes on after an empty page that is not the last', [{ rows: [], isLast: false }, 'a', ''], 'a', 'idle', [1, 2, 3]],
  ['asks again for a page that failed', ['a', '!', 'b', ''], 'a b', 'idle', [1, 2, 2, 3]],
  ['asks again for a first page that failed', ['!', 'a', ''], 'a', 'idle', [1, 1, 2]],
  ['shows a row once that comes twice, as it is by now', ['a1 b1', 'b2 c1', ''], 'a1 b2 c1', 'idle', [1, 2, 3]],
  ['tells a failed further page from a failed list', ['a', '!'], 'a', 'failed more', [1, 2]],
])('%s', async (_, replies, rows, state, askedPages) => {
  const list = open();
  for (const [at, reply] of replies.entries()) {
    // `open` has sent the first request already. The call is not awaited, since it ends only once
    // the reply below is given.
    if (at) void list.loadMore();
    await asked[at].answer(reply);
  }
  // After a failure this call would send a request that nobody answers.
  if (state === 'idle') await list.loadMore(); // the list has ended: nothing more is asked for
  expect([list.rows().join(' '), list.state(), pages()]).toEqual([rows, state, askedPages]);
});

it('asks a list that never tells its end again each time, for the page after the empty one', async () => {
  const list = open();
  await asked[0].answer({ rows: ['a'], isEndless: true });
  for (const at of [1, 2]) {
    void list.loadMore();
    await asked[at].answer({ rows: [], isEndless: true });
  }
  expect([list.rows(), list.isComplete(), list.asksAnew(), pages()]).toEqual([['a'], true, true, [1, 2, 3]]);
});

it('says where a page begins in the way the request counts', async () => {
  const list = open();
  await asked[0].answer({ rows: ['a', 'b'], more: '/query/2' });
  void list.loadMore();
  expect(asked[1].from).toEqual({ page: 2, offset: 2, more: '/query/2' });
});

it('drops what another filter has overtaken, a further page and its failure too', async () => {
  const list = open();
  await asked[0].answer('a');
  void list.loadMore();
  void list.apply({ text: 'x' });
  void list.apply({ text: 'y', sortDir: '' });
  // The newest is answered first, so the two late replies meet a list that already shows "y".
  await asked[3].answer('y');
  await asked[1].answer('b');
  await asked[2].answer('!');
  expect([list.rows(), list.state(), list.filter()]).toEqual([['y'], 'idle', { text: 'y', sortDir: 'DESC' }]);
  void list.loadMore();
  // Page 2 follows the single page of "y"; had the late "b" counted, this would be 3.
  expect(asked[4].from.page).toBe(2);
});

it('keeps its rows while it reloads, and after a failure', async () => {
  const list = open();
  await asked[0].answer('a b');
  void list.reload();
  await asked[1].answer('!');
  expect([list.rows(), list.state()]).toEqual([['a', 'b'], 'failed']);
  // The failed reload was for page 1, so this asks for page 1 again, and its rows replace the old
  // ones instead of joining them.
  void list.loadMore();
  await asked[2].answer('b c');
  expect(list.rows()).toEqual(['b', 'c']);
});

it('waits for the filter that it begins with, unless the user chooses another meanwhile', async () => {
  const account = { id: 'depot' };
  const list = open(async () => ({ account }));
  // Overtakes the first load while the filter is still awaited, so only one request goes out.
  void list.reload();
  await settled();
  expect([asked.length, list.filterCount()]).toEqual([1, 1]);

  for (const answer of [{ text: 'x' }, 'clear'] as const) {
    void list.begin();
    void list.apply(answer);
    await settled();
  }
  expect(asked.slice(1).map(({ filter }) => filter)).toEqual([{ text: 'x', sortDir: 'DESC' }, { sortDir: 'DESC' }]);
});

it('does what a filter page answers', async () => {
  const list = open();
  await list.apply(undefined);
  await list.apply('clear'); // nothing is filtered
  expect(asked.length).toBe(1);
  void list.apply({ sortDir: 'ASC', text: 'x', account: { id: 'unnamed' } });
  // `text` and `account` count as filters, `sortDir` does not.
  expect([list.filterCount(), asked[1].filter.account]).toEqual([2, { id: 'unnamed' }]);
  void list.apply('clear');
  expect([list.filterCount(), asked[2].filter]).toEqual([0, { sortDir: 'DESC' }]);

  // `open` has emptied `asked`, so index 1 is the request that "clear" causes. Only the sorting
  // differs here, and with `clearsSorting` that is enough to ask again.
  void open(() => ({ sortDir: 'ASC' }), true).apply('clear');
  expect(asked[1].filter).toEqual({ sortDir: 'DESC' });
});
