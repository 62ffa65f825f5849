/*
 * Checks how a raw reply becomes the order that the pages show: the order of its lines, prices,
 * item and part states, and shipments. The small builders wrap raw records in a reply and send it
 * through webOrderDetail, so the state functions are tested on lines made by the real mapping and
 * not on handmade ones.
 */
import { addDays, format } from 'date-fns';
import { getLineItemAckStatus, parseAckStatus, relevantAcknowledgements, webOrderDetail } from './web-order';

/**
 * The extra fields go into the raw line itself, so a test can set flags and prices by their raw
 * names.
 */
const item = (Id: string, acknowledgements: object[] = [], more = {}) => ({
  line: { Id, Web_Order_Item_Acknowledgements__r: { records: acknowledgements }, ...more },
});
const note = (Notes__c?: string) => ({ isNote: true, note: { Notes__c } });
const order = (webOrderItemWrappers: object[], more = {}) =>
  webOrderDetail({ webOrder: { Id: 'w' }, webOrderItemWrappers, ...more });
const onlyLine = (acknowledgements: object[], more = {}) =>
  order([item('1', acknowledgements, more)]).webOrderLines[0].line!;

// The match is case-sensitive: "Discount Code" is an ordinary note and keeps its place, while the
// second copy of the code's note is dropped. A note without text becomes an empty string.
it('puts the note of a discount code first, once, and leaves out cancelled items', () => {
  const code = 'With discount code TEN';
  const { webOrderLines } = order([
    item('1'),
    note(code),
    note('Discount Code'),
    item('2', [], { Is_Cancelled__c: true }),
    note(),
    note(code),
  ]);
  expect(webOrderLines.map(({ line, note: text }) => line?.id ?? text)).toEqual([code, '1', 'Discount Code', '']);
});

// Only a custom item turns a price of 0 or a missing one into "TBD"; an ordinary item keeps its 0.
it.each([
  [true, 0, 'TBD'],
  [true, undefined, 'TBD'],
  [true, 12.5, 12.5],
  [false, 0, 0],
])('a special item: %s, priced %s, comes to %s', (Is_Custom__c, Ext_Price__c, shown) => {
  expect(onlyLine([], { Is_Custom__c, Ext_Price__c }).extPrice).toBe(shown);
});

/**
 * A part with a sales order id displaces those without one, so "Shipped" beside a plain "Open"
 * stays "Shipped" and is not "Split".
 */
const ordered = (Status__c: string) => ({ Status__c, Sales_Order_Id__c: 's' });
it.each([
  ['nothing', [], '', 'Pending'],
  ['one part', [{ Status__c: 'Open' }], '', 'Open'],
  ['parts that differ, if in case only', [{ Status__c: 'Shipped' }, { Status__c: 'shipped' }], '', 'Split'],
  ['a part with a sales order, and one without', [ordered('Shipped'), { Status__c: 'Open' }], 'Truck', 'Shipped'],
  ['what waits at the counter', [ordered('Shipped'), ordered('Shipped')], 'WILL CALL', 'Ready for Pickup'],
])('tells the state of %s', (_, acknowledgements, method, state) => {
  expect(getLineItemAckStatus(onlyLine(acknowledgements), method)).toBe(state);
});

/**
 * Dates without a time are parsed as local midnight. Today's is not later than now, which gives
 * "Shipped On"; tomorrow's is, which gives "Shipping On".
 */
const inDays = (days: number) => format(addDays(new Date(), days), 'yyyy-MM-dd');
it.each([
  ['shipped', inDays(0), 'Our Truck', 'Shipped On'],
  ['Shipped', inDays(1), 'Our Truck', 'Shipping On'],
  ['Shipped', undefined, 'Our Truck', ''],
  ['Shipped', undefined, 'Will Call', 'Ready for Pickup'],
  ['Open', inDays(1), 'Our Truck', 'Open'],
])('%s on %s by %s is "%s"', (Status__c, Ship_Date__c, method, state) => {
  const [part] = relevantAcknowledgements(onlyLine([{ Status__c, Ship_Date__c }]));
  expect(parseAckStatus(part, method)).toBe(state);
});

it('lists the shipments that can be followed by their numbers', () => {
  const trackingUrl = 'https://carrier.example/1';
  const { shipments } = order(
    [
      item('a', [{ SRNum__c: '120', Web_Order_Item__c: 'a' }]),
      item('b', [
        { SRNum__c: '120', Ship_Date__c: '2024-05-31', Web_Order_Item__c: 'b' },
        { SRNum__c: 'gone', Web_Order_Item__c: 'b' },
      ]),
    ],
    { srMap: { X1: { trackingUrl }, 120: { trackingUrl }, 87: { trackingUrl }, 5: { trackingUrl: '' } } },
  );
  // 5 is missing because its address is empty, and "gone" because srMap does not know it. X1 has
  // no leading number, so it sorts last.
  expect(shipments.map(({ orderNumber }) => orderNumber)).toEqual(['87', '120', 'X1']);
  // Both items name 120, and the later acknowledgement wins, so the item and the date come from b.
  expect(shipments[1]).toMatchObject({ webOrderItemId: 'b', shipDate: '2024-05-31' });
});
