/*
 * Checks the account picker through its rendered rows: what a search finds, and when the "All" row
 * is there. Each test opens the page with its inputs and gets back a function that types a text
 * and returns the rows' texts.
 */
import { TestBed } from '@angular/core/testing';
import { IonNav } from '@ionic/angular';
import { Messages } from '../../services/messages';
import { StackFrame } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { AccountPickerPage } from './account-picker.page';

const account = (name?: string, number?: string) => ({
  Id: [name, number].filter(Boolean).join(' '),
  Account_Name__c: name,
  Account_Number_for_Display__c: number,
});
/**
 * Covers a match by name, a match by number, an account without a number and one without a name.
 */
const accounts = [
  account('Abbot Shop', '100-1'),
  account('Mill Race', '9AB-2'),
  account('Depot'),
  account(undefined, '7'),
];
const getPermissibleAccounts = vi.fn();

async function open(params: object) {
  TestBed.configureTestingModule({
    providers: [
      ...[IonNav, Messages, StackFrame].map((provide) => ({ provide, useValue: {} })),
      { provide: GeneralDataService, useValue: { getPermissibleAccounts } },
    ],
  });
  const fixture = TestBed.createComponent(AccountPickerPage);
  // Inputs are set before the first rendering because the page starts its list in `ngOnInit`,
  // which reads `accounts`.
  for (const [name, value] of Object.entries(params)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const field = element.querySelector('input')!;
  return async (text: string) => {
    field.value = text;
    field.dispatchEvent(new Event('input'));
    await fixture.whenStable();
    return [...element.querySelectorAll('.row')].map((row) => row.textContent);
  };
}

it('finds the given accounts by name or number', async () => {
  const find = await open({ accounts });
  expect(await find('')).toEqual(['All', 'Abbot Shop 100-1', 'Mill Race 9AB-2', 'Depot', '7']);
  // "ab" is found in the name Abbot and in the number 9AB-2, whatever the case. "All" stays
  // although it doesn't match.
  expect(await find('ab')).toEqual(['All', 'Abbot Shop 100-1', 'Mill Race 9AB-2']);
  expect(await find('mill ')).toEqual(['All', 'Mill Race 9AB-2']);
  // The trailing space counts. "Mill Race" contains "mill ", but Depot has nothing after its name,
  // so only "All" is left.
  expect(await find('depot ')).toEqual(['All']);
  expect(getPermissibleAccounts).not.toHaveBeenCalled();
});

it('offers no "All" where it would mean nothing', async () => {
  const find = await open({ accounts, hideAll: true });
  expect([await find('7'), await find('none')]).toEqual([['7'], []]);
});
