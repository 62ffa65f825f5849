/*
 * Runs the real DiscussionRequests on top of a mocked BackendClient, and discussionsOf on plain
 * records. The mocks are reset before each test, with answers that a test can replace. Fake timers
 * are in place because a create or a post whose request fails is followed up after a delay, so
 * those tests move the clock themselves. The cases with a rejected request check how the service
 * recognises by looking what has already arrived.
 */
import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { discussionsOf } from './discussion';
import { DiscussionRequests } from './discussion-requests';
import type { RelatedKind } from './discussion-requests';

const apex = vi.fn();
const query = vi.fn();
let requests: DiscussionRequests;
const form = {};

beforeEach(() => {
  vi.useFakeTimers();
  apex.mockReset().mockResolvedValue('d9');
  // By default a discussion named Lift exists before anything is created, so a search by that name
  // has to tell 'old' from a new one.
  query.mockReset().mockResolvedValue({ records: [{ Id: 'old', Discussion_Name__c: 'Lift' }] });
  const generalData = {
    getContact: () => ({ AccountId: 'a' }),
    getWebsite: () => ({ Id: 'w' }),
    getUser: () => ({ Id: 'me' }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex, query } },
      { provide: GeneralDataService, useValue: generalData },
    ],
  });
  requests = TestBed.inject(DiscussionRequests);
});
afterEach(() => vi.useRealTimers());

it.each<[RelatedKind | undefined, object]>([
  ['job', { jobId: 'r' }],
  ['quote', { quoteId: 'r' }],
  ['salesOrder', { orderId: 'r' }],
  ['webOrder', { weborderId: 'r' }],
  [undefined, {}],
])('names the record of a new discussion by its kind: %s', async (kind, related) => {
  expect(await requests.createNewDiscussion(form, ' Lift ', 'r', kind)).toBe('d9');
  expect(apex.mock.lastCall?.[2]).toEqual({ discussionName: ' Lift ', customerId: 'a', websiteId: 'w', ...related });
});

it('starts a discussion once, though it is there only when the user tries again', async () => {
  apex.mockRejectedValue(new BackendError(0, ''));
  // The expectation is attached before the clock moves. Otherwise the promise would reject during
  // the advance with no handler on it, and the run would report an unhandled rejection.
  const first = expect(requests.createNewDiscussion(form, 'Lift ')).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(2000);
  await first;
  const ids = ['other', 'new', 'old'];
  const names = ['Crane', 'Lift', 'Lift'];
  // 'other' drops out by its name and 'old' because it was there before the first attempt, which
  // leaves 'new'.
  query.mockResolvedValue({ records: ids.map((Id, at) => ({ Id, Discussion_Name__c: names[at] })) });
  const second = requests.createNewDiscussion(form, 'Lift');
  await vi.runAllTimersAsync();
  expect(await second).toBe('new');
  // The second call has the name without the blank and still counts as the same discussion, so it
  // finds the first one and sends nothing.
  expect(apex).toHaveBeenCalledTimes(1);
});

it('adds a comment once, though the organisation has cut the blank behind it', async () => {
  const postItems: object[] = [];
  apex.mockImplementation(async (_method, path) => {
    // Reading the discussion gives the posts so far. Adding stores the post, without the blank,
    // and then fails, as when the change arrives but its answer does not.
    if (path !== '/Mobile/Discussion/Post/Add') return { postItems: [...postItems] };
    postItems.push({ userIds: ['me'], comment: 'On site' });
    throw new BackendError(0, '');
  });
  const adding = requests.addDiscussionPost('d', 'On site ', [], () => undefined);
  await vi.runAllTimersAsync();
  // Resolves because the user's posts with this text went from 0 to 1; a rejection would fail the
  // test here.
  await adding;
});

it("knows the user's own posts", async () => {
  // The third post has no `userIds` at all and must count as somebody else's.
  apex.mockResolvedValue({ postItems: [{ userIds: ['x', 'me'] }, { userIds: ['x'] }, { comment: 'hello' }] });
  const { posts, attachments } = await requests.getDiscussionDetail('d');
  expect(posts.map(({ self }) => self)).toEqual([true, false, false]);
  expect(attachments).toEqual([]);
});

it('ties a discussion to its last related record, of a kind that it knows', () => {
  // For 'a' the later entry wins. For 'b' the capital letter in 'Job' makes the kind unknown, yet
  // the record's id is kept.
  const relatedObjects = {
    a: [
      { name: 'Lofts', relatedId: 'j', type: 'job' },
      { name: '4711', relatedId: 'o', type: 'sales_Order' },
    ],
    b: [{ name: 'Lofts', relatedId: 'j', type: 'Job' }],
    c: [],
  };
  const discussions = discussionsOf({ discussions: [{ Id: 'a' }, { Id: 'b' }, { Id: 'c' }], relatedObjects });
  expect(discussions.map((each) => [each.relatedObjectId, each.relatedObjectType])).toEqual([
    ['o', 'sales_Order'],
    ['j', undefined],
    [undefined, undefined],
  ]);
});
