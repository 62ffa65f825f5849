import { Capacitor } from '@capacitor/core';
import { soundText } from './sound-text';

/** As Capacitor's HttpRequestHandler and native-bridge.js for Android do together. */
const throughAndroid = (reply: string) =>
  JSON.stringify(/^".*"$/.test(reply) ? reply.slice(1, -1) : reply.startsWith('"') ? reply : JSON.parse(reply));

afterEach(() => vi.restoreAllMocks());

it('gives each reply as it was before Android read it', () => {
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android');
  const values = [
    '',
    'Plain',
    'Two\nlines, "quoted", \\ and é',
    JSON.stringify({ a: '"1"' }),
    'a\u2028b',
    { a: '"1"' },
    null,
  ];
  for (const value of values) expect(JSON.parse(soundText(throughAndroid(JSON.stringify(value))))).toEqual(value);
  const notJson = JSON.stringify('Say "no"');
  expect(soundText(notJson)).toBe(notJson);
});

it('leaves what any other platform received', () => {
  expect(soundText(JSON.stringify('C:\\new'))).toBe(JSON.stringify('C:\\new'));
});

it('takes what a system says of an empty reply for none', () => {
  const headers = new Headers({ 'content-length': '0' });
  expect(soundText('"The data couldn’t be read."', headers)).toBe('');
});
