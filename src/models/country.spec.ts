import { inferCountry } from './country';

it('knows the country by the place of the state in the list', () => {
  const states = Array.from({ length: 50 }, (_, at) => `S${at}`);
  const all = [...states, 'ON', 'QC', 'MX-SON'];
  expect([-1, 0, 49, 50, 51, 52].map((at) => inferCountry(all, at))).toEqual([
    '',
    'USA',
    'USA',
    'Canada',
    'Canada',
    'Mexico',
  ]);
  expect(inferCountry([...states, 'MX-SON'], 50)).toBe('Mexico');
});
