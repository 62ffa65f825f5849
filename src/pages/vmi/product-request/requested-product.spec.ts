/*
 * Checks how a requested product is judged against the others, and how the errors in a reply find
 * their products.
 */
import { problemsOf, withErrors } from './requested-product';

/**
 * The default quantities are in the right order, so cases that leave them out test only the codes.
 */
const product = (manufacturerCode: string, catalogNumber: string, minQty = '1', maxQty = '2') => ({
  catalogNumber,
  manufacturerCode,
  minQty,
  maxQty,
});

it.each([
  ['quantities are compared as numbers', product('A', 'B', '10', '9'), [/less than or equal/]],
  ['equal ones are right', product('A', 'B', '007', '7'), []],
  [
    'all problems in order',
    product('ABCDEF', 'x'.repeat(51), '2', '1'),
    [/less than/, /restricted to 5/, /length of 50/],
  ],
  ['the same twice', product('XY', 'abc'), [/multiple times/]],
  ['spaces count', product('XY', 'abc '), []],
  ['a missing code is no same one', product(' ', 'void'), []],
])('%s', (_, wanted, problems) => {
  const others = [product('xy', 'ABC'), product(' ', 'void')];
  expect(problemsOf(wanted, others)).toEqual(problems.map((problem) => expect.stringMatching(problem)));
});

it('marks the products that the organisation names, and no longer those it named before', () => {
  const before = [
    { ...product('xy', 'abc'), errors: ['old'] },
    { ...product('q', 'r'), errors: ['old'] },
  ];
  // The first key differs from its product only in case; the second fits none and must be ignored.
  const reply = {
    'XY||ABC': { quantityErrorMsgs: ['c'], vmiErrors: ['a'] },
    'no||ne': {},
  };
  // "a" comes first although the reply names it last: the kinds of errors have a fixed order.
  expect(withErrors(before, reply).map(({ errors }) => errors)).toEqual([['a', 'c'], undefined]);
});
