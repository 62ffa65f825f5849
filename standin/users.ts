import { allowing, hiding } from './records';
import type { Permission, Records, Setting, Settings } from './records';
import type { Row, Store } from './store';

declare module './records' {
  interface Records {
    /** A shared list that a limited user sees who does not see them all. */
    Contact_Catalog__c: { Contact__c: string; Catalog__c: string };
  }
}

/** Each role as administrators know it, and its profile. */
export const roles = {
  Administrator: 'Partner Community User - Standard',
  Standard: 'Partner Community User - Light',
  Limited: 'Partner Community User - Limited',
} as const;
export type Role = keyof typeof roles;

export const settingNames = [...Object.keys(allowing), ...Object.keys(hiding)] as Setting[];

export function settingsOf(permissions: Record<Permission, boolean>): Settings {
  const read = (fields: Record<string, readonly Permission[]>, ifAllowed: boolean) =>
    Object.entries(fields).map(([field, [first]]) => [field, permissions[first] === ifAllowed]);
  return Object.fromEntries([...read(allowing, true), ...read(hiding, false)]) as Settings;
}

/** Only administrators manage users; the settings hold for limited users alone. */
export function permissionsOf(role: Role, settings: Settings): Partial<Record<Permission, boolean>> {
  const give = (fields: Record<string, readonly Permission[]>, ifSet: boolean) =>
    Object.entries(fields).flatMap(([field, names]) =>
      names.map((name) => [name, role !== 'Limited' || settings[field as Setting] === ifSet]),
    );
  return {
    ...Object.fromEntries([...give(allowing, true), ...give(hiding, false)]),
    showUsers: role === 'Administrator',
  };
}

export function roleOf(store: Store, user: Row<'User'>): Role {
  const profile = store.get('Profile', user.ProfileId)?.Name;
  return (Object.keys(roles) as Role[]).find((role) => roles[role] === profile)!;
}

/** Replaces what a Contact is linked with, such as the accounts of a limited user. */
export function link<N extends 'Contact_Account__c' | 'Contact_Catalog__c'>(
  store: Store,
  object: N,
  contactId: string,
  links: Omit<Records[N], 'Contact__c'>[],
): void {
  for (const { Id } of store.find(object, (old) => (old as { Contact__c: string }).Contact__c === contactId))
    store.delete(object, Id);
  for (const each of links) store.insert(object, { ...each, Contact__c: contactId } as never);
}
