import { UpcUtil } from './upc-util';

it.each([
  ['123456789015', '12345678901'],
  ['0123456789015', '12345678901'],
  ['00123456789015', '12345678901'],
  [' 123456789015 ', '12345678901'],
  ['12345', undefined],
  ['12345678901A', undefined],
  ['', undefined],
])('the bar code %o stands for the item code %o', (code, item) => {
  expect(UpcUtil.shouldTrimUpc(code) ? UpcUtil.trimUpc(code) : undefined).toBe(item);
});
