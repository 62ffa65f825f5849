import type { Contact } from '../../models/general-data';
import { defaultTabs } from '../tabs/tab-options';

/** The three stored titles, with null for one that is no longer offered. Fewer than three give the defaults. */
export function storedChoice(contact: Contact, titles: string[]): (string | null)[] {
  const stored = [contact.Mobile_Tab_1__c, contact.Mobile_Tab_2__c, contact.Mobile_Tab_3__c].filter(
    (title): title is string => title !== null && title !== undefined,
  );
  return stored.length < 3 ? defaultTabs : stored.map((title) => (titles.includes(title) ? title : null));
}

/** The titles that the select at a place offers: all but those chosen in the other two. */
export function offeredTitles(titles: string[], chosen: (string | null)[], place: number): string[] {
  return titles.filter((title) => {
    const at = chosen.indexOf(title);
    return at < 0 || at === place;
  });
}
