/*
 * Stores the three tabs that a user picked on the caller's own contact, after checking each
 * against the same list of names.
 */
import type { FastifyInstance } from 'fastify';
import { oneOf, optional } from '../checks';
import type { Org } from '../org';

/** Missing for a tab that the user left empty. */
const tab = optional(
  oneOf(
    'Orders',
    'Quotes',
    'Invoices',
    'Credit Memos',
    'Requested Quotes',
    'Statements',
    'Frequently Purchased Products',
    'Repair/Warranty',
    'Jobs',
    'My Lists',
    'Account',
    'Contact',
    'Discussions',
    'Resources',
    'Pay My Invoices',
    'Vendor Managed Inventory',
  ),
);

/** The three tabs that a user chose. */
export default function (_app: FastifyInstance, org: Org): void {
  // Each call writes all three fields, so a tab left out of the request clears the one saved
  // before.
  org.apex.post('/Mobile/SaveCustomTabs', { tab1: tab, tab2: tab, tab3: tab }, ({ contact, body }) => {
    org.store.update('Contact', contact.Id, {
      Mobile_Tab_1__c: body.tab1 ?? null,
      Mobile_Tab_2__c: body.tab2 ?? null,
      Mobile_Tab_3__c: body.tab3 ?? null,
    });
    return 'success';
  });
}
