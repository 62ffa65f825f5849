/*
 * Checks how sales order records are read and which shipped quantity is shown for a status.
 */
import type { SObject } from '../../models/general-data';
import { getShipQtyForDisplay, salesOrderDetail, salesOrderLine } from './sales-order';

it('reads an order with its job, its day and who placed it', () => {
  const reply = (salesOrder: SObject) => ({ salesOrder, salesOrderLines: [] });
  const website = { Doing_Business_As_Name__c: 'Tarnwick' };
  const placed = { Placed_By__c: 'u', Placed_By__r: { Name: 'Dana' } };
  // A date without a time has to stay the same local day. Parsed as midnight UTC, it would become
  // 29 February west of Greenwich.
  const day = { Created_On__c: '2024-03-01', 'Job__r.ZUV_Job_Management_Number__c': 'JM-1' };
  const { salesOrder } = salesOrderDetail(reply({ ...placed, ...day }), website);
  expect([salesOrder.placedBy, salesOrder.jobId, salesOrder.orderDate?.getDate()]).toEqual(['Dana', 'JM-1', 1]);
  expect(salesOrderDetail(reply({}), website).salesOrder.placedBy).toBe('Tarnwick');
});

// Statuses match by exact case: "back ordered" falls through to the shipped quantity, 3. A missing
// warehouse count gives 0 for "Voided", but a missing shipped quantity stays undefined.
it.each([
  ['Back Ordered', { WMS_Ship_Qty__c: 5, Qty_Shipped__c: 0 }, 5],
  ['Voided', { Qty_Shipped__c: 3 }, 0],
  ['back ordered', { WMS_Ship_Qty__c: 5, Qty_Shipped__c: 3 }, 3],
  ['CLSD', {}, undefined],
])('of an order that is %s, shows what has left of %j: %s', (status, record, shown) => {
  expect(getShipQtyForDisplay(salesOrderLine(record), status)).toBe(shown);
});
