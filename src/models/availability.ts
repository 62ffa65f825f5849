import type { GeneralData } from './general-data';

/** What the line reads of a product or cart line. */
export interface StockedItem {
  onHand?: number;
  availability?: number;
  averageLeadTime?: number;
}

type Wording = Pick<GeneralData, 'inStockText' | 'outOfStockText' | 'nonStockText' | 'leadTime'>;

const ON_HAND = 'The quantity on hand.';
const AVAILABLE = 'The quantity available.';
const BLANK = 'Nothing (Blank)';

/** With the wording "The quantity available.", what is promised to other customers doesn't count. */
function quantityInStock({ availability = 0, onHand = 0 }: StockedItem, { inStockText }: Wording): number {
  return inStockText === AVAILABLE ? availability : onHand;
}

export function isInStock(item: StockedItem, wording: Wording): boolean {
  return quantityInStock(item, wording) > 0;
}

/**
 * The line under a product that the distributor stocks. A setting other than the fixed choices is shown as it stands.
 */
export function stockLine(item: StockedItem, wording: Wording): string {
  const { inStockText = '', outOfStockText = '' } = wording;
  if (isInStock(item, wording)) {
    if ([ON_HAND, AVAILABLE].includes(inStockText)) return `${quantityInStock(item, wording)} In Stock`;
    return inStockText === BLANK ? '' : inStockText;
  }
  if (outOfStockText === 'Show average lead time from product file.')
    return `${item.averageLeadTime ?? ''} days lead time`;
  return outOfStockText === BLANK ? '' : outOfStockText;
}

/** The line under a product that is ordered from its maker. */
export function nonStockLine({ nonStockText = '', leadTime }: Wording): string {
  if (nonStockText === 'A specified lead time.') return `${leadTime ?? ''} days lead time`;
  return nonStockText === BLANK ? '' : nonStockText;
}
