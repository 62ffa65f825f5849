import { BackendError } from '../../services/backend-error';
import { SkuLookUp } from './sku-look-up';

/** A catalog that answers when the test wants it to. */
function catalog() {
  const asked: { sku: string; answer: (product?: object | null) => void; fail: () => void }[] = [];
  const lookUp = new SkuLookUp(
    (sku) =>
      new Promise((answer, fail) =>
        asked.push({ sku, answer: answer as () => void, fail: () => fail(new BackendError(0, '')) }),
      ),
  );
  return { asked, lookUp };
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());
const settle = () => vi.advanceTimersByTimeAsync(300);

it('asks once for each pause, and drops the answer to an earlier code', async () => {
  const { asked, lookUp } = catalog();
  lookUp.enter('12');
  lookUp.enter('123');
  await settle();
  lookUp.enter('1234');
  await settle();
  expect(asked.map(({ sku }) => sku)).toEqual(['123', '1234']);
  asked[1].answer({ CatalogNumber: 'B' });
  asked[0].answer({ CatalogNumber: 'A' });
  await settle();
  expect([lookUp.answer(), lookUp.isVerifying()]).toEqual([{ CatalogNumber: 'B' }, false]);
  lookUp.enter('12');
  expect(lookUp.answer()).toBeUndefined();
});

it('gives the answer to what the field holds at once, and asks again only after a failure', async () => {
  const { asked, lookUp } = catalog();
  lookUp.enter(' 7 ');
  const added = lookUp.look();
  asked[0].fail();
  expect(await added).toBe('failed');
  const again = lookUp.look();
  void lookUp.look(); // joins it
  await settle();
  asked[1].answer(null);
  expect([await again, await lookUp.look(), asked.map(({ sku }) => sku)]).toEqual(['unknown', 'unknown', ['7', '7']]);
  lookUp.take('8');
  expect(lookUp.sku()).toBe(' 7 ');
  lookUp.take(' 7 ');
  expect([await lookUp.look(), asked.length]).toEqual(['unknown', 2]);
});
