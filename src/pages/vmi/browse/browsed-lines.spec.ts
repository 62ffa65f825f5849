/*
 * Checks how BrowsedLines turns changes in catalog rows into order lines, for each of the three
 * order types, by applying changes and reading the lines back.
 */
import { signal } from '@angular/core';
import type { VmiOrderLine, VmiOrderType } from '../../stock-work/work-records';
import type { OrderInProgress } from '../order-in-progress';
import { BrowsedLines } from './browsed-lines';

/**
 * The 500 belongs to the product, not to the user's choice, and must neither be taken for it nor
 * be changed.
 */
const wire = { VMIProductId: '1', MfrCode: 'ABC', CatalogNumber: '123', QtyOrdered: 500 };
/**
 * Just the two members that BrowsedLines reads are given, hence the cast. `kept` has to be a
 * signal because it is called as one.
 */
const linesOf = (type: VmiOrderType, products?: VmiOrderLine[]) =>
  new BrowsedLines(() => ({ type, kept: signal(products && { products }) }) as unknown as OrderInProgress);

it('holds what is chosen in its order, whatever is on order of it, and forgets notes with their quantity', () => {
  const lines = linesOf('replenishment', [{ VMIProductId: '9', sku: 'X 9', QtyOrdered: 4 }]);
  lines.change(wire, { QtyOrdered: 3 });
  lines.change(wire, { lineNotes: 'van' });
  expect(lines.complete()).toMatchObject([{ sku: 'X 9' }, { sku: 'ABC 123', QtyOrdered: 3, lineNotes: 'van' }]);
  lines.change(wire, { QtyOrdered: '' });
  expect(lines.all()).toHaveLength(1);
  // The emptied quantity removed the line and its note with it, so this starts a new line.
  lines.change(wire, { QtyOrdered: 5 });
  expect([lines.lineOf(wire)?.lineNotes, wire.QtyOrdered]).toEqual([undefined, 500]);
});

it('keeps products without an id apart', () => {
  const lines = linesOf('replenishment');
  for (const [at, CatalogNumber] of ['A', 'B'].entries()) {
    lines.change({ CatalogNumber }, { QtyOrdered: at + 1 });
    // An empty id counts as none, and the bin location then tells two rows of the same number
    // apart.
    lines.change({ CatalogNumber, VMIProductId: '', BinLocation: 'B-02' }, { QtyOrdered: at + 3 });
  }
  expect(lines.all().map(({ QtyOrdered }) => QtyOrdered)).toEqual([1, 3, 2, 4]);
});

it('keeps the direction of an adjustment while its quantity is typed anew, but submits none without one', () => {
  const lines = linesOf('scaninout');
  lines.change(wire, { AdjustmentType: 'ScanIn' });
  expect([lines.all().length, lines.complete()]).toEqual([1, []]);
  // The '' in between leaves a ScanIn line with quantity 0 instead of removing it, so the
  // direction is still there for the 7.
  for (const QtyOrdered of [5, '', 7] as const) lines.change(wire, { QtyOrdered });
  expect(lines.complete()).toMatchObject([{ AdjustmentType: 'ScanIn', QtyOrdered: 7 }]);
});

it('counts nothing at all, but not what was not counted', () => {
  const lines = linesOf('cyclecount');
  // In a count 0 is a result, while -1 is no quantity and removes the line.
  lines.change(wire, { QtyOrdered: 0 });
  expect(lines.complete()).toHaveLength(1);
  lines.change(wire, { QtyOrdered: -1 });
  expect(lines.all()).toEqual([]);
});
