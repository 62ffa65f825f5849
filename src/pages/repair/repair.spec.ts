/*
 * Checks the repair code from the pure functions up to the service. Tables of cases cover the
 * reading of notes, the matching of an ordered option and the matching of a scanned product;
 * single tests cover refusal, sums and the body of an order. The helpers line and reply build the
 * raw records that repairQuote turns into a quote.
 */
import { TestBed } from '@angular/core/testing';
import { Address } from '../../models/address';
import type { ProductSearchResult } from '../../models/product-search-result';
import { ShippingMatrixEntryWrapper } from '../../models/shipping-matrix-entry-wrapper';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { orderAmounts, quoteAmounts } from './repair-amounts';
import { foundProduct } from './repair-drafts';
import { readNotes, repairQuote } from './repair-records';
import { RepairRequests } from './repair-requests';

// In the first row "MFR:" starts at 8, so the serial number is cut from 3 to 8 and trimmed to
// "123". In the second the maker comes first: the cut runs from 11 to 11 and gives an empty text,
// while the maker takes all the rest. The last row shows that a later plain note wins and keeps
// its spaces.
it.each([
  [['REPAIR/WARRANTY QUOTE', 'SN: 123 MFR: AB'], '123', 'AB', undefined],
  [['MFR: AB SN: 123'], '', 'AB SN: 123', undefined],
  [['SN: 123', undefined, 'first', 'MFR:AB'], '123', 'AB', 'first'],
  [['first', ' <b>later</b>\n'], undefined, undefined, ' <b>later</b>\n'],
])('reads the notes %j', (notes, serialNumber, manufacturerCode, additionalNotes) =>
  expect(readNotes(notes.map((note) => ({ note })))).toEqual({ serialNumber, manufacturerCode, additionalNotes }),
);

/**
 * The second id is the first with a 7 before it, so line '1' has '71' and the two can't be
 * confused.
 */
const line = (Id: string, more = {}) => ({
  line: { Id, SRP_Sales_Quote_Line_ID__c: `7${Id}`, Ext_Price__c: 100, Manufacturer_Code__c: 'AB', ...more },
});
/**
 * The note in the middle must be dropped, which leaves two options.
 */
const reply = (more = {}) => ({
  salesQuoteData: {
    quote: { quote: { PC_Customer_Account__c: 'account', ...more } },
    lines: [line('1'), { ...line('note'), isNote: true }, line('2')],
  },
});

it.each([
  ['the first that either id fits', { Sales_Quote_Line__c: '2', SRP_Sales_Quote_Line_ID__c: 71 }, '1'],
  ['its own id', { Sales_Quote_Line__c: '2' }, '2'],
  ['the other id, sent as a number', { SRP_Sales_Quote_Line_ID__c: 72 }, '2'],
  ['nothing known', { Sales_Quote_Line__c: '3' }, undefined],
])('finds the ordered option by %s', (_, webOrderItem, id) => {
  const { options, orderedOption } = repairQuote('quote', { ...reply(), webOrderItem });
  expect([options.length, orderedOption?.quoteLineId]).toEqual([2, id]);
});

// Case and outer spaces don't count, and an empty manufacturer code fits too; a different one
// doesn't.
it.each([
  ['Lb-2', ' ab ', true],
  ['LB-2', '', true],
  ['LB-2', 'CD', false],
  ['LB-3', 'AB', false],
])(
  'names the scanned LB-2 of AB by its id where %s of "%s" is entered: %s',
  (catalogNumber, manufacturerCode, isNamed) => {
    const product = { catalogNumber: 'LB-2', manufacturerCode: 'AB' } as ProductSearchResult;
    expect(foundProduct({ product, catalogNumber, manufacturerCode })).toBe(isNamed ? product : undefined);
  },
);

// The multi-lot mark is the only difference from the reply that gives two options elsewhere.
it('refuses a quote without options', () => {
  expect(() => repairQuote('quote', reply({ Is_Multi_Lot__c: true }))).toThrow();
});

// A tax of 0 is known and shows as $0.00, while an empty tax object keeps the total at 100 but
// shows the text.
it('adds up what is known', () => {
  const [option] = repairQuote('quote', reply()).options;
  const shown = ({ order, tax }: ReturnType<typeof orderAmounts>) => [order.Total__c, tax];
  expect(shown(quoteAmounts(undefined, undefined))).toEqual([undefined, 'Calculated at Checkout']);
  expect(shown(quoteAmounts(100, 12.5))).toEqual([112.5, '$12.50']);
  expect(shown(orderAmounts({ option }))).toEqual([undefined, 'Calculated at Checkout']);
  expect(shown(orderAmounts({ option, tax: {} }))).toEqual([100, 'Calculated at Checkout']);
  expect(shown(orderAmounts({ option, tax: { taxAmount: 0 } }))).toEqual([100, '$0.00']);
});

it("sends an order for the quote's account, in the organisation's order and without a tax where none is known", async () => {
  // The empty reply is enough, as the submit needs no field of it.
  const apex = vi.fn().mockResolvedValue({});
  TestBed.configureTestingModule({
    providers: [
      { provide: BackendClient, useValue: { apex } },
      {
        provide: GeneralDataService,
        useValue: { getWebsite: () => ({ Id: 'site' }), getPermissions: () => ({ allowSms: true, showPrices: false }) },
      },
    ],
  });
  const quote = repairQuote('quote', reply());
  await TestBed.inject(RepairRequests).submitRepairOrder({
    quote,
    option: quote.options[1],
    shippingOption: new ShippingMatrixEntryWrapper({ entry: { Id: 'truck', Method__c: 'Truck' } }),
    shippingAddress: new Address({ Address_Line_1__c: '1 Main', City__c: 'Pellam', State__c: 'OH', Zip__c: '43074' }),
    contact: { name: 'typed', phone: '1', record: { Name: 'Ines', Phone: '2' } },
    requiredBy: '2031-02-01',
    email: 'a@x',
    recipients: 'b@x\nc@x',
  });
  // The third argument of apex is the body. The second address line and the tax are missing
  // because undefined keys drop out of JSON, and the line break between the recipients has become
  // a comma.
  expect(JSON.stringify(apex.mock.lastCall![2])).toBe(
    '{"websiteId":"site","accountId":"account","shipAddressLine1":"1 Main","shipAddressCity":"Pellam",' +
      '"shipAddressState":"OH","shipAddressZip":"43074","shippingMatrixEntryId":"truck","carrier":null,' +
      '"carrierAccountNumber":null,"orderRequiredByDate":"02/01/2031","poNumber":"","jobName":"",' +
      '"emailAddress":"a@x","shippingInstructions":"","selectedSalesQuoteLineId":"2","additionalEmails":"b@x,c@x",' +
      '"allowSms":true,"showPrices":false,"contactName":"Ines","contactPhone":"2","version":2}',
  );
});
