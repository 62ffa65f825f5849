import { TestBed } from '@angular/core/testing';
import { Messages } from '../../services/messages';
import type { StoredParallelReel } from '../builder/reel-records';
import { ReelStore } from '../builder/reel-store';
import { ActiveCart } from '../cart/active-cart';
import { CartRequests } from '../cart/cart-requests';
import { ReelCart } from './reel-cart';

it('keeps a reel on the device once it is in the cart, which may be long after it seemed to fail', async () => {
  const keep = vi.fn().mockResolvedValue(undefined);
  const addReelToCart = vi.fn().mockRejectedValue(new Error('refused'));
  const whileLoading = (_: string, work: () => Promise<void>) => work();
  TestBed.configureTestingModule({
    providers: [
      { provide: ActiveCart, useValue: { getCurrentCartLines: async () => undefined } },
      { provide: CartRequests, useValue: { addReelToCart, replaceOutdatedLines: async () => undefined } },
      { provide: Messages, useValue: { whileLoading } },
      { provide: ReelStore, useValue: { keep } },
    ],
  });
  const reel = { id: 'r' } as StoredParallelReel;
  await expect(TestBed.inject(ReelCart).put('parallel', reel, false)).rejects.toThrow('refused');
  expect(keep).not.toHaveBeenCalled();
  const [, , late] = addReelToCart.mock.lastCall!;
  late();
  expect(keep).toHaveBeenCalledWith('parallel', reel);
});
