/*
 * Tests the billing requests and the conversion of their replies against a faked backend. The real
 * `BillingRequests` and `InvoicePayment` run, while `apex` stands in for the network and `alert`
 * for the messages on screen. Both fakes are shared by all tests and reset before each one, so a
 * test first sets the answer it needs and then looks at what was sent or shown. Request bodies are
 * compared as JSON text, which also covers member order and left-out fields.
 */
import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { BillingRequests } from './billing-requests';
import { creditMemoDetail, jobNameAndAddress } from './credit-memo';
import { InvoicePayment } from './invoice-payment';
import { statementItem } from './statement';

const apex = vi.fn();
const alert = vi.fn();
let requests: BillingRequests;

beforeEach(() => {
  apex.mockReset();
  // The reset removes the answers too, so the alert gets its default one again: an object whose
  // `onDidDismiss` settles at once, so that code waiting for it goes on.
  alert.mockReset().mockResolvedValue({ onDidDismiss: async () => undefined });
  const generalData = {
    getPermissions: () => ({ showOrdersAndInvoices: true }),
    getWebsite: () => ({ Id: 'w' }),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex } },
      { provide: GeneralDataService, useValue: generalData },
      { provide: Messages, useValue: { alert } },
    ],
  });
  requests = TestBed.inject(BillingRequests);
});
// Puts the real `window.open` back after the tests that spy on it.
afterEach(() => vi.restoreAllMocks());

// The order of the members counts.
const sent = () => JSON.stringify(apex.mock.lastCall?.[2]);

it('sends days month first, those of the order and of the invoice under names of their own', () => {
  // Needs no `await`, because the backend is called before the first pause in the request; the
  // body can be read right away.
  void requests.getInvoicesList(2, {
    sortDir: 'ASC',
    approvedFilter: '',
    orderDateStart: '2024-03-05',
    invoiceDateEnd: '2024-04-01',
    account: { id: 'a' },
  });
  // Missing days appear as null, while filters that are undefined, such as the invoice number, are
  // absent from the text.
  expect(sent()).toBe(
    '{"pageNumber":2,"pageSize":25,"sortBy":"Created_On__c","sortDir":"ASC","invoiceDateStart":"03/05/2024",' +
      '"invoiceDateEnd":null,"invoiceAccountFilter":"a","approvedFilter":"","invoiceDateBegin":null,' +
      '"invoiceDateFinish":"04/01/2024"}',
  );
});

it('sends the months of statements', () => {
  void requests.getStatements(1, { sortDir: 'DESC', sortBy: 'Year__c', startDate: '2023-09' });
  expect(sent()).toBe(
    '{"websiteId":"w","startMonthYear":"09/2023","endMonthYear":null,"sortBy":"Year__c","sortDir":"DESC","pageNumber":1}',
  );
  expect(statementItem({ Month_Number__c: 9, Year__c: 2023 }).period).toBe('Sept 2023');
});

it('asks four times for a credit memo before it gives up', async () => {
  const lost = new Error('lost');
  // Three failures and then an answer: the fourth try is the last that can still succeed.
  apex
    .mockRejectedValueOnce(lost)
    .mockRejectedValueOnce(lost)
    .mockRejectedValueOnce(lost)
    .mockResolvedValueOnce('memo');
  expect(await requests.getCreditMemoDetail('m')).toBe('memo');
  // Clears the three failed calls and the successful one, so that the count below covers only the
  // second request.
  apex.mockClear().mockRejectedValue(lost);
  await expect(requests.getCreditMemoDetail('m')).rejects.toBe(lost);
  expect(apex).toHaveBeenCalledTimes(4);
});

it('finds the invoice of each returned item, and does without what a reply leaves out', () => {
  // Builds a returned item that points to the order line it came from, or to none.
  const line = (original?: string) => ({ line: { ZUVweb_Original_SO_Line_ID__c: original }, isNote: false });
  const memo = creditMemoDetail({
    memoLines: [line('1'), line('2'), line()],
    orderLineOrderDetails: { 1: [{ SR_Number__c: '4011' }], 2: [] },
  });
  // Line '1' finds number 4011. Line '2' has an empty list of orders and the last line has no id,
  // so both give undefined instead of throwing.
  expect(memo.memoLines.map((item) => item.originalSRNumber)).toEqual(['4011', undefined, undefined]);
  expect([memo.displayCd, memo.accountNumber]).toEqual([false, undefined]);

  const creditMemo = {
    Job_Name__c: 'Wing <B>',
    Bill_To_Address_Line_1__c: '7 Kiln Rd',
    Bill_To_Address_Zip__c: '43015',
  };
  // Missing parts of the address leave an empty line and bare separators, and the angle brackets
  // of the job name come through unchanged.
  expect(jobNameAndAddress(creditMemoDetail({ creditMemo })).split('\n')).toEqual([
    'Wing <B>',
    '7 Kiln Rd',
    '',
    ' , 43015',
  ]);
});

// Four replies that cannot be opened as a web page: nothing, an empty text, a plain sentence and a
// script address. All get the same message, and no window is opened.
it.each([null, '', 'Not set up', 'javascript:alert(1)'])('tells that %j leads to no payment site', async (address) => {
  const open = vi.spyOn(window, 'open');
  apex.mockResolvedValue(address);
  await TestBed.inject(InvoicePayment).open();
  expect(alert).toHaveBeenCalledWith({ message: 'No login information returned' });
  expect(open).not.toHaveBeenCalled();
});

// Status 0 asks the user to check the connection, 500 to try later. The body '<html>' stands for a
// reply that is of no use to a reader.
it.each([
  [0, /check your connection/],
  [500, /try again later/],
])('tells in plain words that the sign-on failed with %i', async (status, message) => {
  apex.mockRejectedValue(new BackendError(status, '<html>'));
  await TestBed.inject(InvoicePayment).open();
  expect(alert).toHaveBeenCalledWith({ message: expect.stringMatching(message) });
});

it('lets the user open the payment site where the browser has blocked it', async () => {
  const tab = { opener: window, location: { href: '' } };
  // Null is what a browser returns for a blocked window. The second call succeeds, as it would
  // when it comes directly from a tap.
  vi.spyOn(window, 'open')
    .mockReturnValueOnce(null)
    .mockReturnValueOnce(tab as never);
  apex.mockClear().mockResolvedValue('https://pay.example/?session=1');
  const payment = TestBed.inject(InvoicePayment);
  // Both calls start before the answer arrives and have to share one request, which the next line
  // checks.
  await Promise.all([payment.open(), payment.open()]); // tapped again while the answer was slow
  expect(apex).toHaveBeenCalledOnce();
  // Still empty: the address is not loaded until the user chooses Open in the alert.
  expect(tab.location.href).toBe('');
  const [{ buttons }] = alert.mock.lastCall!;
  buttons.find(({ text }: { text: string }) => text === 'Open').handler();
  // Besides receiving the address, the tab loses its `opener`, so the payment page has no handle
  // on the app's window.
  expect(tab).toEqual({ opener: null, location: { href: 'https://pay.example/?session=1' } });
});
