/*
 * Checks `OrderRequests` against a stubbed backend, from the request body to the merged result.
 * The first test follows a filter through the query request, both queries and the sorting by date.
 * The second refuses an approval or rejection and checks that the order's status then settles the
 * answer.
 */
import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { sortOrdersByDate } from './order-list-item';
import { OrderRequests } from './order-requests';

it('asks for the orders of a filter, and merges those of both queries by date', async () => {
  const asked: object[] = [];
  // Keyed by query text: the stubbed reply names the queries "web" and "sales", and `queryAll`
  // looks its records up under these names.
  const found: Record<string, object[]> = {
    web: [{ Id: 'w', Order_Date__c: '2024-05-02T23:00:00.000+0000' }],
    sales: [
      { Id: 's', Created_On__c: '2024-05-04' },
      { Id: 'v', Created_On__c: '2024-04-30', Order_Source_Code__c: 'vmi' },
    ],
  };
  const apex = (_method: string, _path: string, body: object) => {
    asked.push(body);
    return Promise.resolve({ webOrderQuery: 'web', salesOrderQuery: 'sales' });
  };
  const generalData = {
    requireActiveAccount: () => ({ Customer__c: 'c' }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex, queryAll: async (soql: string) => found[soql] } },
      { provide: GeneralDataService, useValue: generalData },
    ],
  });
  const { orders } = await TestBed.inject(OrderRequests).getOrders({
    sortDirection: 'DESC',
    sourceFilter: '',
    orderDateStart: '2024-01-31',
  });
  // `getOrders` leaves the orders unsorted, so sorting happens here. By date they are v (30
  // April), w (2 May), s (4 May); DESC reverses that.
  const shown = (direction: string) => sortOrdersByDate(orders, direction).map(({ id, source }) => `${id} ${source}`);
  expect(shown('DESC')).toEqual(['s store-order', 'w web-order', 'v vmi']);
  expect(shown('ASC')[0]).toBe('v vmi');
  // The order of the members counts.
  expect(JSON.stringify(asked[0])).toBe(
    '{"sourceFilter":"","orderFilter":null,"orderDateStart":"01/31/2024","orderDateEnd":null,"totalStart":null,' +
      '"statusFilter":"","totalEnd":null,"catalogNumberFilter":null,"poNumberFilter":null,"jobNameFilter":null,' +
      '"placedByFilter":null,"customerId":"c"}',
  );
});

// A rejection needs exactly "Rejected". An approval stands for "Submitted", but not for a canceled
// order or one still pending with somebody else.
it.each([
  [true, 'Rejected', true],
  [true, 'Submitted', false],
  [false, 'Submitted', true],
  [false, 'Canceled', false],
  [false, 'Pending Approval', false],
])('tells whose decision stands: rejected %s, the order is %s', async (rejected, Display_Status__c, isConfirmed) => {
  // Sending fails as already decided, so the answer has to come from the order's detail, where the
  // hidden buttons say that it no longer waits.
  const apex = async (_: string, path: string) => {
    if (path === '/Mobile/ApproveRejectWebOrder') throw new BackendError(400, 'ALREADY_DECIDED');
    return { webOrder: { Display_Status__c }, showApproveRejectButtons: false };
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex } },
      { provide: GeneralDataService, useValue: {} },
    ],
  });
  expect(await TestBed.inject(OrderRequests).approveRejectWebOrder('w', rejected, '')).toBe(isConfirmed);
});
