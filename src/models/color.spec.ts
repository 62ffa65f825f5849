import { hexAlphaToRgba, isLightColor, lightenDarkenColor } from './color';

it.each([
  ['2e77b5', -6, '1f68a6'],
  ['2e77b5', -20, '004482'],
  ['0a0a0a', -6, '000000'],
  ['ffffff', -20, 'cccccc'],
])('makes %s by %i percent %s', (color, percent, result) => {
  expect(lightenDarkenColor(color, percent)).toBe(result);
});

it.each([
  ['2e77b5', 'rgba(46, 119, 181, 0.6)'],
  ['#abc', 'rgba(170, 187, 204, 0.6)'],
])('makes %s transparent as %s', (color, result) => {
  expect(hexAlphaToRgba(color, 0.6)).toBe(result);
});

it.each([
  ['#ffff00', true],
  ['CACACA', true],
  ['C8C8C8', false],
  ['FFF', false],
  ['', false],
])('finds that %s is light: %s', (color, isLight) => {
  expect(isLightColor(color)).toBe(isLight);
});
