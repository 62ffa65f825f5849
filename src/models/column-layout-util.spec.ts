import { ColumnLayoutUtil } from './column-layout-util';

const keys = (columns: number, ...items: object[]) =>
  ColumnLayoutUtil.packItemsIntoList(columns, ...items).map((row) => row.map(({ key }) => key).join());
const five = ['1', '2', '3', '4', '5'].map((key) => ({ key }));

it.each([
  [1, five, ['1', '2', '3', '4', '5']],
  [2, five, ['1,4', '2,5', '3']],
  [2, five.slice(0, 1), ['1']],
  [2, [], []],
  [
    2,
    [
      { key: 'Y', label: 'X' },
      { key: 'gone', condition: undefined },
      { key: 'Z', condition: 1 },
    ],
    ['X,Z'],
  ],
])('arranges items in %s columns: %j', (columns, items, rows) => expect(keys(columns, ...items)).toEqual(rows));
