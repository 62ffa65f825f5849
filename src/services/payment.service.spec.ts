import { Capacitor } from '@capacitor/core';
import { PaymentService } from './payment.service';

const gateway = vi.fn();
const submit = vi.fn();
const post = (url: string) => new PaymentService().postPayment(url, '4111111111111111', '0327', '012');

beforeEach(() => {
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

it.each(['http://gateway.example/form/1', 'http://localhost.example/form/1', 'javascript:alert(1)', ''])(
  'sends no card to "%s"',
  async (url) => {
    await expect(post(url)).rejects.toThrow();
    expect(gateway).not.toHaveBeenCalled();
    expect(submit).not.toHaveBeenCalled();
  },
);
