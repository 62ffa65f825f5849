import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { WorkRequests } from '../stock-work/work-requests';
import { VmiRequests } from './vmi-requests';

afterEach(() => vi.useRealTimers());

it.each([
  ['asked for, when it is there now', [], [5], 'success'],
  ['refused, when it was there before', [5], [5], 'failed'],
  ['not asked for, when a colleague has taken it in with other limits', [], [9], 'failed'],
])('takes a product whose reply was lost for %s', async (_, before, after, outcome) => {
  vi.useFakeTimers();
  let limits: number[] = before;
  const apex = async (_method: string, path: string) => {
    if (path !== '/Mobile/NewVmiProduct')
      return {
        VMIProducts: limits.map((MaximumQty) => ({ CatalogNumber: 'A', MfrCode: 'X', MinimumQty: 1, MaximumQty })),
      };
    limits = after;
    throw new BackendError(0, '');
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex } },
      { provide: GeneralDataService, useValue: { getWebsite: () => ({ Id: 'w' }) } },
      { provide: WorkRequests, useValue: { findCustomerId: async () => '1', locationNumber: () => '2' } },
    ],
  });
  const line = { catalogNumber: 'a', mfrCode: 'x', minimumQty: 1, maximumQty: 5 };
  const asking = TestBed.inject(VmiRequests)
    .submitVmiProductRequest({}, [line], '1')
    .catch(() => 'failed');
  await vi.runAllTimersAsync();
  expect(await asking).toBe(outcome);
});
