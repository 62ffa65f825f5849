/*
 * Checks how backend records become addresses, profiles and sort options. The address cases cover
 * which source field wins, when an address may be created and how it reads as one line of text.
 */
import { Address } from './address';
import { SortOption } from './sort-option';
import { UserProfile } from './user-profile';

describe('an address', () => {
  it('takes each part from the first filled field that may hold it', () => {
    const address = new Address({
      Address_Line_1__c: '',
      Street_Address_1__c: '12 Mill Road',
      Ship_To_Address_City__c: 'Dayton',
      Nickname__c: 'Yard',
      Name__c: 'A-17',
      Default_Shipping__c: 'true',
      Shipping__c: true,
    });
    expect(address).toMatchObject({ addressLine1: '12 Mill Road', city: 'Dayton', nickname: 'Yard' });
    // The text "true" does not set the default flag, while the boolean true sets the shipping one.
    expect([address.defaultShipping, address.isShipping]).toEqual([false, true]);
  });

  it('leaves the suite number of the billing address to the billing address', () => {
    const billing = { Bill_To_Address_Line_1__c: '1 Main Street', Bill_To_Address_Line_2__c: 'Suite 9' };
    const shipTo = { Ship_To_Address_Line_1__c: '12 Mill Road', ...billing };
    // The street comes from the ship-to fields, so a suite taken from the billing fields would
    // join two different places.
    expect(new Address(shipTo).addressLine2).toBeUndefined();
    expect(new Address(billing).addressLine2).toBe('Suite 9');
    // The second argument makes the billing fields win over the ship-to street.
    expect(new Address(shipTo, true)).toMatchObject({ addressLine1: '1 Main Street', addressLine2: 'Suite 9' });
  });

  it('needs a street, city, state and zip', () => {
    const source = { Address_Line_1__c: '12 Mill Road', City__c: 'Dayton', State__c: 'OH', Zip__c: '45402' };
    expect(Address.createNew(source)?.city).toBe('Dayton');
    // A state of blanks counts as missing.
    expect(Address.createNew({ ...source, State__c: '  ' })).toBeNull();
    // Asked for a billing address, it finds none, since the source has no billing fields.
    expect(Address.createNew(source, true)).toBeNull();
    // An empty address counts as valid although createNew refuses one with a missing part.
    expect([Address.emptyAddress().isValid(), Address.emptyAddress().addressString()]).toEqual([true, '']);
  });

  it.each([
    [{ Zip__c: '45402' }, '45402'],
    [{ Address_Line_1__c: '12 Mill Road', Zip__c: '45402' }, '12 Mill Road 45402'],
    [
      {
        Address_Line_1__c: '12 Mill Road',
        Address_Line_2__c: 'Dock 4',
        City__c: 'Dayton',
        State__c: 'OH',
        Zip__c: '45402',
        Country__c: 'US',
      },
      '12 Mill Road, Dock 4, Dayton, OH 45402, US',
    ],
  ])('%j reads %s', (source, text) => expect(new Address(source).addressString()).toBe(text));
});

it('a profile that was not found is empty', () => {
  // JSON.stringify leaves out undefined members, so "{}" shows that no field got a value.
  expect(JSON.stringify(new UserProfile({ totalSize: 0, records: [] }))).toBe('{}');
  const user = { Phone: '555', Contact: { Default_Account__c: 'a1' } };
  // The phone comes from the user's record, the account from the contact inside it.
  expect(new UserProfile({ totalSize: 1, records: [user] })).toMatchObject({
    phoneNumber: '555',
    defaultAccountId: 'a1',
  });
});

it('sorts each field both ways', () => {
  const options = SortOption.createSortOptions([
    ['Username', 'Username'],
    ['IsActive', 'Status'],
  ]);
  // String calls toString, which puts the arrow before the label, not the field name.
  expect(options.map(String)).toEqual(['↑ Username', '↓ Username', '↑ Status', '↓ Status']);
});
