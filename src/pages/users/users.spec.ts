import { TestBed } from '@angular/core/testing';
import { BackendClient, BackendError } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { webOrderSummary } from './portal-user';
import { UserRequests } from './user-requests';

it.each([
  [{}, 'No'],
  [{ Place_Orders__c: true }, 'Yes, approval not required.'],
  [{ Approval_Required_All__c: true }, 'No'],
  [
    { Place_Orders__c: true, Require_Approval_For_Web_Orders__c: true, Approval_Required_All__c: true },
    'Yes, approval required by Ines Rourke for all orders.',
  ],
  [
    { Place_Orders__c: true, Require_Approval_For_Web_Orders__c: true, Approval_Amount__c: '1500' },
    'Yes, approval required by Ines Rourke for orders greater than $1,500.00.',
  ],
])('says of a user with %j: %s', (contact, summary) => {
  expect(webOrderSummary(contact, 'Ines Rourke')).toBe(summary);
});

describe('requests', () => {
  const apex = vi.fn();
  let requests: UserRequests;
  afterEach(() => vi.unstubAllGlobals());
  beforeEach(() => {
    vi.stubGlobal('setTimeout', (pass: () => void) => pass());
    apex.mockReset();
    TestBed.configureTestingModule({
      providers: [
        { provide: BackendClient, useValue: { apex } },
        { provide: GeneralDataService, useValue: { getWebsite: () => ({ Id: 'site' }) } },
      ],
    });
    requests = TestBed.inject(UserRequests);
  });

  const account = { Account__c: 'a', Account__r: { Account_Name__c: 'Shop' }, Note__c: 'kept' };

  it('sends the whole contact, and of accounts no more than the organisation gave', async () => {
    apex.mockResolvedValue([{ a: 'One', b: 'Two' }, { c: 'Three' }]);
    const Contact = { Email: 'nia@x.example', Approval_Amount__c: '500', Unknown__c: 1 };
    const problems = await requests.saveCustomerUser({ Contact }, 'Limited', [account], []);
    expect(problems).toEqual(['One', 'Two', 'Three']);
    expect(JSON.stringify(apex.mock.calls[0][2])).toBe(
      '{"user":{"Contact":{"Email":"nia@x.example","Approval_Amount__c":"500","Unknown__c":1}},' +
        '"selectedRole":"Limited","websiteId":"site","selectedAccounts":[{"Account__c":"a","Note__c":"kept"}],' +
        '"selectedCatalogs":[]}',
    );
  });

  it.each([
    ['is there as sent', '500', 500, true],
    ['has no amount, which is sent as a text', '0', 0, true],
    ['is another one of the same address', '500', 400, false],
  ])('takes a new user whose reply was lost as created if the user %s', async (_, sent, held, isCreated) => {
    const Contact = { Email: 'nia@x.example', Approval_Amount__c: sent };
    const save = () => requests.saveCustomerUser({ Contact }, 'Limited', [account], []);
    const saved = { Contact: { ...Contact, Approval_Amount__c: held }, Id: 'n' };
    const replies: Record<string, unknown> = {
      '/Mobile/UserManagementList': [{ user: saved }],
      '/Mobile/GetUser': { user: saved, selectedRole: 'Limited', selectedAccounts: [account], selectedLists: [] },
    };
    apex.mockImplementation(async (_method, path: string) => {
      if (path in replies) return replies[path];
      throw new BackendError(0, '');
    });
    await (isCreated ? expect(save()).resolves.toEqual([]) : expect(save()).rejects.toThrow());
  });
});
