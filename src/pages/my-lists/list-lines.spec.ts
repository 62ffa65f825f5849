import { TestBed } from '@angular/core/testing';
import { BackendError } from '../../services/backend-error';
import { Messages } from '../../services/messages';
import { ListLines } from './list-lines';
import { MyListsRequests } from './my-lists-requests';

it('sends quantities one after the other, and puts back the stored one when that fails', async () => {
  const sent: { quantity: number; answer: () => void; fail: (error?: unknown) => void }[] = [];
  const told: string[] = [];
  const settled = () => new Promise((resolve) => setTimeout(resolve));
  TestBed.configureTestingModule({
    providers: [
      ListLines,
      {
        provide: MyListsRequests,
        useValue: {
          updateMyListItemQuantity: (_: string, quantity: number) =>
            new Promise<void>((answer, fail) => sent.push({ quantity, answer, fail })),
        },
      },
      { provide: Messages, useValue: { toast: () => told.push('failed'), alert: () => told.push('refused') } },
    ],
  });
  const lines = TestBed.inject(ListLines);
  const shown = () => lines.find('1')!.cartLine.Quantity_Ordered__c;
  lines.take([{ cartLine: { Id: '1', Quantity_Ordered__c: 5 }, salesMinOrderQuantity: 5, soldInMultiples: 5 }]);
  const type = (quantity: number | '') => {
    lines.type('1', quantity);
    return lines.save('1', 'field');
  };

  expect([await type(12), await type(''), told]).toEqual([false, false, ['refused', 'refused']]);
  const first = type(10);
  const second = type(20);
  await settled();
  expect(sent.map(({ quantity }) => quantity)).toEqual([10]);
  sent[0].answer();
  await settled();
  sent[1].fail();
  expect([await first, await second, shown(), lines.unsaved().length]).toEqual([true, false, 10, 0]);

  const third = type(15);
  await settled();
  lines.type('1', 25);
  sent[2].fail();
  expect([await third, shown(), lines.isNews('1')]).toEqual([false, 25, true]);

  // What was lost may be stored: it stays, and is sent again before the list is read.
  const fourth = type(30);
  await settled();
  sent[3].fail(new BackendError(0, ''));
  expect([await fourth, shown(), lines.isNews('1')]).toEqual([false, 30, true]);
  const reading = lines.settled();
  await settled();
  sent[4].answer();
  await reading;
  expect([sent[4].quantity, lines.unsaved()]).toEqual([30, []]);
});
