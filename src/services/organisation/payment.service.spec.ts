import { TestBed } from '@angular/core/testing';
import { Capacitor } from '@capacitor/core';
import { Settings } from '../settings';
import { PaymentService } from './payment.service';

const gateway = vi.fn();
const submit = vi.fn();
const current = { loginBaseUrl: '' };
const post = (url: string) => TestBed.inject(PaymentService).postPayment(url, '4111111111111111', '0327', '012');

beforeEach(() => {
  current.loginBaseUrl = 'https://organisation.example';
  TestBed.configureTestingModule({ providers: [{ provide: Settings, useValue: { current } }] });
  vi.stubGlobal('fetch', gateway.mockReset().mockResolvedValue(new Response()));
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(submit.mockReset());
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('posts the card past the web view on a device', async () => {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  await post('https://gateway.example/form/1');
  expect(gateway.mock.calls.map(([, { method, body }]) => [method, body])).toEqual([
    ['POST', 'billing-cc-number=4111111111111111&billing-cc-exp=0327&billing-cvv=012'],
  ]);
});

it.each([
  ['https://organisation.example', 'http://gateway.example/form/1'],
  ['https://organisation.example', 'http://localhost:8100/form/1'],
  ['http://localhost:8100', 'http://localhost:9000/form/1'],
  ['http://localhost:8100', 'http://localhost.example:8100/form/1'],
  ['http://localhost:8100', 'javascript:alert(1)'],
  ['http://localhost:8100', ''],
])('signed in at %s, sends no card to "%s"', async (organisation, url) => {
  current.loginBaseUrl = organisation;
  await expect(post(url)).rejects.toThrow();
  expect(gateway).not.toHaveBeenCalled();
  expect(submit).not.toHaveBeenCalled();
});
