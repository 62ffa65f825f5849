import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { QuoteRequests } from '../quotes/quote-requests';
import { BuilderRequests } from './builder-requests';

const contents = { lines: [], parallelReels: [], singleReels: [] };
const apex = vi.fn();
/** Those of all who share the account; their ids begin with the user's. */
let requests: { id: string }[] = [];

beforeEach(() => {
  const generalData = {
    requireActiveAccount: () => ({ Id: 'a' }),
    getWebsite: () => ({ Id: 'w' }),
    getActiveCart: () => ({ Id: 'c' }),
    getPermissions: () => ({ allowSms: true }),
    getUserId: () => 'u',
    getUser: () => ({ Id: 'u' }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex: apex.mockReset(), query: async () => ({ records: [] }) } },
      { provide: GeneralDataService, useValue: generalData },
      {
        provide: QuoteRequests,
        useValue: {
          getQuoteRequestList: async () => requests,
          getQuoteRequestDetail: async (id: string) => ({ quoteRequest: { CreatedBy: { Id: id.slice(0, 1) } } }),
        },
      },
    ],
  });
});

it('orders for the day that was chosen, and fails when the order is refused', async () => {
  apex.mockResolvedValueOnce({ success: true, webOrder: { Id: 'o' } }).mockResolvedValueOnce({ success: false });
  const requests = TestBed.inject(BuilderRequests);
  const order = () => requests.submitProductBuilderOrder(contents, { requiredBy: '2030-01-31', email: 'me@x.example' });
  expect(await order()).toEqual({ Id: 'o' });
  const [, path, { request }] = apex.mock.lastCall!;
  expect([path, request.requiredByDate, request.singleReels]).toEqual(['Mobile/PbOrderSubmit', '01/31/2030', '[]']);
  await expect(order()).rejects.toThrow();
});

it('asks for a quote without the job that is no longer wanted', async () => {
  const answers = { isRelatedToJob: false, jobName: 'Roof', orderRequiredByDate: '2030-01-31', name: 'Dana' };
  apex.mockResolvedValueOnce({ quoteRequestId: 'q' }).mockResolvedValueOnce({});
  const ask = () => TestBed.inject(BuilderRequests).submitProductBuilder(contents, answers as never);
  expect(await ask()).toEqual({ quoteRequestId: 'q' });
  expect(apex.mock.lastCall![2]).toMatchObject({ jobName: null, requiredByDate: '2030-01-31', contactName: 'Dana' });
  await expect(ask()).rejects.toThrow();
});

it.each([
  ["a colleague's", ['c2', 'u1'], 'failed'],
  ["the user's own", ['c2', 'u2', 'u1'], { quoteRequestId: 'u2' }],
])('finds what a request without an answer has become among others: %s', async (_, ids, outcome) => {
  vi.useFakeTimers();
  requests = [{ id: 'u1' }];
  apex.mockImplementation(async () => {
    requests = ids.map((id) => ({ id }));
    throw new BackendError(0, '');
  });
  const asking = TestBed.inject(BuilderRequests)
    .submitProductBuilder(contents, {} as never)
    .catch(() => 'failed');
  await vi.runAllTimersAsync();
  expect(await asking).toEqual(outcome);
  vi.useRealTimers();
});
