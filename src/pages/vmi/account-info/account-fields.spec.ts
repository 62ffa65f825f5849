/*
 * Checks the order of an account's own fields after the five standard ones, and that
 * enteredFields() and customFields() translate values there and back.
 */
import type { VmiAccount } from '../../../models/vmi-account';
import { accountFields, customFields, enteredFields } from './account-fields';

const field = (name: string, displayOrder?: string | null, values?: string[]) => ({
  name,
  displayOrder,
  values,
  type: values ? 'Pick List' : 'Text Field',
});
const account = {
  CustomFields: {
    CustomFields: [field('Truck', '2', ['7', '9']), field('Bay', ''), field('notes', 'No. 10'), field('Shift')],
  },
} as VmiAccount;

it("asks for the account's own fields in its order", () => {
  const labels = accountFields(account).map(({ label }) => label);
  // Only digits count: 'No. 10' is 10, and an empty or absent place is 0. So Bay and Shift lead,
  // then Truck at 2 and notes at 10.
  expect(labels.slice(5)).toEqual(['Bay', 'Shift', 'Truck', 'notes']);
  expect(accountFields()).toHaveLength(5);
});

const none = { Truck: '', Bay: '', notes: '', Shift: '' };

it('keeps what is filled in under the names of the fields, and finds it there again', () => {
  const entered = enteredFields(account, { ' truck ': '9', Bay: 'B ', notes: 'own' });
  // The account's own "notes" has a control named "2-notes", so the standard one does not
  // overwrite it.
  expect(customFields(account, { ...entered, notes: 'standard' })).toEqual({
    ...none,
    Truck: '9',
    Bay: 'B ',
    notes: 'own',
  });
  // '8' is not among Truck's choices, and a blank counts as empty.
  expect(customFields(account, enteredFields(account, { Truck: '8', Shift: ' ' }))).toEqual(none);
  expect(customFields(undefined, {})).toEqual({});
});
