import { TestBed } from '@angular/core/testing';
import { Address } from '../../models/address';
import { EmailUtil } from '../../models/email-util';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ActiveCart } from '../cart/active-cart';
import type { CartSetting } from '../cart/active-cart';
import { CheckoutRequests } from './checkout-requests';
import { confirmationSentence } from './verification/recipients';

it.each([
  ['', '', undefined],
  [' a@x ', 'a@x', 'a@x.'],
  ['a@x ;\n b@x', 'a@x;b@x', 'a@x, and b@x.'],
  ['a@x\nb@x, c@x;', 'a@x,b@x,c@x;', 'a@x, b@x, and c@x.'],
])('sends the confirmation to %j', (typed, sent, named) => {
  expect(EmailUtil.compactEmails(typed)).toBe(sent);
  expect(confirmationSentence(sent)).toBe(named && `An email confirmation has been sent to ${named}`);
});

describe('requests', () => {
  const apex = vi.fn();
  const data = {
    activeCart: { Id: 'cart' },
    website: { Id: 'site' },
    activeProfitCenter: { Id: 'branch', PC_Location_Number__c: '0417' },
  };
  let requests: CheckoutRequests;
  beforeEach(() => {
    vi.resetAllMocks();
    TestBed.configureTestingModule({
      providers: [
        { provide: BackendClient, useValue: { apex } },
        { provide: ActiveCart, useValue: { id: 'cart', set: ({ send }: CartSetting<unknown>) => send('cart') } },
        {
          provide: GeneralDataService,
          useValue: {
            cartContext: () => ({ accountId: '20180' }),
            getPermissions: () => ({ allowSms: false }),
            getActiveCart: () => data.activeCart,
            getWebsite: () => data.website,
            getActiveProfitCenter: () => data.activeProfitCenter,
            requireActiveAccount: () => ({ Id: 'account' }),
          },
        },
      ],
    });
    requests = TestBed.inject(CheckoutRequests);
  });

  it('clears what an earlier try may have left with the organisation', async () => {
    const shipTo = new Address({ Address_Line_1__c: '1 Main', City__c: 'Pellam', State__c: 'OH', Zip__c: '43074' });
    await requests.saveShippingInfo({
      shipTo,
      billTo: Address.emptyAddress(),
      shippingInstructions: '',
      carrierName: null,
      contactName: 'Gus',
    });
    const [, , body] = apex.mock.calls[0];
    expect(body).toMatchObject({ accountId: 'account', carrierName: null });
    expect(body.webOrderJson).toBe(
      '{"Ship_Address_Line_1__c":"1 Main","Ship_To_Address_Line_2__c":null,"Ship_Address_City__c":"Pellam","Ship_Address_State__c":"OH",' +
        '"Ship_Address_Zip__c":"43074","Bill_To_Address_Line_1__c":null,"Bill_To_Address_Line_2__c":null,' +
        '"Bill_To_Address_City__c":null,"Bill_To_Address_State__c":null,"Bill_To_Address_Zip__c":null,' +
        '"Required_By_Date_Field__c":null,"Customer_PO_Number__c":null,"Job_Name__c":null,' +
        '"Ship_Instructions__c":"","Ship_To_Contact_Name__c":"Gus","Ship_To_Contact_Phone__c":null}',
    );
  });

  it.each([
    ['as it is kept', { Required_By_Date_Field__c: '05/31/2024', Job_Name__c: 'Annex' }, true],
    ['with another job', { Required_By_Date_Field__c: '05/31/2024', Job_Name__c: 'Barn' }, false],
    ['without a day', { Job_Name__c: 'Annex' }, false],
  ])('finds out by the order, %s, whether delivery details have arrived', async (_, fields, isStored) => {
    const currentWebOrder = { ...fields, Ship_To_Contact_Name__c: 'Gus' };
    Object.assign(TestBed.inject(ActiveCart), {
      set: ({ find }: CartSetting<unknown>) => find(),
      readCart: async () => ({ currentCart: { Id: 'cart' }, currentWebOrder }),
    });
    const saved = await requests.saveShippingInfo({
      shipTo: Address.emptyAddress(),
      billTo: Address.emptyAddress(),
      requiredBy: '2024-05-31',
      jobName: 'Annex ',
      shippingInstructions: '',
      contactName: 'Gus',
    });
    expect(saved).toEqual(isStored ? { Id: 'cart' } : undefined);
  });

  it('leaves the token out of an order on account', async () => {
    await requests.submitOrderVerification(undefined, '', 'then');
    const body = JSON.parse(JSON.stringify(apex.mock.calls[0][2]));
    expect(body).toMatchObject({ accountId: '20180', cartLastModifiedDate: 'then', version: '2' });
    expect(body).not.toHaveProperty('tokenId');
  });
});
