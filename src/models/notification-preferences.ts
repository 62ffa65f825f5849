import type { SObject } from './general-data';

export type Channel = 'email' | 'sms' | 'push';
export interface NotificationGroup {
  /** The name under which the group is saved, without the channel. */
  name: string;
  /** The contact's fields, by channel. */
  fields: Record<Channel, string>;
}

const group = (name: string, email: string, sms: string, push: string): NotificationGroup => ({
  name,
  fields: { email, sms, push },
});
const received = (name: string, event: string, email = 'Email'): NotificationGroup =>
  group(name, `Receive_${event}_${email}__c`, `Receive_${event}_Sms__c`, `Receive_${event}_Push__c`);
const all = (name: string, subject: string): NotificationGroup =>
  group(name, `Email_${subject}__c`, `Sms_${subject}__c`, `Push_${subject}__c`);

/** The twelve kinds of notification, in the order in which they are saved. */
export const notificationGroups: NotificationGroup[] = [
  all('order', 'Order'),
  received('quoteRequest', 'Quote_Request', 'Emails'),
  received('quoteConfirm', 'Quote_Confirmation', 'Emails'),
  received('salesOrderInvoiced', 'Order_Invoiced'),
  received('webOrderInvoiced', 'Web_Order_Invoiced'),
  received('salesOrderPickupReady', 'Order_Ready_Pick_Up'),
  received('webOrderPickupReady', 'Web_Order_Ready_Pick_Up'),
  received('salesOrderShipped', 'Order_Ship'),
  received('webOrderShipped', 'Web_Order_Ship'),
  all('webOrderUpdate', 'Order_All'),
  all('salesOrderUpdate', 'Sales_Order_All'),
  all('quoteUpdate', 'Quote_All'),
];

/** The contact's field for each day on which job updates can be sent. */
export const dayFields = {
  Sunday: 'Job_Update_Email_Sun__c',
  Monday: 'Job_Update_Email_Mon__c',
  Tuesday: 'Job_Update_Email_Tues__c',
  Wednesday: 'Job_Update_Email_Wed__c',
  Thursday: 'Job_Update_Email_Thurs__c',
  Friday: 'Job_Update_Email_Fri__c',
  Saturday: 'Job_Update_Email_Sat__c',
};

/** The contact's settings as the saving request takes them. */
export function notificationRequest(contactId: string, contact: SObject): object {
  // The request wants every member, also of what was never set.
  const valueOf = (field: string) => contact[field] ?? null;
  const flags = notificationGroups.map(({ name, fields }) => ({
    [`${name}Email`]: valueOf(fields.email),
    [`${name}Sms`]: valueOf(fields.sms),
    [`${name}Push`]: valueOf(fields.push),
  }));
  const days = Object.entries(dayFields).map(([day, field]) => ({
    [`jobStatusUpdate${day}`]: valueOf(field),
  }));
  return Object.assign({ contactId }, ...flags.slice(0, 3), {
    requestData: Object.assign(
      {},
      ...flags.slice(3),
      {
        jobStatusUpdates: valueOf('Receive_Job_Update_Emails__c'),
        jobStatusUpdateFrequency: valueOf('Job_Update_Email_Frequency__c'),
      },
      ...days,
      { version: '4' },
    ),
  });
}

/** Turns push on wherever the user already gets an e-mail or a text message. */
export function withPushWhereNotified(contact: SObject): SObject {
  const pushes = notificationGroups.map(({ fields: { email, sms, push } }) => ({
    [push]: contact[email] || contact[sms] ? true : contact[push],
  }));
  return Object.assign({}, contact, ...pushes);
}
