import { computed, linkedSignal, untracked } from '@angular/core';
import { isQuantity, productKey } from '../../stock-work/work-records';
import type { VmiOrderLine, VmiProduct } from '../../stock-work/work-records';
import type { OrderInProgress } from '../order-in-progress';
import { nameOf } from '../vmi-product.component';

/** What the user changes in a row of the catalog. */
export type LineChange = Partial<Pick<VmiOrderLine, 'AdjustmentType' | 'lineNotes'>> & { QtyOrdered?: number | '' };

/** The lines of an order that is put together in the catalog, whatever of that is in sight. */
export class BrowsedLines {
  private readonly lines = linkedSignal<ReadonlyMap<string, VmiOrderLine>>(() => {
    const kept = untracked(this.order().kept)?.products ?? [];
    return new Map(kept.map((line) => [productKey(line), line]));
  });

  /** In the order in which they were chosen. */
  readonly all = computed(() => [...this.lines().values()]);
  /** Those that can be submitted: an adjustment may have been chosen without a quantity. */
  readonly complete = computed(() => this.all().filter(({ QtyOrdered }) => isQuantity(this.order().type, QtyOrdered)));

  constructor(private readonly order: () => OrderInProgress) {}

  lineOf(product: VmiProduct): VmiOrderLine | undefined {
    return this.lines().get(productKey(product));
  }

  /** A line without a quantity leaves the order, unless it is to become one that puts products in. */
  change(product: VmiProduct, change: LineChange): void {
    const { type } = this.order();
    const line = { ...this.lineOf(product), ...change };
    const hasQuantity = isQuantity(type, line.QtyOrdered);
    const AdjustmentType = type === 'scaninout' ? (line.AdjustmentType ?? 'ScanOut') : undefined;
    const lines = new Map(this.lines());
    if (hasQuantity || AdjustmentType === 'ScanIn') {
      lines.set(productKey(product), {
        ...product,
        sku: nameOf(product),
        QtyOrdered: hasQuantity ? Number(line.QtyOrdered) : 0,
        lineNotes: hasQuantity ? line.lineNotes : null,
        AdjustmentType,
      });
    } else lines.delete(productKey(product));
    this.lines.set(lines);
  }
}
