/*
 * Pins down how custom fields are parsed, how entries are matched with a typed job and PO number,
 * and which texts the transaction and scan rows show.
 */
import type { ReportRow } from '../../components/report-entry/report-row';
import { isWanted, parseCustomFields, scanRow, transactionRow } from './report-rows';
import type { TransactionHistoryEntry } from './report-rows';

// Broken JSON, a non-list, blank names, blank values and null are dropped silently, while the
// number 0 survives as '0'.
it.each([
  [undefined, []],
  [' ', []],
  ['not a list', []],
  ['{"Truck":"1"}', []],
  [
    '[{"Truck":"1"},{"":"x"},{"Code":" "},null,{"Bay":0}]',
    [
      ['Truck', '1'],
      ['Bay', '0'],
    ],
  ],
])('reads of the custom fields %j what can be read', (text, fields) => {
  expect(parseCustomFields(text)).toEqual(fields);
});

// Case and outer blanks do not matter, but part of a name is not enough. The last case fails
// because the entry has no PO number to compare with '7'.
it.each([
  ['Shop', null, true],
  [' shop ', '  ', true],
  ['Sho', null, false],
  ['shop', '7', false],
])('finds a job by %j and a PO number by %j: %s', (jobName, poNumber, isFound) => {
  expect(isWanted({ jobName: 'Shop', customFieldEntries: [] }, { jobName, poNumber })).toBe(isFound);
});

it('shows no quantities that the account hides, 0 as none among the scans only, and no codes', () => {
  const entry: TransactionHistoryEntry = {
    quantity: 0,
    price: 95.5,
    priceUom: 'M',
    transactionType: 'ScanOut',
    customFieldEntries: [],
    createdOn: '2026-01-05T15:04:00',
  };
  // Flattens figures and lines into pairs of label and value, figures first, so the order can be
  // checked as well.
  const texts = ({ figures, lines }: ReportRow) => [...figures, ...lines].map(({ label, value }) => [label, value]);
  expect(texts(transactionRow(entry, {}, {}))).toEqual(
    expect.arrayContaining([
      ['Quantity:', '0'],
      ['Created On:', '1/5/2026,\n3:04 PM'],
      ['Transaction Type:', 'Scan Out'],
      ['Price:', '$95.50 per thousand'],
    ]),
  );
  expect(texts(scanRow(entry, {})).slice(0, 3)).toEqual([
    ['Qty:', '--'],
    [undefined, 'Scan Out'],
    [undefined, '1/05/2026'],
  ]);
  // This form of date is not read, and the row shows dashes instead of failing.
  const [, , undated] = texts(scanRow({ ...entry, createdOn: '5/31/2024 10:00 AM' }, {}));
  expect(undated).toEqual([undefined, '--']);
  expect(
    JSON.stringify([transactionRow(entry, { HideQtyOrdered: true }, {}), scanRow(entry, { HideQtyOrdered: true })]),
  ).not.toMatch(/Qty|Quantity/);
});
