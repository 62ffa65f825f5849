import { serializeCustomFields } from './custom-fields';
import { DiscussionRelatedObjectType } from './discussion-related-object-type';
import { EmailUtil } from './email-util';
import { ItemQuantityUtil } from './item-quantity-util';
import { JsonUtil } from './json-util';
import { breakListIntoGroups, paginateList } from './list-util';
import { lookUp } from './look-up';
import { NumberUtil } from './number-util';
import { StringUtil } from './string-util';
import { TabOption } from './tab-option';

describe('texts', () => {
  it.each([
    [undefined, false, true],
    ['   ', false, true],
    [' a', true, false],
    [0, false, true],
    [7, false, false],
  ])('%j: not blank %s, blank %s', (value, notBlank, blank) => {
    expect([StringUtil.isNotBlank(value), StringUtil.isBlank(value)]).toEqual([notBlank, blank]);
  });

  it('compares without regard to case, trimming only when asked', () => {
    expect(StringUtil.lowercaseEquals('Will Call', 'will call')).toBe(true);
    expect(StringUtil.lowercaseEquals('Will Call', 'will call ')).toBe(false);
    expect(StringUtil.lowercaseEqualsTrim('Will Call', 'will call ')).toBe(true);
    expect(StringUtil.lowercaseEqualsTrim(' ', ' ')).toBe(false);
    expect(StringUtil.lowercaseContains('Wire Reels', ' reel ')).toBe(false);
    expect(StringUtil.lowercaseContainsTrim('Wire Reels', ' reel ')).toBe(true);
    expect(StringUtil.lowercaseContainsTrim('Wire Reels', ' ')).toBe(false);
  });

  it('shows a placeholder for a missing value, but not for zero', () => {
    expect(['  ', null, 0, 'x'].map((value) => StringUtil.formatValueDisplay(value))).toEqual(['--', '--', 0, 'x']);
  });

  it('makes a control name of a label', () => {
    expect(StringUtil.cleanFieldName('Wire Size (AWG)')).toBe('WireSizeAWG');
  });
});

describe('numbers', () => {
  it.each([
    [999, '999'],
    [1000, '1k'],
    [1250, '1.3k'],
    [1049, '1k'],
    [999_950, '1m'],
    [2_500_000, '2.5m'],
    [1e15, '1000t'],
    [12.345, '12.345'],
    [-5000, '-5000'],
  ])('abbreviates %d to %s', (value, text) => expect(NumberUtil.abbreviateNumber(value, 1)).toBe(text));

  it('reads the number at the start of a text, zero being none', () => {
    expect(['12.5 ft', '0.0', 'abc', -3, null].map(NumberUtil.parseFloat)).toEqual([
      12.5,
      undefined,
      undefined,
      -3,
      undefined,
    ]);
  });

  it('reads the digits of a text', () => {
    expect(['-12.5', '1,234', 'abc', ''].map(NumberUtil.parseNumber)).toEqual([125, 1234, NaN, undefined]);
    expect(['12.5', 'abc', 7, '', null].map(NumberUtil.isInteger)).toEqual([true, false, true, false, false]);
  });

  it('reads a typed quantity as a whole or not at all', () => {
    const read = ['1,000', ' 12 ', '1 234 567', '007', '9'.repeat(13)].map(ItemQuantityUtil.read);
    expect(read).toEqual([1000, 12, 1234567, 7, 9999999999999]);
    const refused = ['', '1,00', '1.000', '12.7', '1,000 234', '-3', '12a', '1e3', '0x10', '9'.repeat(20)];
    expect(refused.filter((text) => ItemQuantityUtil.read(text) !== undefined)).toEqual([]);
  });

  it.each([
    [10, 10, 5, true],
    [25, 10, 5, true],
    [12, 10, 5, false],
    [5, 10, 5, false],
    [3, 10, undefined, true],
    [0, undefined, undefined, false],
    [NaN, undefined, undefined, false],
  ])('quantity %d with minimum %s and multiple %s: %s', (quantity, minimum, multiple, valid) =>
    expect(ItemQuantityUtil.orderQuantityValid(quantity, minimum, multiple)).toBe(valid),
  );
});

it.each([
  [10, 5, 5, true],
  [12, 5, 5, false],
  [5, 10, 5, false],
  [7, 3, 2, true],
  [4, 3, 2, false],
  [2, 3, undefined, true],
  [5, 0, 4, true],
  [4, undefined, 4, false],
  [-3, undefined, 4, false],
  [0, undefined, undefined, false],
  [1.5, 1, 1, false],
])('%d of a product with minimum %s and multiple %s can be added: %s', (quantity, minimum, multiple, can) =>
  expect(ItemQuantityUtil.canBeAdded(quantity, minimum, multiple)).toBe(can),
);

it('reads JSON that was encoded twice', () => {
  expect(JsonUtil.parseJson(JSON.stringify('[1]'))).toEqual([1]);
  expect(JsonUtil.parseJson('[1]')).toEqual([1]);
  const { lists = [], rows } = JsonUtil.parseJson<{ lists?: []; rows: object[] }>(
    '{"lists":null,"rows":[null,{"a":null}]}',
  );
  expect([lists, rows]).toStrictEqual([[], [null, {}]]);
});

it.each([
  [undefined, ''],
  ['a@x', 'a@x'],
  ['a@x,; b@x;', 'a@x and b@x'],
  ['a@x, b@x; c@x', 'a@x, b@x, and c@x'],
])('writes %j as a phrase', (emails, phrase) => expect(EmailUtil.formatEmailsCsv(emails)).toBe(phrase));

it('looks up a value by its exact text', () => {
  expect(lookUp(TabOption, 'Jobs')).toBe(TabOption.Jobs);
  expect(lookUp(TabOption, 'jobs')).toBeUndefined();
  expect(lookUp(DiscussionRelatedObjectType, 'sales_order')).toBeUndefined();
});

it("sends the account's own fields, whatever they are called", () => {
  expect(serializeCustomFields({ notes: 'x', Truck: 'T4', Crew: '' })).toBe('[{"notes":"x"},{"Truck":"T4"}]');
  expect(serializeCustomFields({ Crew: '' })).toBe('[]');
  expect(serializeCustomFields({})).toBeNull();
});

it('cuts lists into groups and pages', () => {
  expect(breakListIntoGroups([1, 2, 3, 4, 5], 2)).toEqual([[1, 2], [3, 4], [5]]);
  expect([breakListIntoGroups([], 2), breakListIntoGroups(undefined, 2)]).toEqual([[[]], [[]]]);
  const items = Array.from({ length: 30 }, (_, index) => index);
  expect([1, 2, 3].map((page) => paginateList(items, page).length)).toEqual([25, 5, 0]);
});
