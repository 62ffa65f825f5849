import { ValueDisplayPipe } from './value-display.pipe';

it.each<[unknown, 'currency' | 'date' | undefined, unknown]>([
  [' ', undefined, '--'],
  [0, undefined, 0],
  [' A-03', undefined, ' A-03'],
  [null, 'currency', '$0.00'],
  ['1234.5', 'currency', '$1,234.50'],
  ['on request', 'currency', '$0.00'],
  [undefined, 'date', '--'],
  ['5/31/2024 10:00 AM', 'date', '--'],
  ['2026-07-04', 'date', '7/04/2026'], // also west of Greenwich
])('%j (%s) shows as %j', (value, option, shown) => {
  expect(new ValueDisplayPipe().transform(value, option, 'M/dd/yyyy')).toBe(shown);
});
