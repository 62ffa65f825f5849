import { BackendError, logFault } from './backend-error';

it('tells the console of everything but failed requests, of mistakes as errors', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const mistake = new TypeError('undefined is not a function');
  const problem = new Error('The picture could not be made smaller');
  [new BackendError(0, ''), mistake, problem].forEach(logFault);
  expect([error.mock.lastCall?.[1], error.mock.calls.length]).toEqual([mistake, 1]);
  expect([warn.mock.lastCall?.[1], warn.mock.calls.length]).toEqual([problem, 1]);
});
