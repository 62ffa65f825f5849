/*
 * Pins down how raw job records become what users see: contact details, the yes or no on tenants,
 * visible lines, groups and order numbers. Most tests feed small records through job or
 * jobLineItems and not through the inner helpers, so they cover the reading of fields too.
 */
import { getOrderNumberDisplay, groupLines, job, jobLineItems, padOrderNumber } from './job';

it('reads who is involved, and whether tenants improve, only where it is told', () => {
  const phoneEmail = (phone: string | null, email: string | null) =>
    job({ Lender_Phone__c: phone, Lender_Email__c: email }).lender.phoneEmail;
  expect([phoneEmail('555', null), phoneEmail('', 'a@b'), phoneEmail('555', 'a@b'), phoneEmail('', null)]).toEqual([
    '555',
    'a@b',
    '555 / a@b',
    undefined,
  ]);
  const tenants = (yes?: unknown, no?: unknown) =>
    job({ Tenant_Imprv_Yes__c: yes, Tenant_Imprv_No__c: no }).tenantImprovement;
  expect([tenants(0, 1), tenants(1, 0)]).toEqual(['No', 'Yes']);
  // Contradicting, unset and missing flags give no answer, and neither do the texts '1' and '0',
  // as the comparison uses their JSON form with its quotes.
  expect([tenants(1, 1), tenants(0, 0), tenants('1', '0'), tenants()]).toEqual(Array(4).fill(undefined));
});

/**
 * The id serves as both record id and line id, and the latter is the key for finding a line's
 * orders.
 */
const line = (id: string, more: object = {}, wrapper: object = {}) => ({
  line: { Id: id, ZUV_JM_Line_Id__c: id, ...more },
  ...wrapper,
});

it('leaves out the lines that are not for the customer, and gives each its orders', () => {
  // Line "c" stays hidden although it has orders, "d" has no line id and so gets none, and the
  // note has no line record at all.
  const lines = jobLineItems({
    jobLines: [
      line('a'),
      line('b', {}, { suppressLine: true }),
      line('c', { Hide_From_Customer__c: true }),
      line('d', { ZUV_JM_Line_Id__c: null }),
      { isNote: true },
    ],
    jobLineOrderDetails: { a: [{ Sales_Order__c: '1' }], c: [{}] },
  });
  expect(
    lines.map(({ id, isNote, relatedSalesOrderLineItems }) => [id, isNote, relatedSalesOrderLineItems.length]),
  ).toEqual(
    [['a', false, 1], ['d', false, 0], [undefined, true, 0]], // prettier-ignore
  );
});

it('groups lines as the groups appear, those without one last', () => {
  const lines = jobLineItems({
    jobLines: [['a'], ['b', 'Lighting'], ['c', 'Misc'], ['d', 'Power'], ['e', 'Lighting']].map(([id, Group_Name__c]) =>
      line(id, { Group_Name__c }),
    ),
  });
  const groups = [...groupLines(lines)].map(([name, of]) => `${name}: ${of.map(({ id }) => id).join('')}`);
  // "Misc" comes up first, through "a", yet moves to the end, where "a" without a group joins "c",
  // which names it.
  expect(groups).toEqual(['Lighting: be', 'Power: d', 'Misc: ac']);
});

// A released quantity of 0 still gives "Pending", even with two purchase orders; null lets the
// first purchase order show, or nothing.
it.each([
  ['Pending', 0, 0, 2],
  ['', null, 0, 0],
  ['P1', null, 0, 2],
  ['S1', 5, 1, 2],
  ['Multiple Orders', 5, 2, 1],
])(
  'names the order "%s" of a line with %s released, %i sales and %i purchase orders',
  (text, released, sales, bought) => {
    const purchaseOrderLines = Array.from({ length: bought }, (_, at) => ({
      Purchase_Order__r: { PO_Number__c: `P${at + 1}` },
    }));
    const orders = Array.from({ length: sales }, (_, at) => ({ Sales_Order__r: { SR_Number__c: `S${at + 1}` } }));
    const [item] = jobLineItems({
      jobLines: [line('a', { Qty_Released__c: released }, { purchaseOrderLines })],
      jobLineOrderDetails: { a: orders },
    });
    expect(getOrderNumberDisplay(item)).toBe(text);
  },
);

it('shows memo numbers with six digits', () => {
  // A longer number keeps its last six digits, so 1234567 loses its first.
  expect([42, 1234567, '000009'].map(padOrderNumber)).toEqual(['000042', '234567', '000009']);
});
