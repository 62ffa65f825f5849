import { quantityProblem, stepped, withDigit, withoutDigit } from './quantity';

it('keeps to eight digits', () => {
  expect([withDigit(0, 7), withDigit(1_234_567, 8), withDigit(12_345_678, 9)]).toEqual([7, 12_345_678, 12_345_678]);
  expect([withoutDigit(12), withoutDigit(7)]).toEqual([1, 0]);
  expect([stepped(99_999_999, 5), stepped(3, -5)]).toEqual([99_999_999, 0]);
});

it.each([
  [0, undefined, undefined, 'Enter a value greater than 0.'],
  [0, 10, 5, 'Enter a value greater than 0, a minimum of 10 and in multiples of 5.'],
  [5, 10, 5, 'Enter a minimum of 10 and in multiples of 5.'],
  [12, 10, 5, 'Enter a minimum of 10 and in multiples of 5.'],
  [15, 10, 5, ''],
  [1, undefined, undefined, ''],
])('%d with a minimum of %s in multiples of %s: "%s"', (quantity, minimum, multiple, problem) => {
  expect(quantityProblem(quantity, minimum, multiple)).toBe(problem);
});
