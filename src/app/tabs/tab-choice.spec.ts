/*
 * Checks, for the same stored tabs, both the titles shown and the choice to edit.
 */
import { shownTitles, tabChoice } from './tab-choice';

// The third column is given only where the two differ: "Old Title" is shown as "Account" but
// chosen as null.
it.each([
  [
    ['Orders', 'Quotes', 'Account'],
    ['My Lists', 'Quotes', 'Account'],
  ], // hidden by the administrator
  [
    ['Old Title', 'Quotes', 'My Lists'],
    ['Account', 'Quotes', 'My Lists'],
    [null, 'Quotes', 'My Lists'],
  ],
  [
    ['Quotes', 'Jobs'],
    ['My Lists', 'Account', 'Contact'],
  ],
])('of the stored tabs %j shows %j', (stored, shown, choice = shown as (string | null)[]) => {
  // A row with two titles leaves the third field undefined.
  const [Mobile_Tab_1__c, Mobile_Tab_2__c, Mobile_Tab_3__c] = stored;
  const contact = { Id: 'c', Mobile_Tab_1__c, Mobile_Tab_2__c, Mobile_Tab_3__c };
  expect(shownTitles(contact, ['Quotes', 'Jobs', 'My Lists', 'Account', 'Contact'])).toEqual(shown);
  expect(tabChoice(contact, shown)).toEqual(choice);
});
