import type { SObject } from '../../models/general-data';

/** A line of a job with what is to be released of it now. It goes back with all that came with it. */
export interface ReleaseLineWrapper {
  line: SObject;
  qtyReleased: number;
  isReleased?: boolean;
}

/** Never less than nothing, even where more was released than ordered. */
export function getRemainingQuantity({ line }: ReleaseLineWrapper): number {
  return Math.max(0, (line['Qty_Ordered__c'] ?? 0) - (line['Qty_Released__c'] ?? 0));
}

/**
 * Keeps what the user has entered on lines that are read anew. Where something was released meanwhile it may be just
 * that, and has to be entered again.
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

/** Whether a release has worked, by what was released of each line before it and is now. */
export function isReleased(before: ReleaseLineWrapper[], lines: ReleaseLineWrapper[]): boolean {
  const released = new Map(lines.map(({ line }) => [line['Id'], line['Qty_Released__c'] ?? 0]));
  return before
    .filter(({ qtyReleased }) => qtyReleased > 0)
    .every(({ line, qtyReleased }) => {
      // A line of which nothing is left may not be listed any more.
      const now = released.get(line['Id']) ?? Infinity;
      return now >= (line['Qty_Released__c'] ?? 0) + qtyReleased;
    });
}
