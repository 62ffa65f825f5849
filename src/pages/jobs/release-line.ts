/** A line of a job as far as its release concerns the client: it sends back all that came. */
interface ReleasableLine {
  Id: string;
  Manufacturer_Code__c?: string;
  Catalog_Number__c?: string;
  Description__c?: string;
  Line_Type__c?: string;
  Designation__c?: string;
  Qty_Ordered__c?: number;
  Qty_Released__c?: number;
}

/** A line of a job and the quantity to release now. All of it is sent back with the release. */
export interface ReleaseLineWrapper {
  line: ReleasableLine;
  /** '' while the user has emptied the field, NaN while it holds no whole number. */
  qtyReleased: number | '';
  isReleased?: boolean;
}

/** Never negative, even if more was released than ordered. */
export function getRemainingQuantity({ line }: ReleaseLineWrapper): number {
  return Math.max(0, (line.Qty_Ordered__c ?? 0) - (line.Qty_Released__c ?? 0));
}

/**
 * Keeps the quantities that the user has entered when the lines are loaded again. If some of a line was released
 * meanwhile, its quantity is dropped: it may be the one just released.
 */
export function withQuantitiesOf(before: ReleaseLineWrapper[], lines: ReleaseLineWrapper[]): ReleaseLineWrapper[] {
  const known = new Map(before.map((wrapper) => [wrapper.line.Id, wrapper]));
  return lines.map((wrapper) => {
    const old = known.get(wrapper.line.Id);
    const isSame = (old?.line.Qty_Released__c ?? 0) === (wrapper.line.Qty_Released__c ?? 0);
    const entered = old ? (isSame ? old.qtyReleased : 0) : (wrapper.qtyReleased ?? 0);
    return { ...wrapper, qtyReleased: entered && Math.min(entered, getRemainingQuantity(wrapper)) };
  });
}

/** Its quantity was typed, but is no whole number. */
export const isUnreadable = ({ qtyReleased }: ReleaseLineWrapper) => Number.isNaN(qtyReleased);

/** Those of which something is to be released now. */
export function wantedLines(lines: readonly ReleaseLineWrapper[]): ReleaseLineWrapper[] {
  return lines.filter(({ qtyReleased }) => Number(qtyReleased) > 0);
}

/** Compares the wanted lines with those that the organisation has now to see whether all of them were released. */
export function isReleased(wanted: ReleaseLineWrapper[], now: ReleaseLineWrapper[]): boolean {
  const released = releasedBy(now);
  return wanted.every(({ line, qtyReleased }) => {
    // A line that is fully released may be missing from the list.
    const quantity = released.get(line.Id) ?? Infinity;
    return quantity >= (line.Qty_Released__c ?? 0) + Number(qtyReleased);
  });
}

/** Whether some of these lines were released since the user saw them. */
export function areOutdated(wanted: ReleaseLineWrapper[], now: ReleaseLineWrapper[]): boolean {
  const released = releasedBy(now);
  return wanted.some(({ line }) => released.get(line.Id) !== (line.Qty_Released__c ?? 0));
}

function releasedBy(lines: ReleaseLineWrapper[]): Map<unknown, number> {
  return new Map(lines.map(({ line }) => [line.Id, line.Qty_Released__c ?? 0]));
}
