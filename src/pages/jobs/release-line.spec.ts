/*
 * Checks the arithmetic of releasing material with made-up lines: what is left, what survives a
 * reload, and whether a release worked or the lines have changed. The helper's arguments are id,
 * ordered, released before, and the quantity to release now.
 */
import { areOutdated, getRemainingQuantity, isReleased, wantedLines, withQuantitiesOf } from './release-line';

const line = (Id: string, ordered: number, released: number | undefined, qtyReleased = 0) => ({
  line: { Id, Qty_Ordered__c: ordered, Qty_Released__c: released },
  qtyReleased,
});

it('has nothing left where more was released than ordered', () => {
  const left = [line('a', 10, undefined), line('a', 10, 4), line('a', 10, 12)].map(getRemainingQuantity);
  expect(left).toEqual([10, 6, 0]);
});

it('keeps what was entered when the lines are read anew, but not for what was released meanwhile', () => {
  const entered = [line('a', 10, undefined, 5), line('b', 10, 2, 5), line('c', 10, 2, 5)];
  // "b" went from 2 to 7 released, so its entry is dropped; "c" now has 5 - 2 = 3 left, which caps
  // the entered 5.
  const read = withQuantitiesOf(entered, [line('a', 10, 0), line('b', 10, 7), line('c', 5, 2), line('d', 5, 0)]);
  expect(read.map(({ qtyReleased }) => qtyReleased)).toEqual([5, 0, 3, 0]);
});

it('finds out whether a release has worked', () => {
  const wanted = wantedLines([line('a', 10, undefined, 5), line('b', 10, 2, 8), line('c', 10, 2)]);
  // "a" needs 0 + 5 and has it, while "b" is missing and so counts as fully released. Listed with
  // 2 below, "b" falls short of 2 + 8.
  expect(isReleased(wanted, [line('a', 10, 5), line('c', 10, 2)])).toBe(true);
  expect(isReleased(wanted, [line('a', 10, 5), line('b', 10, 2), line('c', 10, 2)])).toBe(false);
});

it.each([
  ['as the user saw them', [line('a', 10, 0), line('b', 10, 9)], false],
  ['released in part', [line('a', 10, 1)], true],
  ['released altogether', [line('b', 10, 2)], true],
])('knows wanted lines that are %s', (_, now, expected) => {
  // Just "a" is wanted, so the 9 released of "b" do not matter, and an undefined quantity equals
  // 0.
  expect(areOutdated([line('a', 10, undefined, 5)], now)).toBe(expected);
});
