import { provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonNav } from '@ionic/angular';
import { Address } from '../../models/address';
import { StackFrame } from '../../services/navigation/page-stack';
import { amongKnown } from './address-util';
import { DeliveryFormComponent } from './delivery-form.component';
import { listAddresses } from './shipping-addresses/address-lists';
import { matchingContacts } from './shipping-contact/shipping-contact.page';

describe('addresses to choose from', () => {
  const record = (Id: string) => ({ Id, Address_Line_1__c: Id });
  const reply = { savedAddresses: [record('a'), record('b')], accountAddresses: [record('b'), record('c')] };
  const shown = (type: 'Shipping' | 'Billing', id?: string) => {
    const { saved, account, selected } = listAddresses(reply, type, id ? new Address(record(id)) : undefined);
    return [
      ...[saved, account].map((list) => list.map((each) => each.checkoutAddressId).join('')),
      selected?.checkoutAddressId,
    ];
  };

  it.each([
    ['Shipping', 'b', ['ba', 'c', 'b']],
    ['Shipping', 'c', ['ab', 'cb', 'c']],
    ['Shipping', 'x', ['ab', 'bc', undefined]],
    ['Shipping', undefined, ['ab', 'bc', undefined]],
    ['Billing', 'b', ['a', 'c', undefined]],
  ] as const)('%s, now at %s: %j', (type, current, lists) => expect(shown(type, current)).toEqual(lists));
});

it('knows the address of an order again, which comes without its country', () => {
  const place = { City__c: 'Bellhaven', State__c: 'OH', Zip__c: '43015' };
  const saved = { Id: 'a', Address_Line_1__c: '31 Cooperage Way', Address_Line_2__c: null, Country__c: 'US', ...place };
  const ordered = (street: string, suite?: string) => {
    const order = { Id: 'order', Ship_Address_Line_1__c: street, Ship_To_Address_Line_2__c: suite, ...place };
    return amongKnown(new Address(order), { savedAddresses: [saved] }).checkoutAddressId;
  };
  expect(ordered('31 COOPERAGE WAY')).toBe('a');
  expect(ordered('31 Cooperage Way', 'Suite 2')).toBe('order');
});

it('finds a contact by name or phone', () => {
  const contacts = [{ Full_Name__c: 'Ines' }, { Full_Name__c: 'Gus', Phone: '(614) 555-0162' }, { Phone: '7' }];
  expect(['ine', '0162', '', 'x'].map((term) => matchingContacts(contacts, term).length)).toEqual([1, 1, 3, 0]);
});

it.each([
  [false, ['', '', 'Please enter a date that is not in the past.']],
  [true, ['', "Required by must be after today's date.", "Required by must be after today's date."]],
])('marks a day that has come while the page was open (has to lie ahead: %s)', async (notToday, problems) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 4, 23) });
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: IonNav, useValue: {} },
      { provide: StackFrame, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(DeliveryFormComponent);
  const inputs = { details: { requiredBy: '2026-03-05' }, info: {}, options: [], showCosts: true, allRequired: true };
  for (const [name, value] of Object.entries({ ...inputs, notToday })) fixture.componentRef.setInput(name, value);
  const shown = [];
  for (const day of [4, 5, 6]) {
    vi.setSystemTime(new Date(2026, 2, day, 23));
    fixture.componentInstance.check();
    await fixture.whenStable();
    const row: HTMLElement = fixture.nativeElement.querySelector('form-row:has(date-field)');
    shown.push(row.querySelector('.form-error')?.textContent ?? '');
  }
  vi.useRealTimers();
  expect(shown).toEqual(problems);
});
