import { nonStockLine, stockLine } from './availability';

it.each([
  ['The quantity available.', 'Sold out', { availability: 5, onHand: 0 }, '5 In Stock'],
  ['The quantity available.', 'Sold out', { availability: 0, onHand: 5 }, 'Sold out'],
  ['The quantity on hand.', 'Sold out', { availability: 3, onHand: 0 }, 'Sold out'],
  ['The quantity on hand.', 'Sold out', { onHand: 12 }, '12 In Stock'],
  ['The quantity on hand', 'Sold out', { onHand: 12 }, 'The quantity on hand'],
  ['Nothing (Blank)', 'Nothing (Blank)', { onHand: 3 }, ''],
  ['Here today', 'Nothing (Blank)', {}, ''],
  ['Here', 'Show average lead time from product file.', { averageLeadTime: 7 }, '7 days lead time'],
  ['Here', 'Show average lead time from product file.', {}, ' days lead time'],
])('with "%s" and "%s", %j reads "%s"', (inStockText, outOfStockText, item, line) =>
  expect(stockLine(item, { inStockText, outOfStockText })).toBe(line),
);

it.each([
  ['A specified lead time.', '14 days lead time'],
  ['Nothing (Blank)', ''],
  ['Ask us', 'Ask us'],
])('a product that is not stocked, with "%s", reads "%s"', (nonStockText, line) =>
  expect(nonStockLine({ nonStockText, leadTime: 14 })).toBe(line),
);
