import { TestBed } from '@angular/core/testing';
import { BackendError, ExplainedFailure } from '../../services/backend-error';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { OutcomeUnknown } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ActiveCart } from '../cart/active-cart';
import { quoteDetail } from './quote';
import { emptyRow } from './quote-item-row';
import { quoteRequestDetail } from './quote-request';
import { QuoteRequests } from './quote-requests';

const line = (text: string, marks = {}) => ({ line: { Description__c: text, Ext_Price__c: 5, Id: text }, ...marks });
const header = { isUnitHeader: true };

it.each([
  [
    'lots with their notes',
    true,
    [line('A', header), line('a'), line('n', { isNote: true }), line('B', header)],
    ['A: a n', 'B: '],
  ],
  ['what comes before the first lot', true, [line('a'), line('A', header)], ['undefined: a', 'A: ']],
  ['no lots in a standard quote', false, [line('A', header), line('a')], ['A', 'a']],
])('reads %s', (_, Is_Multi_Lot__c, lines, shown) => {
  const { lineItems, multiLots } = quoteDetail({ quote: { quote: { Is_Multi_Lot__c } }, lines });
  const names = (items: typeof lineItems) => items.map(({ description }) => description);
  expect([...names(lineItems), ...multiLots.map((lot) => `${lot.desc}: ${names(lot.lineItems).join(' ')}`)]).toEqual(
    shown,
  );
});

it('takes attachments only of items that have them, and counts the items', () => {
  const Attachments = { records: [{ Id: 'p', ParentId: 'i' }] };
  const { lineItems, lineCount, createdBy } = quoteRequestDetail({
    quoteRequest: { Id: 'r' },
    quoteRequestItems: [{ Is_Attachment__c: true, Attachments }, { Attachments }, { Is_Attachment__c: true }],
  });
  expect(lineItems.map(({ attachments }) => attachments.length)).toEqual([1, 0, 0]);
  expect([lineCount, createdBy.firstName]).toEqual([3, '']);
});

describe('a quote request', () => {
  let sent: { path: string; body: object }[];
  /** What the organisation answers; an error is a failure. */
  let answers: Record<string, unknown[]>;
  let requests: QuoteRequests;
  const cart = {
    id: 'cart',
    reload: vi.fn(),
    find: async () => undefined,
    end: (send: () => Promise<unknown>) => send(),
  };
  const alert = vi.fn();
  const lost = new BackendError(0, '');
  const typed = { name: 'N', email: 'E', phone: 'P', fax: '', additionalEmails: '', jobName: '', notes: '' };
  const submit = async (notes = '') => {
    const days = { orderRequiredByDate: '2030-12-31', quoteExpectedDate: '2030-01-05' };
    const submitting = requests
      .submitQuoteRequest('r', { ...typed, ...days, notes }, 'cart')
      .catch((error: unknown) => error);
    await vi.runAllTimersAsync();
    return submitting;
  };

  beforeEach(() => {
    vi.useFakeTimers();
    cart.reload.mockClear();
    alert.mockClear();
    cart.id = 'cart';
    sent = [];
    answers = {};
    const apex = async (_: string, address: string, body: object) => {
      const path = address.replace('/Mobile/', '');
      sent.push({ path, body });
      const answer = answers[path].length > 1 ? answers[path].shift() : answers[path][0];
      if (answer instanceof Error) throw answer;
      return answer;
    };
    const context = { cartId: 'c', websiteId: 'w', profitCenterId: 'p', locationId: 'l', accountId: 'a' };
    const flags = { isCpnEnabled: true, showPrices: true, showColumn3Prices: false, leadTime: 5 };
    const generalData = { cartContext: () => ({ ...context, ...flags }), getPermissions: () => flags };
    TestBed.configureTestingModule({
      providers: [
        { provide: BackendClient, useValue: { apex } },
        { provide: ActiveCart, useValue: cart },
        { provide: GeneralDataService, useValue: generalData },
        { provide: Messages, useValue: { alert } },
      ],
    });
    requests = TestBed.inject(QuoteRequests);
  });
  afterEach(() => vi.useRealTimers());

  it('is sent with its members in order, and the cart is looked for again', async () => {
    answers = { SubmitQuoteRequest: [{ success: false }] };
    expect(await submit()).toMatchObject({ success: false });
    expect(JSON.stringify(sent[0].body)).toBe(
      '{"quoteRequestId":"r","name":"N","email":"E","phone":"P","fax":"","additionalEmails":"","jobName":"",' +
        '"orderRequiredByDate":"12/31/2030","quoteExpectedDate":"01/05/2030","notes":"","websiteId":"w",' +
        '"profitCenterId":"p","locationId":"l","accountId":"a","isCpnEnabled":true,"showPrices":true,"fromCart":true}',
    );
    expect(cart.reload).toHaveBeenCalledOnce();
  });

  it('is looked for when the reply is lost, and tells what it was submitted with', async () => {
    const list = JSON.stringify([{ Id: 'r', Generated_Reference_ID__c: 'RQ-1' }]);
    answers = { SubmitQuoteRequest: [lost], QuoteRequestList: [lost] };
    expect(await submit('first')).toBeInstanceOf(OutcomeUnknown);
    answers['QuoteRequestList'] = [list];
    const reply = { success: true, quoteRequestNumber: 'RQ-1', answers: { notes: 'first' } };
    expect(await submit('second')).toMatchObject(reply);
    expect(sent.filter(({ path }) => path === 'SubmitQuoteRequest')).toHaveLength(1);
  });

  it('is told of when it arrives after its user has been told that it is not confirmed', async () => {
    const list = JSON.stringify([{ Id: 'r', Generated_Reference_ID__c: 'RQ-1' }]);
    answers = { SubmitQuoteRequest: [lost], QuoteRequestList: ['[]', list] };
    expect(await submit()).toBe(lost);
    expect(alert).toHaveBeenCalledExactlyOnceWith({ message: 'Thank you, we have received your quote request RQ-1.' });
  });

  it('is not looked for when the organisation has refused it', async () => {
    const refused = new BackendError(400, '');
    answers = { SubmitQuoteRequest: [refused] };
    expect(await submit()).toBe(refused);
    expect(sent).toHaveLength(1);
  });

  it('is not sent when its cart has been ordered meanwhile', async () => {
    cart.id = 'next';
    expect(await submit()).toBeInstanceOf(ExplainedFailure);
    expect(sent).toEqual([]);
  });

  const add = async (...numbers: string[]) => {
    const rows = numbers.map((catalogNumber) => ({ ...emptyRow(), catalogNumber }));
    const adding = requests.addLinesToQuoteRequest('r', rows).catch((error: unknown) => error);
    await vi.runAllTimersAsync();
    return adding;
  };

  it('has refused rows whole again, to be shown and sent once more', async () => {
    const lines = [{ catalogNumber: 'A', previousValues: 'B', isQuantityError: true }];
    answers = { QuoteRequestAddLines: [{ success: false, lines }], RetrieveQuoteRequest: [{}] };
    const missing = { productId: null, notes: null, customerPartNumber: null, alternativeProductsMobile: null };
    expect(await add('A')).toMatchObject({ success: false, lines: [{ ...lines[0], ...missing, quantity: 0 }] });
  });

  it('tells which items an earlier try has added', async () => {
    answers = { QuoteRequestAddLines: [lost], RetrieveQuoteRequest: [{ items: [{}] }, lost] };
    expect(await add('A')).toBeInstanceOf(OutcomeUnknown);
    answers['RetrieveQuoteRequest'] = [{ items: [{}, {}] }];
    expect(await add('A', 'B')).toMatchObject({ success: true, added: [{ catalogNumber: 'A' }] });
    answers['QuoteRequestAddLines'] = [{ success: true }];
    expect(await add('B')).toMatchObject({ success: true, added: [{ catalogNumber: 'B' }] });
  });
});
