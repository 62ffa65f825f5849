import { addDays, formatISO } from 'date-fns';
import { expect, it } from 'vitest';
import { runSoql } from './soql';
import { Store } from './store';

const store = new Store();
const day = (offset: number) => formatISO(addDays(new Date(), offset), { representation: 'date' });
const acme = store.insert('Account', { Name: "O'Hara Electric", ZUV_Customer_ID__c: '1' });
const ada = store.insert('Person', { Name: 'Ada', AccountId: acme.Id });
for (const [Name, Total__c, Due__c, Tags__c, Contact__c, Open__c] of [
  ['A-1', 5, day(0), 'rush;vmi', ada.Id, true],
  ['A-2', 10, day(-2), 'rush', null, false],
  ['B_1', 20, day(-40), null, ada.Id, null],
  ['B21', null, null, 'vmi', null, null],
] as const) {
  store.insert('Order__c', { Name, Total__c, Due__c, Tags__c, Contact__c, Open__c });
}

const names = (condition: string) =>
  runSoql(store, `SELECT Name FROM Order__c ${condition}`, '')
    .records.map((record) => record['Name'])
    .join(' ');

it.each([
  ["WHERE name = 'a-1'", 'A-1'],
  ["WHERE Name IN ('A-1', 'B21') AND Total__c != null", 'A-1'],
  ["WHERE Name NOT IN ('A-1', 'B21')", 'A-2 B_1'],
  ["WHERE Name = 'A-1' OR Name = 'A-2' AND Total__c > 100", 'A-1'],
  ["WHERE (Name = 'A-1' OR Name = 'A-2') AND Total__c > 5", 'A-2'],
  ["WHERE (NOT Name LIKE 'A%') AND Total__c >= 20", 'B_1'],
  ["WHERE NOT (Name LIKE 'A%' OR Total__c = 20)", 'B21'],
  ["WHERE Name LIKE 'B\\_1'", 'B_1'],
  ["WHERE Name LIKE 'b_1'", 'B_1 B21'],
  ['WHERE Open__c = false', 'A-2 B_1 B21'],
  ['WHERE Total__c != 10 AND Total__c <= 20', 'A-1 B_1'],
  ["WHERE Contact__r.Account.Name = 'O\\'Hara Electric'", 'A-1 B_1'],
  ["WHERE Contact__c IN (SELECT Id FROM Person WHERE Name = 'Ada')", 'A-1 B_1'],
  ["WHERE Tags__c INCLUDES ('rush;vmi', 'none')", 'A-1'],
  ["WHERE Tags__c EXCLUDES ('rush')", 'B_1 B21'],
  ['WHERE Due__c = TODAY', 'A-1'],
  ['WHERE Due__c = LAST_N_DAYS:3', 'A-1 A-2'],
  ['WHERE Due__c < TODAY', 'A-2 B_1'],
  ['WHERE Due__c = N_DAYS_AGO:2', 'A-2'],
  [`WHERE Due__c >= ${day(-2)} AND Due__c <= ${day(0)}`, 'A-1 A-2'],
  [`WHERE LastModifiedDate = TODAY AND Due__c > ${day(-2)}`, 'A-1'],
  ['ORDER BY Total__c DESC NULLS LAST', 'B_1 A-2 A-1 B21'],
  ['ORDER BY Contact__r.Name NULLS LAST, Total__c DESC', 'B_1 A-1 B21 A-2'],
  ['ORDER BY Total__c LIMIT 2 OFFSET 1', 'A-1 A-2'],
])('%s', (condition, expected) => {
  expect(names(condition)).toBe(expected);
});

it('nests related records, spells fields as stored and fills gaps with null', () => {
  const query = "SELECT id, contact__r.account.name, contact__r.Id, New__c FROM order__c WHERE Name IN ('A-1', 'A-2')";
  const { records } = runSoql(store, query, '/data');
  expect(records).toMatchObject([
    {
      attributes: { type: 'Order__c', url: `/data/sobjects/Order__c/${records[0]['Id']}` },
      Contact__r: { Id: ada.Id, Account: { Name: "O'Hara Electric", attributes: { type: 'Account' } } },
      New__c: null,
    },
    { Contact__r: null },
  ]);
});

it('counts, and lists children', () => {
  expect(runSoql(store, 'SELECT count() FROM Order__c WHERE Total__c > 5', '')).toEqual({
    totalSize: 2,
    done: true,
    records: [],
  });
  const [person] = runSoql(store, 'SELECT Id, (SELECT Name FROM Orders__r ORDER BY Name DESC) FROM Person', '').records;
  expect(person['Orders__r']).toMatchObject({ totalSize: 2, records: [{ Name: 'B_1' }, { Name: 'A-1' }] });
});

it.each([
  ['SELECT Id FRM Order__c', 'MALFORMED_QUERY'],
  ["SELECT Id FROM Order__c WHERE Name = 'O'Hara'", 'MALFORMED_QUERY'],
  ['SELECT Id FROM Nothing__c', 'INVALID_TYPE'],
])('refuses %s', (query, code) => {
  expect(() => runSoql(store, query, '')).toThrow(expect.objectContaining({ code, status: 400 }));
});
