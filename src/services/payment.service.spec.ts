import { PaymentService } from './payment.service';

const gateway = vi.fn();
const post = (url: string) => new PaymentService().postPayment(url, '4111 1111', '0327', '012');

beforeEach(() => vi.stubGlobal('fetch', gateway.mockReset().mockResolvedValue(new Response())));
afterEach(() => vi.unstubAllGlobals());

it('posts the card to a secure address or to the local organisation', async () => {
  await post('https://gateway.example/form/1');
  await post(`${location.origin}/form/1`);
  expect(gateway.mock.calls.map(([, { method, body }]) => [method, body])).toEqual(
    Array(2).fill(['POST', 'billing-cc-number=4111+1111&billing-cc-exp=0327&billing-cvv=012']),
  );
});

it.each(['http://gateway.example/form/1', 'http://localhost:1/form/1', 'javascript:alert(1)', ''])(
  'sends no card to "%s"',
  async (url) => {
    await expect(post(url)).rejects.toThrow();
    expect(gateway).not.toHaveBeenCalled();
  },
);
