import type { SObject } from '../../models/general-data';

/** A line of a job and the quantity to release now. All of it is sent back with the release. */
export interface ReleaseLineWrapper {
  line: SObject;
  qtyReleased: number;
  isReleased?: boolean;
}

/** Never negative, even if more was released than ordered. */
export function getRemainingQuantity({ line }: ReleaseLineWrapper): number {
  return Math.max(0, (line['Qty_Ordered__c'] ?? 0) - (line['Qty_Released__c'] ?? 0));
}

/**
 * Keeps the quantities that the user has entered when the lines are loaded again. If some of a line was released
 * meanwhile, its quantity is dropped: it may be the one just released.
 */
export function withQuantitiesOf(before: ReleaseLineWrapper[], lines: ReleaseLineWrapper[]): ReleaseLineWrapper[] {
  const known = new Map(before.map((wrapper) => [wrapper.line['Id'], wrapper]));
  return lines.map((wrapper) => {
    const old = known.get(wrapper.line['Id']);
    const isSame = old?.line['Qty_Released__c'] === wrapper.line['Qty_Released__c'];
    const entered = old ? (isSame ? old.qtyReleased : 0) : (wrapper.qtyReleased ?? 0);
    return { ...wrapper, qtyReleased: Math.min(entered, getRemainingQuantity(wrapper)) };
  });
}

/** Compares the lines before and after a release to see whether it worked. */
export function isReleased(before: ReleaseLineWrapper[], lines: ReleaseLineWrapper[]): boolean {
  const released = new Map(lines.map(({ line }) => [line['Id'], line['Qty_Released__c'] ?? 0]));
  return before
    .filter(({ qtyReleased }) => qtyReleased > 0)
    .every(({ line, qtyReleased }) => {
      // A line that is fully released may be missing from the list.
      const now = released.get(line['Id']) ?? Infinity;
      return now >= (line['Qty_Released__c'] ?? 0) + qtyReleased;
    });
}
