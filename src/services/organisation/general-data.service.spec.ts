import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Account, GeneralData } from '../../models/general-data';
import { BackendError } from '../backend-error';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import { Messages } from '../messages';
import { BackendClient } from './backend-client';
import { GeneralDataService } from './general-data.service';

const session = { accessToken: 'a', refreshToken: 'r', instanceURL: 'https://org.example', userId: 'u' };
const shop = { Id: '1', PC_Account_Number__c: '100', Account_Type__c: 'Shop' } as Account;
const job = { Id: '2', PC_Account_Number__c: '200', Account_Type__c: 'Job' } as Account;
const hidden = { Id: '3', Account_Type__c: 'Shop', Hide_On_Portal__c: true } as Account;
const data = { activeCart: { Id: 'cart' }, vmiEnabledAccountIds: ['200'], website: { Id: 'w' } };

describe('GeneralDataService', () => {
  const apex = vi.fn();
  const query = vi.fn();
  const dismissed = vi.fn(async () => undefined);
  const messages = { alert: vi.fn(async () => ({ onDidDismiss: dismissed })) };
  const isOnline = signal(true);
  let service: GeneralDataService;

  beforeEach(() => {
    isOnline.set(true);
    messages.alert.mockClear();
    query.mockReset().mockRejectedValue(new BackendError(0, ''));
    apex
      .mockReset()
      .mockImplementation(async (_method, path) =>
        path === '/Mobile/GeneralData' ? JSON.stringify(JSON.stringify(data)) : [job, shop],
      );
    TestBed.configureTestingModule({
      providers: [
        { provide: BackendClient, useValue: { apex, query, connect: vi.fn() } },
        { provide: Messages, useValue: messages },
        { provide: DeviceUtil, useValue: { isOnline } },
      ],
    });
    service = TestBed.inject(GeneralDataService);
  });

  it('loads the data, also when it was encoded twice', async () => {
    await service.createDataService(session);
    await service.getGeneralDataLoadingStatus();
    expect(service.getActiveCart().Id).toBe('cart');
    expect(service.getPermissibleVmiAccounts()).toEqual([job]);
  });

  it('says in requests that a flag is off which nobody has filled in', async () => {
    const given = { isCpnEnabled: null, permissions: { showPrices: true, showColumn3Prices: null } };
    const activeProfitCenter = { Id: 'branch' };
    apex.mockImplementation(async (_method, path) =>
      path === '/Mobile/GeneralData' ? JSON.stringify({ ...data, ...given, activeProfitCenter }) : [shop],
    );
    await service.createDataService(session);
    expect(service.cartContext()).toMatchObject({ isCpnEnabled: false, showPrices: true, showColumn3Prices: false });
  });

  it('asks at once for what needs no other reply', async () => {
    const both = new Promise<void>((asked) =>
      apex.mockImplementation(async (_method, path) => {
        if (path !== '/Mobile/GeneralData') return (asked(), [job]);
        await both;
        return JSON.stringify(data);
      }),
    );
    await service.createDataService(session);
    expect(service.originalPermissibleAccounts()).toEqual([job]);
  });

  it('ends the waiting for a load that a later one has overtaken', async () => {
    apex.mockImplementationOnce(() => new Promise(() => undefined));
    void service.createDataService(session);
    const first = service.getGeneralDataLoadingStatus();
    await service.createDataService(session);
    await expect(first).resolves.toBeUndefined();
  });

  it('keeps a cart that was changed while the data were on their way', async () => {
    await service.createDataService(session);
    let answer: (text: string) => void = () => undefined;
    apex.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
    const loading = service.getGeneralData();
    service.setActiveCart({ Id: 'cart', Total_Cart_Items__c: 3 });
    answer(JSON.stringify(data));
    await loading;
    expect(service.getActiveCart().Total_Cart_Items__c).toBe(3);
  });

  it('acts for the account that the cart is for, also when it has to be looked for', async () => {
    await service.createDataService(session);
    service.originalPermissibleAccounts.set([{ Id: 'quoted', PC_Account_Number__c: '7' }]);
    service.setActiveCart({ Id: 'cart', Account__c: 'quoted' });
    expect(service.data()?.activeAccount?.PC_Account_Number__c).toBe('7');
    apex.mockResolvedValueOnce([{ Id: 'closed', PC_Account_Number__c: '8' }]);
    expect(await service.useAccountOf({ Id: 'cart', Account__c: 'closed' })).toBe(true);
    expect(service.data()?.activeAccount?.PC_Account_Number__c).toBe('8');
    expect(await service.useAccountOf({ Id: 'cart' })).toBe(false);
  });

  it('keeps the account where the cart names none that the user may act for', async () => {
    await service.createDataService(session);
    service.setActiveAccount(job);
    apex.mockClear().mockRejectedValueOnce(new BackendError(0, ''));
    for (let change = 0; change < 3; change++) {
      expect(await service.useAccountOf({ Id: 'cart', Account__c: 'customer' })).toBe(false);
      expect(service.requireActiveAccount()).toBe(job);
    }
    expect(apex).toHaveBeenCalledTimes(2); // again after a failure, but not after each change of the cart
    service.setActiveAccount({ Id: 'customer' });
    expect(() => service.requireActiveAccount()).toThrow('no number');
  });

  it('knows the accounts without a connection too', async () => {
    isOnline.set(false);
    service.data.set(data as unknown as GeneralData);
    service.originalPermissibleAccounts.set([job, shop]);
    expect(service.getPermissibleVmiAccounts()).toEqual([job]);
    expect(await service.getPermissibleAccounts(true)).toEqual([job, shop]);
    expect(apex).not.toHaveBeenCalled();
  });

  it.each<[string, Partial<Account> | undefined, Account[] | null, string | undefined]>([
    ['the one last chosen, listed or not', { Id: '9', Account_Name__c: 'Mine' }, [job], '9'],
    ['a shop in place of none', undefined, [job, shop], '1'],
    ['a shop in place of a placeholder', { Id: '9', Account_Name__c: 'Not Logged In' }, [job, shop], '1'],
    ['the first visible one without a shop', { ...hidden }, [hidden, job], '2'],
    ['none without a visible one', { Id: '9', Account_Name__c: 'Mine' }, [hidden], undefined],
    ['none without a list', { Id: '9', Account_Name__c: 'Mine' }, null, undefined],
  ])('acts for %s', (_case, activeAccount, accounts, expected) => {
    service.data.set({ activeAccount } as GeneralData);
    service.originalPermissibleAccounts.set(accounts);
    expect(service.getActiveAccount()?.Id).toBe(expected);
    expect(messages.alert).not.toHaveBeenCalled();
  });

  it('tells a user without an account once, then logs out', async () => {
    const logout = vi.fn();
    TestBed.inject(EventBus).on('doLogout', logout);
    apex.mockImplementation(async (_method, path) =>
      path === '/Mobile/GeneralData' ? JSON.stringify(data) : [hidden],
    );
    await service.createDataService(session);
    await service.createDataService(session);
    await vi.waitFor(() => expect(logout).toHaveBeenCalledTimes(1));
    expect(messages.alert).toHaveBeenCalledTimes(1);
  });
});
