import type { SObject } from '../../models/general-data';
import { notificationGroups } from '../../models/notification-preferences';
import type { Channel } from '../../models/notification-preferences';

export interface NotificationCase {
  label: string;
  /** The contact's fields, by channel. */
  fields: Record<Channel, string>;
}

const cases = (labels: Record<string, string>): NotificationCase[] =>
  Object.entries(labels).map(([name, label]) => ({
    label,
    fields: notificationGroups.find((group) => group.name === name)!.fields,
  }));

/** What users can be told of, by subject. The first of each subject stands for all of it. */
export const subjects: NotificationCase[][] = [
  cases({
    webOrderUpdate: 'All Web Order Notifications',
    order: 'New Web Order',
    webOrderInvoiced: 'Web Order Invoice Created',
    webOrderPickupReady: 'Web Order Pickup',
    webOrderShipped: 'Web Order Shipments',
  }),
  cases({
    salesOrderUpdate: 'All Sales Order Notifications',
    salesOrderInvoiced: 'Sales Order Invoice Created',
    salesOrderPickupReady: 'Sales Order Pickup',
    salesOrderShipped: 'Sales Order Shipments',
  }),
  cases({
    quoteUpdate: 'All Quote Notifications',
    quoteRequest: 'Request for Quote',
    quoteConfirm: 'Quote Approval',
  }),
];

/** What switching a case changes in the contact. One for all takes the others along; one that is off ends "all". */
export function switchCase(
  subject: NotificationCase[],
  changed: NotificationCase,
  channel: Channel,
  on: boolean,
): SObject {
  const [all] = subject;
  const affected = changed === all ? subject : on ? [changed] : [changed, all];
  return Object.fromEntries(affected.map(({ fields }) => [fields[channel], on]));
}
