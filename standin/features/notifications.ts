import type { FastifyInstance } from 'fastify';
import { filled, flag, oneOf, optional, own, shape, text, type Check } from '../checks';
import type { Org } from '../org';

const channels = ['Email', 'Sms', 'Push'] as const;
type Channel = (typeof channels)[number];

/** The Contact's field behind each group of switches that a request names. */
const fields: Record<string, (channel: Channel) => string> = {
  order: (channel) => `${channel}_Order__c`,
  quoteRequest: (channel) => `Receive_Quote_Request_${channel === 'Email' ? 'Emails' : channel}__c`,
  quoteConfirm: (channel) => `Receive_Quote_Confirmation_${channel === 'Email' ? 'Emails' : channel}__c`,
  salesOrderInvoiced: (channel) => `Receive_Order_Invoiced_${channel}__c`,
  webOrderInvoiced: (channel) => `Receive_Web_Order_Invoiced_${channel}__c`,
  salesOrderPickupReady: (channel) => `Receive_Order_Ready_Pick_Up_${channel}__c`,
  webOrderPickupReady: (channel) => `Receive_Web_Order_Ready_Pick_Up_${channel}__c`,
  salesOrderShipped: (channel) => `Receive_Order_Ship_${channel}__c`,
  webOrderShipped: (channel) => `Receive_Web_Order_Ship_${channel}__c`,
  webOrderUpdate: (channel) => `${channel}_Order_All__c`,
  salesOrderUpdate: (channel) => `${channel}_Sales_Order_All__c`,
  quoteUpdate: (channel) => `${channel}_Quote_All__c`,
};
const days = {
  Sunday: 'Sun',
  Monday: 'Mon',
  Tuesday: 'Tues',
  Wednesday: 'Wed',
  Thursday: 'Thurs',
  Friday: 'Fri',
  Saturday: 'Sat',
};

/** Each switch of a request, and the field it is kept in. */
const switches = Object.entries(fields).flatMap(([group, field]) =>
  channels.map((channel) => [`${group}${channel}`, field(channel)] as const),
);
const ofOrders = switches.slice(0, 9);
const ofRequestData = [
  ...switches.slice(9),
  ['jobStatusUpdates', 'Receive_Job_Update_Emails__c'] as const,
  ...Object.entries(days).map(([day, field]) => [`jobStatusUpdate${day}`, `Job_Update_Email_${field}__c`] as const),
];
const frequency = ['jobStatusUpdateFrequency', 'Job_Update_Email_Frequency__c'] as const;
const flags = (of: readonly (readonly [string, string])[]): Record<string, Check<unknown>> =>
  Object.fromEntries(of.map(([name]) => [name, optional(flag)]));

/** Notification preferences, and the devices that take push messages. */
export default function (_app: FastifyInstance, org: Org): void {
  const requestData = shape({
    ...flags(ofRequestData),
    jobStatusUpdateFrequency: optional(text),
    version: oneOf('4'),
  });
  org.apex.post(
    '/Mobile/SaveNotifications',
    { ...flags(ofOrders), contactId: own('Contact'), requestData },
    ({ contact, body }) => {
      const given: Record<string, unknown> = { ...body, ...body.requestData };
      const changes = [...switches, ...ofRequestData, frequency]
        .filter(([name]) => given[name] !== undefined)
        .map(([name, field]) => [field, given[name]]);
      org.store.update('Contact', contact.Id, Object.fromEntries(changes));
      return 'success';
    },
  );

  org.apex.post(
    '/Mobile/SavePushRegistration',
    { registrationId: filled, deviceUUID: filled },
    ({ user, body: { registrationId, deviceUUID } }) => {
      forget(org, deviceUUID);
      org.store.insert('Push_Registration__c', {
        User__c: user.Id,
        Registration_Id__c: registrationId,
        Device_UUID__c: deviceUUID,
      });
      return 'success';
    },
  );

  org.apex.post('/Mobile/RemovePushRegistration', { deviceUUID: filled }, ({ body }) => {
    forget(org, body.deviceUUID);
    return 'success';
  });
}

/** A device belongs to whoever signed in on it last. */
function forget({ store }: Org, device: string): void {
  for (const { Id } of store.find('Push_Registration__c', (each) => each.Device_UUID__c === device)) {
    store.delete('Push_Registration__c', Id);
  }
}

export function seed({ store }: Org): void {
  store.define('Push_Registration__c');
}
