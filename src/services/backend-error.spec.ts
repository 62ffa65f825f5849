/*
 * Sorts failures by hand-made answers: which ones reach the console, which hold a sentence for the
 * user and which are final refusals. Each `BackendError` is built from a status and a text, so no
 * request is made. Only `logFault` writes to the console, so only its test replaces the console's
 * methods.
 */
import { BackendError, isForbidden, logFault, reasonGiven } from './backend-error';

it('tells the console of everything but failed requests, of mistakes as errors', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const mistake = new TypeError('undefined is not a function');
  const problem = new Error('The picture could not be made smaller');
  [new BackendError(0, ''), mistake, problem].forEach(logFault);
  // The logged value is the second argument, after a fixed text.
  expect([error.mock.lastCall?.[1], error.mock.calls.length]).toEqual([mistake, 1]);
  expect([warn.mock.lastCall?.[1], warn.mock.calls.length]).toEqual([problem, 1]);
});

// A 502 counts as a lost reply, so its text is not searched; 500 is the highest status whose plain
// text passes.
it.each([
  [400, 'The reports are closed until noon.', 'The reports are closed until noon.'],
  [500, '"Not today"', 'Not today'],
  [502, 'upstream connect error', undefined],
  [400, '[{"errorCode":"INVALID_INPUT","message":"pageSize must be a number"}]', undefined],
  [404, '<html><body>Not found</body></html>', undefined],
  [0, '', undefined],
])('finds what an answer with status %s tells the user: %s', (status, text, reason) => {
  expect(reasonGiven(new BackendError(status, text))).toBe(reason);
});

// Rows without a status get 400. A `body` that is itself JSON text is parsed again to reach its
// `message`.
it.each([
  ['Tool is gone', 'Tool is gone'],
  ['"Tool is gone"', 'Tool is gone'],
  ['[{"errorCode":"X","message":"Tool is gone"}]', 'Tool is gone'],
  ['{"response":{"body":"{\\"message\\":\\"Tool is gone\\"}"}}', 'Tool is gone'],
  ['{"status":500}', undefined],
  ['{"message":', undefined],
  ['<html>Bad Gateway</html>', undefined],
  ['', undefined],
  ['upstream connect error', undefined, 502],
])('finds the sentence that is always for users in %s', (answer, sentence, status = 400) => {
  expect(reasonGiven(new BackendError(status, answer), { alwaysForUsers: true })).toBe(sentence);
});

it('knows a missing right from what another try can mend', () => {
  const answers: [number, string][] = [
    [403, '[{"errorCode":"INSUFFICIENT_ACCESS"}]'],
    [403, '[{"errorCode":"REQUEST_LIMIT_EXCEEDED"}]'],
    [500, ''],
  ];
  // The word LIMIT in the second text turns that 403 into false.
  expect(answers.map((answer) => isForbidden(new BackendError(...answer)))).toEqual([true, false, false]);
});
