/*
 * Checks the sentence that sums up a user's web order settings, and how UserRequests saves a user
 * when the backend refuses or its reply is lost. The backend is one mock function, `apex`, which
 * each saving test teaches to answer by path. Fake timers let the waits between requests pass at
 * once. The tests judge by whether saveCustomerUser() resolves and by what it sent.
 */
import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { webOrderSummary } from './portal-user';
import type { Role } from './portal-user';
import { UserRequests } from './user-requests';

// Place_Orders__c comes first: without it the answer is "No", even if approval is required for all
// orders. With approval for all orders no amount is named; otherwise the text '1500' comes out as
// $1,500.00.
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
  // Shared by the tests below, so beforeEach has to reset it; answers and calls of one test would
  // otherwise reach the next.
  const apex = vi.fn();
  let requests: UserRequests;
  afterEach(() => void vi.useRealTimers());
  beforeEach(() => {
    vi.useFakeTimers();
    apex.mockReset();
    TestBed.configureTestingModule({
      providers: [
        { provide: BackendClient, useValue: { apex } },
        { provide: GeneralDataService, useValue: { getWebsite: () => ({ Id: 'site' }) } },
      ],
    });
    requests = TestBed.inject(UserRequests);
  });

  // Account__r is a nested record that must not be sent back, while Note__c must survive.
  const account = { Account__c: 'a', Account__r: { Account_Name__c: 'Shop' }, Note__c: 'kept' };

  it('sends the whole contact, and of accounts no more than the organisation gave', async () => {
    // A refusal arrives as an ordinary reply, a list of objects. Their values are joined into one
    // list of messages, and their keys are dropped.
    const problems = [{ a: 'One', b: 'Two' }, { c: 'Three' }];
    apex.mockImplementation(async (_method, path) => (path === '/Mobile/SaveCustomerUser' ? problems : []));
    const Contact = { Email: 'nia@x.example', Approval_Amount__c: '500', Unknown__c: 1 };
    const saving = requests.saveCustomerUser({}, { Contact }, 'Limited', [account], []);
    await expect(saving).rejects.toThrow('errors:\n\n• One\n• Two\n• Three');
    // Comparing the JSON text fixes the order of the keys as well. Reading lastCall means that the
    // save has to be the last request made.
    expect(JSON.stringify(apex.mock.lastCall?.[2])).toBe(
      '{"user":{"Contact":{"Email":"nia@x.example","Approval_Amount__c":"500","Unknown__c":1}},' +
        '"selectedRole":"Limited","websiteId":"site","selectedAccounts":[{"Account__c":"a","Note__c":"kept"}],' +
        '"selectedCatalogs":[]}',
    );
  });

  // The columns are the id that is sent, the ids listed before the save, how the stored contact
  // differs, the role, and whether the save counts as done. With no id sent, 'n' is taken for the
  // new user only if it was not listed before. In the last row the stored contact has a field that
  // was not sent, which does not count against it.
  it.each<[string, string | undefined, string[], object, Role, boolean]>([
    ['a new user who is there now', undefined, [], {}, 'Limited', true],
    ['a new user whose address another one has', undefined, ['n'], {}, 'Limited', false],
    ['a user who is as sent', 'n', ['n'], {}, 'Limited', true],
    ['a user who is not', 'n', ['n'], { Approval_Amount__c: 400 }, 'Limited', false],
    ['a user who was freed, and with that from more', 'n', ['n'], { Access_Accounts__c: true }, 'Standard', true],
  ])('takes %s for saved though the reply was lost: %5$s', async (_, Id, before, differs, selectedRole, isSaved) => {
    const Contact = { Email: 'nia@x.example', Approval_Amount__c: '500' };
    // The amount is sent as the text '500' and stored as the number 500, which must count as
    // equal; 400 must not.
    const user = { Contact: { ...Contact, Approval_Amount__c: 500, ...differs }, Id: 'n' };
    let ids = before;
    apex.mockImplementation(async (_method, path: string) => {
      if (path === '/Mobile/UserManagementList') return ids.map(() => ({ user }));
      if (path === '/Mobile/GetUser') return { user, selectedRole, selectedAccounts: [account], selectedLists: [] };
      // Paths other than the two above are taken for the save: the user is there from now on, but
      // the caller gets an error instead of a reply.
      ids = ['n'];
      throw new BackendError(0, '');
    });
    // Both outcomes are handled before the timers run, so a rejection in the meantime does not go
    // unhandled.
    const saving = requests.saveCustomerUser({}, { Id, Contact }, selectedRole, [account], []).then(
      () => true,
      () => false,
    );
    await vi.runAllTimersAsync();
    expect(await saving).toBe(isSaved);
  });

  it('makes one user of a form, though it arrives late and what was changed then is refused at first', async () => {
    const made: object[] = [];
    const sent: unknown[] = [];
    apex.mockImplementation(async (_method, path, { user }) => {
      if (path === '/Mobile/UserManagementList') return made.map((each) => ({ user: each }));
      if (path === '/Mobile/GetUser') return { user: made[0] };
      sent.push(user.Id);
      if (sent.length > 1) return user.Contact.Phone === 'x' ? [{ phone: 'No phone number' }] : 'success';
      // The reply is lost at once, but the user turns up only 4000 ms later, so a look at the list
      // straight after the failure finds nothing.
      setTimeout(() => made.push({ ...user, Id: 'n' }), 4000);
      throw new BackendError(0, '');
    });
    // The same object is passed to all three saves, and it is what ties them together: none of the
    // contacts comes with an id.
    const form = {};
    // The first save is lost but takes effect, the second is refused for its phone 'x', and the
    // third succeeds.
    for (const Phone of ['1', 'x', '2']) {
      const Contact = { Email: 'nia@x.example', Phone };
      const saving = requests.saveCustomerUser(form, { Contact }, 'Standard', [], []).catch(() => undefined);
      await vi.runAllTimersAsync();
      await saving;
    }
    // Only the first save goes out without an id; a second undefined would mean a second user.
    expect(sent).toEqual([undefined, 'n', 'n']);
  });
});
