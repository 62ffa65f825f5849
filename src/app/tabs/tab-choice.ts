import type { Contact } from '../../models/general-data';
import { defaultTabs, getPageWrapperFromTabTitle } from './tab-options';

function storedTitles({ Mobile_Tab_1__c, Mobile_Tab_2__c, Mobile_Tab_3__c }: Contact): string[] {
  return [Mobile_Tab_1__c, Mobile_Tab_2__c, Mobile_Tab_3__c].filter((title) => !!title) as string[];
}

/**
 * The titles of the three tabs that the user chose, or the default ones unless there are three. In place of one that
 * the user may not see stands the next default one.
 */
export function shownTitles(contact: Contact, permissible: string[]): string[] {
  const stored = storedTitles(contact);
  if (stored.length < 3) return defaultTabs;
  const spare = defaultTabs.filter((title) => !stored.includes(title));
  return stored.map((title) => (permissible.includes(title) ? title : spare.shift()!));
}

/** What the user changes: the tabs as shown, with null where the stored title exists no longer. */
export function tabChoice(contact: Contact, shown: string[]): (string | null)[] {
  const stored = storedTitles(contact);
  return shown.map((title, at) => (stored.length < 3 || getPageWrapperFromTabTitle(stored[at]) ? title : null));
}

/** The titles that the select at a place offers: all but those chosen in the other two. */
export function offeredTitles(titles: string[], chosen: (string | null)[], place: number): string[] {
  return titles.filter((title) => {
    const at = chosen.indexOf(title);
    return at < 0 || at === place;
  });
}
