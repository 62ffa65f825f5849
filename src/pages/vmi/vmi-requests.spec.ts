/*
 * Runs the requests for managed stock against a backend that is a single function, and checks what
 * comes of them when a reply is lost, empty or a refusal. In the tests of products that function
 * also holds the stock, so a test decides whether a request took effect although no reply came.
 * The clock is faked: a test starts a request, runs the timers and awaits the result last.
 */
import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { VmiProduct } from '../stock-work/work-records';
import { WorkRequests } from '../stock-work/work-requests';
import { ProductsRefused } from './product-request/requested-product';
import { VmiRequests } from './vmi-requests';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

type Apex = (method: string, path: string, body?: { serializedFilter: string }) => Promise<unknown>;
/**
 * `Changes` is not replaced here, so its handling of lost replies is tested along with the
 * requests.
 */
function requestsOver(apex: Apex): VmiRequests {
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex } },
      { provide: GeneralDataService, useValue: { getWebsite: () => ({ Id: 'w' }), getUser: () => ({}) } },
      { provide: WorkRequests, useValue: { findCustomerId: async () => '1', locationNumber: () => '2' } },
    ],
  });
  return TestBed.inject(VmiRequests);
}

it.each([
  ['asked for, when it is there now', [], [5], 'success'],
  ['refused, when it was there before', [5], [5], 'failed'],
  ['not asked for, when a colleague has taken it in with other limits', [], [9], 'failed'],
])('takes a product whose reply was lost for %s', async (_, before, after, outcome) => {
  // The request asks for a maximum of 5. Found at 5 only afterwards, the product counts as
  // requested; found at 5 beforehand, it proves nothing; found at 9, it isn't what was asked for.
  let limits: number[] = before;
  const apex = async (_method: string, path: string) => {
    if (path !== '/Mobile/NewVmiProduct')
      return {
        VMIProducts: limits.map((MaximumQty) => ({ CatalogNumber: 'A', MfrCode: 'X', MinimumQty: 1, MaximumQty })),
      };
    // The stock changes before the error is thrown: the request has arrived and just its reply is
    // lost.
    limits = after;
    throw new BackendError(0, '');
  };
  const line = { catalogNumber: 'a', mfrCode: 'x', minimumQty: 1, maximumQty: 5 };
  const asking = requestsOver(apex)
    .submitVmiProductRequest({}, [line], '1')
    .then(
      () => 'success',
      () => 'failed',
    );
  // Awaiting the result first would never end, as faked timers don't move by themselves.
  await vi.runAllTimersAsync();
  expect(await asking).toBe(outcome);
});

it.each([null, undefined, ''])('takes the reply %j for no default values', async (reply) => {
  expect(await requestsOver(async () => reply).retrieveVmiTransactionSettings('a')).toBeNull();
});

it('asks only for what is missing once a first try has arrived late, also after a refusal', async () => {
  const stocked: object[] = [];
  const asked: string[][] = [];
  const apex = async (_method: string, path: string, body: { serializedQuickLines: string }) => {
    if (path !== '/Mobile/NewVmiProduct') return { VMIProducts: stocked };
    const lines: { catalogNumber: string }[] = JSON.parse(body.serializedQuickLines);
    const names = lines.map(({ catalogNumber }) => catalogNumber);
    asked.push(names);
    if (names.includes('wrong')) return { 'X||wrong': { vmiErrors: ['Unknown.'] } };
    if (asked.length > 1) return 'success';
    // A is stocked 5 seconds after its reply was lost. That is too late for the first try, which
    // fails with a `BackendError`, but in time for the second, which sends just 'wrong' and is
    // refused, and for the third, which sends just B.
    setTimeout(() => stocked.push({ CatalogNumber: 'A', MfrCode: 'X', MinimumQty: 1, MaximumQty: 5 }), 5000);
    throw new BackendError(0, '');
  };
  const requests = requestsOver(apex as never);
  // The same object for all three tries marks them as coming from one form.
  const form = {};
  const results: unknown[] = [];
  for (const names of [['A'], ['A', 'wrong'], ['A', 'B']]) {
    const lines = names.map((catalogNumber) => ({ catalogNumber, mfrCode: 'X', minimumQty: 1, maximumQty: 5 }));
    const asking = requests.submitVmiProductRequest(form, lines, '1').catch((error: Error) => error.constructor.name);
    await vi.advanceTimersByTimeAsync(3000);
    await vi.runAllTimersAsync();
    results.push(await asking);
  }
  expect(asked).toEqual([['A'], ['wrong'], ['B']]);
  expect(results).toEqual([BackendError.name, ProductsRefused.name, undefined]);
});

it.each<[string, VmiProduct, VmiProduct, number]>([
  ['its part number lost a blank', { CusPartNum: 'FEC-7 ', MaximumQty: 5 }, { CusPartNum: 'FEC-7', MaximumQty: 5 }, 0],
  ['its limits were taken away', {}, {}, 0],
  ['a hundred others are found before it', { MinimumQty: 1 }, { MinimumQty: 1 }, 100],
])('knows a product again whose reply was lost although %s', async (_, changed, saved, others) => {
  // With 100 others the product has index 100, so it is first found on page 2, as slice(100, 200).
  const stocked = [
    ...Array.from({ length: others }, (_, at) => ({ ItemNum: String(at) })),
    { ...saved, ItemNum: '7-A' },
  ];
  const requests = requestsOver(async (_method, path, body) => {
    if (path === '/Mobile/UpdateVMIQuantities') throw new BackendError(0, '');
    const { pageNo, pageSize } = JSON.parse(body!.serializedFilter);
    return { VMIProducts: stocked.slice((pageNo - 1) * pageSize, pageNo * pageSize) };
  });
  const saving = requests.updateVmiQuantity({ ...changed, ItemNum: '7-A' }, {}).catch(() => 'failed');
  await vi.runAllTimersAsync();
  expect(await saving).toEqual({ ...saved, ItemNum: '7-A' });
});
