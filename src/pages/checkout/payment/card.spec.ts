import {
  expirationProblem,
  gatewayExpiration,
  inferCardType,
  isSecurityCodeValid,
  readExpiration,
  tokenOf,
} from './card';

it.each([
  ['341111111111111', 'Amex'],
  ['351111111111111', undefined],
  ['4111111111111111', 'Visa'],
  ['4111111111111', undefined],
  ['5111111111111111', 'MC'],
  ['5611111111111111', undefined],
  ['2221001111111111', 'MC'],
  ['2720991111111111', 'MC'],
  ['2721001111111111', undefined],
  ['6011091111111111', 'Disc'],
  ['6011101111111111', undefined],
  ['6011751111111111', undefined],
  ['6599991111111111', 'Disc'],
])('%s is %s', (number, type) => expect(inferCardType(number)).toBe(type));

it('knows how long the code on a card is', () => {
  const cases = [
    ['123', 'Visa'],
    ['1234', 'Visa'],
    ['123', 'Amex'],
    ['1234', 'Amex'],
    ['123', undefined],
  ] as const;
  expect(cases.map(([code, type]) => isSecurityCodeValid(code, type))).toEqual([true, false, false, true, false]);
});

it.each([
  ['', 'Please enter an expiration date.'],
  ['13/27', 'Please enter a valid expiration date.'],
  ['02/2027', 'Please enter a valid expiration date.'],
  ['03/2027', undefined],
  ['3/27', undefined],
  ['01/28', undefined],
])('in March 2027 an expiration of "%s" says %s', (text, problem) =>
  expect(expirationProblem(text, new Date(2027, 2, 31))).toBe(problem),
);

it('writes the expiration for the organisation and for the gateway', () => {
  expect(readExpiration('03/27')).toBe('2027-03');
  expect(gatewayExpiration('2027-03')).toBe('0327');
});

it('reads the token from where the form ended, or fails', () => {
  expect(tokenOf({ status: 200, url: 'https://a.example/?token-id%3Dabc' })).toBe('abc');
  for (const end of [
    { status: 200, url: 'https://a.example/?token-id=' },
    { status: 200, url: '' },
    { status: 302, url: 'https://a.example/?token-id=abc' },
    { status: 200, url: 'https://a.example/%?token-id=abc' },
  ])
    expect(() => tokenOf(end)).toThrow();
});
