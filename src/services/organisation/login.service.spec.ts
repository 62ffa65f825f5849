import { Capacitor } from '@capacitor/core';
import { TestBed } from '@angular/core/testing';
import type { OAuthResult } from '../../models/oauth-result';
import { EventBus } from '../events';
import { Messages } from '../messages';
import { LoginDeclined } from './device-login-page';
import { LoginService } from './login.service';
import { OAuth } from './oauth';

const session = { accessToken: 'a' } as OAuthResult;
const refusal = new Error('refused');
const oauth = {
  finishSignIn: vi.fn(),
  resume: vi.fn(),
  signIn: vi.fn(),
  isRefusal: (error: unknown) => error === refusal,
};
const confirm = vi.fn();
let heard: string[];
let login: LoginService;

beforeEach(() => {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  oauth.finishSignIn.mockReset().mockResolvedValue(undefined);
  oauth.signIn.mockReset().mockResolvedValue(session);
  TestBed.configureTestingModule({
    providers: [
      { provide: OAuth, useValue: oauth },
      { provide: Messages, useValue: { confirm, whileLoading: (_: string, work: () => unknown) => work() } },
    ],
  });
  const events = TestBed.inject(EventBus);
  heard = [];
  for (const topic of ['login:success', 'login:success:resume', 'login:failure'] as const)
    events.on(topic, () => heard.push(topic));
  login = TestBed.inject(LoginService);
});
afterEach(() => vi.restoreAllMocks());

it.each([
  ['a session that still holds', async () => session, 0, 'login:success:resume'],
  ['no session', async () => undefined, 1, 'login:success'],
  ['a session that has ended', async () => Promise.reject(refusal), 1, 'login:success'],
  ['a bad connection', async () => Promise.reject(new Error('timeout')), 0, 'login:failure'],
])('a device that returns with %s', async (_, resume, loginPages, outcome) => {
  oauth.resume.mockImplementation(resume);
  await login.doLogin(true);
  expect([oauth.signIn.mock.calls.length, ...heard]).toEqual([loginPages, outcome]);
});

it('opens one login page, though closing it brings the application back to the foreground', async () => {
  oauth.resume.mockResolvedValue(undefined);
  await Promise.all([login.doLogin(false), login.doLogin(true)]);
  expect([oauth.signIn.mock.calls.length, ...heard]).toEqual([1, 'login:success']);
});

it('shows a login page that the user has closed again only when asked', async () => {
  oauth.resume.mockResolvedValue(undefined);
  oauth.signIn.mockRejectedValueOnce(new LoginDeclined());
  await login.doLogin(false);
  await login.doLogin(true);
  expect([oauth.signIn.mock.calls.length, login.isDeclined(), ...heard]).toEqual([1, true, 'login:failure']);
  await login.doLogin(false);
  expect([oauth.signIn.mock.calls.length, login.isDeclined(), heard.at(-1)]).toEqual([2, false, 'login:success']);
});

it('tells the user at work once that the session has ended, and opens the login page when wanted', async () => {
  oauth.resume.mockResolvedValue(undefined);
  confirm.mockReset().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await Promise.all([login.offerLogin(), login.offerLogin()]);
  await login.doLogin(true); // the user has left the application for a moment
  await login.offerLogin(); // what the same tap led to next
  expect([confirm.mock.calls.length, oauth.signIn.mock.calls.length]).toEqual([1, 0]);
  window.dispatchEvent(new Event('click'));
  await login.offerLogin();
  expect([oauth.signIn.mock.calls.length, ...heard]).toEqual([1, 'login:success']);

  // Whoever finds it out while the login page is open waits for that.
  await Promise.all([login.doLogin(false), login.offerLogin()]);
  expect([confirm.mock.calls.length, oauth.signIn.mock.calls.length]).toEqual([2, 2]);

  // A logout finds it out, too.
  TestBed.inject(EventBus).publish('doLogout');
  await Promise.all([login.offerLogin(), login.doLogin(true)]);
  expect([confirm.mock.calls.length, oauth.signIn.mock.calls.length]).toEqual([2, 2]);
});

it.each([true, false])(
  'leaves it to a user who was refused at the login page to try again (device: %s)',
  async (native) => {
    vi.mocked(Capacitor.isNativePlatform).mockReturnValue(native);
    login = TestBed.runInInjectionContext(() => new LoginService());
    oauth.finishSignIn.mockRejectedValueOnce(new LoginDeclined('access_denied'));
    await login.doLogin(false);
    expect([login.isDeclined(), login.problem(), oauth.signIn.mock.calls.length]).toEqual([true, undefined, 0]);
  },
);
