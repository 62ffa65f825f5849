import { createDraftOrder, takeInCopies } from './draft-order';
import type { DraftOrder } from './draft-order';
import type { KeptOrder, VmiWork } from './work-records';

const taken = (copy: DraftOrder) => {
  const work = new Map<string, VmiWork>();
  takeInCopies(work, [copy], 'dana');
  return [...work.values()] as KeptOrder[];
};

it('reads a copy of which little was filled in', () => {
  const [{ formData }] = taken({ id: 'a', orderType: 'Cycle Count' });
  expect([formData.poNumber, formData.customFields]).toEqual(['', {}]);
  const [{ products }] = taken({ id: 'a', orderType: 'Cycle Count', products: [{ sku: 'A' }, { QtyOrdered: 0 }] });
  expect(products.map(({ sku, QtyOrdered }) => [sku, QtyOrdered])).toEqual([
    ['A', undefined],
    ['', 0],
  ]);
});

it('sends every member of a line that the organisation keeps, also those without a value', () => {
  const [draft] = taken({ id: 'a', orderType: 'Adjustment', products: [{ sku: 'EMT-075', QtyOrdered: 3 }] });
  const [line] = createDraftOrder(draft, {}).products!;
  expect(Object.keys(line)).toHaveLength(25);
  expect(line).toMatchObject({ sku: 'EMT-075', QtyOrdered: 3, VMIProductId: null, IsActive: true, showPrices: false });
  expect(Object.values(line)).not.toContain(undefined);
});
