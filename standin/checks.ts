import { refuse, Refusal } from './errors';
import { seesList } from './lists';
import type { Caller, Check, Checked, Org, Shape } from './org';
import type { permissionNames } from './records';
import type { AnyRow, Row } from './store';
import { roleOf } from './users';

const typed =
  <T>(type: string): Check<T> =>
  (value, name) =>
    typeof value === type ? (value as T) : refuse(`${name} must be a ${type}`);

export const text = typed<string>('string');
export const number = typed<number>('number');
export const flag = typed<boolean>('boolean');

/** A text with something in it. */
export const filled: Check<string> = (value, name, caller) =>
  text(value, name, caller).trim() ? (value as string) : refuse(`${name} must not be empty`);

export const oneOf =
  <T>(...values: T[]): Check<T> =>
  (value, name) =>
    values.includes(value as T) ? (value as T) : refuse(`${name} must be one of ${values.join(', ')}`);

/** A day like 12/31/2024; the handler gets 2024-12-31. */
export const day: Check<string> = (value, name) => {
  const [, month, day, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(String(value)) ?? [];
  if (year && !Number.isNaN(Date.parse(`${year}-${month}-${day}`))) return `${year}-${month}-${day}`;
  return refuse(`${name} must be a day like 12/31/2024`);
};

/** Missing and null count as not given. */
export const optional =
  <T>(check: Check<T>): Check<T | undefined> =>
  (value, name, caller) =>
    value === undefined || value === null ? undefined : check(value, name, caller);

export const list =
  <T>(check: Check<T>): Check<T[]> =>
  (value, name, caller) =>
    Array.isArray(value)
      ? value.map((entry, at) => check(entry, `${name}[${at}]`, caller))
      : refuse(`${name} must be a list`);

/** A JSON text of something; the handler gets what it says. */
export const json =
  <T>(check: Check<T>): Check<T> =>
  (value, name, caller) =>
    check(JSON.parse(text(value, name, caller)), name, caller);

/** Texts by names that nobody knows beforehand. */
export const texts: Check<Record<string, string>> = (value, name, caller) => {
  const members = Object.keys(shape({})(value, name, caller) && (value as object));
  return shape(Object.fromEntries(members.map((member) => [member, text])))(value, name, caller);
};

export const shape =
  <S extends Shape>(members: S): Check<Checked<S>> =>
  (value, name, caller) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) refuse(`${name} must be an object`);
    const entries = Object.entries(members).map(([member, check]) => [
      member,
      check((value as Record<string, unknown>)[member], member, caller),
    ]);
    return Object.fromEntries(entries) as Checked<S>;
  };

/** The id of an existing record; the handler gets the record. */
export const record =
  <N extends string>(object: N): Check<Row<N>> =>
  (value, name, { org }) =>
    org.store.get(object, value) ?? refuse(`${name} is not the id of a ${object}`);

/** The id of a record that belongs to the user; the handler gets the record. */
export const own =
  <N extends string>(object: N): Check<Row<N>> =>
  (value, name, caller) => {
    const row = record(object)(value, name, caller);
    return belongs(caller, object, row as AnyRow) ? row : refuse(`${name} is not the id of a ${object} of yours`);
  };

const owners = ['OwnerId', 'Cart_Owner__c', 'User__c', 'Contact__c'];
// An order belongs to everyone who acts for its account, not to the buyer alone.
const parents = ['PC_Customer_Account__c', 'Cart__c', 'Account__c', 'Customer__c', 'Job__c', 'Sales_Quote__c'];

/** A record is the user's own when it names the user or the Contact as its owner, or else when its parent is. */
export function belongs({ org, user }: Caller, object: string, row: AnyRow): boolean {
  const mine = [user.Id, user.ContactId];
  if (mine.includes(row.Id)) return true;
  // Whoever sees a list may use and change it.
  if (object === 'Cart__c' && row['Catalog_Name__c']) return seesList(org.store, user, row as Row<'Cart__c'>);
  if (object === 'PC_Customer_Account__c')
    return permissibleAccounts(org, user).some((account) => account.Id === row.Id);
  const owner = owners.find((field) => row[field]);
  if (owner) return mine.includes(row[owner] as string);
  const parent = org.store.refer(row[parents.find((field) => row[field]) ?? '']);
  return !!parent && belongs({ org, user }, parent.object, parent.row);
}

/** Refuses what the user's administrator has hidden. */
export function demand({ org, user }: Caller, permission: (typeof permissionNames)[number]): void {
  const [permissions] = org.store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
  if (!permissions?.[permission])
    throw new Refusal(403, 'INSUFFICIENT_ACCESS', 'Your administrator has not given you access to this');
}

/** The accounts a user may act for: all of the customer's, or those given one by one. */
export function permissibleAccounts({ store }: Org, user: Row<'User'>): Row<'PC_Customer_Account__c'>[] {
  const contact = store.get('Contact', user.ContactId);
  const given = new Set(
    store.find('Contact_Account__c', (row) => row.Contact__c === contact?.Id).map((row) => row.Account__c),
  );
  const all = contact?.Access_Accounts__c || roleOf(store, user) === 'Administrator';
  return store.find(
    'PC_Customer_Account__c',
    (row) => given.has(row.Id) || (all && row.Customer__c === contact?.AccountId),
  );
}

export const isEmail = (address: string) => /^[^\s@<>]+@[^\s@<>]+\.[^\s@<>.]+$/.test(address);
