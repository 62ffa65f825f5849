/*
 * Keeps a user's notification settings: switches on the Contact, followed jobs, excluded accounts
 * and push devices. One table of field-name builders yields pairs of request name and Contact
 * field, and both the argument checks and the update are built from these pairs. The order of that
 * table matters, since the pairs are split by index between the top level of the request and its
 * requestData. Follows are stored in opposite ways: a row means followed for a job, but not
 * followed for an account.
 */
import type { FastifyInstance } from 'fastify';
import { filled, flag, list, oneOf, optional, own, record, shape, text } from '../checks';
import { Refusal } from '../errors';
import type { Caller, Check, Org } from '../org';
import type { Row } from '../store';

declare module '../records' {
  interface Records {
    /**
     * A row stands for one followed job. Unfollowing names the id of this row, whereas following
     * names the id of the job.
     */
    Contact_Job__c: { Contact__c: string; Job__c: string };
    /** An account of which the user gets no notifications. */
    Notification_Accounts__c: { Contact__c: string; Account__c: string };
  }
}

/**
 * The number of channels fixes the positions in switches, so a fourth one would shift the split at
 * index 9.
 */
const channels = ['Email', 'Sms', 'Push'] as const;
type Channel = (typeof channels)[number];

/** The Contact's field behind each group of switches that a request names. */
const fields: Record<string, (channel: Channel) => string> = {
  order: (channel) => `${channel}_Order__c`,
  // The quote fields use the plural for one channel only: quoteRequestEmail is kept in
  // Receive_Quote_Request_Emails__c, but quoteRequestSms in Receive_Quote_Request_Sms__c.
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
/**
 * The short forms become part of field names and are not all three letters long: Tuesday gives
 * Job_Update_Email_Tues__c.
 */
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
/**
 * The first three groups, order, quoteRequest and quoteConfirm, times three channels make these
 * nine. A group inserted before or among them would push a switch into requestData.
 */
const ofOrders = switches.slice(0, 9);
/**
 * Twelve groups times three channels are 36 pairs; the 27 left after the first nine, the job
 * switch and seven days make 35.
 */
const ofRequestData = [
  ...switches.slice(9),
  ['jobStatusUpdates', 'Receive_Job_Update_Emails__c'] as const,
  ...Object.entries(days).map(([day, field]) => [`jobStatusUpdate${day}`, `Job_Update_Email_${field}__c`] as const),
];
const frequency = ['jobStatusUpdateFrequency', 'Job_Update_Email_Frequency__c'] as const;
/**
 * A switch that is not sent passes its check as undefined, which SaveNotifications takes as no
 * change.
 */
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
      // Names that were not sent are dropped, so their fields keep the stored values, while a
      // false is written. The switches past the ninth occur twice in this list and collapse into
      // one entry in fromEntries.
      const changes = [...switches, ...ofRequestData, frequency]
        .filter(([name]) => given[name] !== undefined)
        .map(([name, field]) => [field, given[name]]);
      org.store.update('Contact', contact.Id, Object.fromEntries(changes));
      return 'success';
    },
  );

  const company = (caller: Caller) => org.store.get('Contact', caller.user.ContactId)?.AccountId;
  // The job has to exist first; then its customer is compared with the account on the caller's own
  // Contact.
  const job: Check<Row<'Job__c'>> = (value, name, caller) => {
    const found = record('Job__c')(value, name, caller);
    if (found.PC_Customer__c !== company(caller))
      throw new Refusal(400, 'INVALID_INPUT', `${name} is not a job of yours`);
    return found;
  };
  org.apex.post(
    '/Mobile/UpdateFollowedJobs',
    { contactId: own('Contact'), jobIdsForFollow: list(job), contactJobIdsForUnfollow: list(own('Contact_Job__c')) },
    ({ contact, body }) => {
      const { store } = org;
      const follows = store.find('Contact_Job__c', (each) => each.Contact__c === contact.Id);
      // Compares with the rows as they were before the request, so unfollowing a job and following
      // it again in one request is refused. Nothing has been written at this point.
      if (body.jobIdsForFollow.some(({ Id }) => follows.some((each) => each.Job__c === Id)))
        throw new Refusal(400, 'DUPLICATE_VALUE', 'This job is followed already');
      for (const { Id } of body.contactJobIdsForUnfollow) store.delete('Contact_Job__c', Id);
      for (const { Id } of body.jobIdsForFollow) store.insert('Contact_Job__c', { Contact__c: contact.Id, Job__c: Id });
      return 'success';
    },
  );

  // An account is followed unless a record says otherwise.
  const accounts = list(own('PC_Customer_Account__c'));
  org.apex.post(
    '/Mobile/UpdateFollowedAccounts',
    { contactId: own('Contact'), accountIdsForUnfollow: accounts, accountIdsForFollow: accounts },
    ({ contact, body }) => {
      const { store } = org;
      const followed = body.accountIdsForFollow.map(({ Id }) => Id);
      const excluded = store.find('Notification_Accounts__c', (each) => each.Contact__c === contact.Id);
      // Unfollowing inserts a row, so a second one for the same account is refused. Following
      // deletes the row, and for an account without one it changes nothing.
      if (body.accountIdsForUnfollow.some(({ Id }) => excluded.some((each) => each.Account__c === Id)))
        throw new Refusal(400, 'DUPLICATE_VALUE', 'This account is not followed already');
      for (const each of excluded)
        if (followed.includes(each.Account__c)) store.delete('Notification_Accounts__c', each.Id);
      for (const { Id } of body.accountIdsForUnfollow)
        store.insert('Notification_Accounts__c', { Contact__c: contact.Id, Account__c: Id });
      return 'success';
    },
  );

  org.apex.post(
    '/Mobile/SavePushRegistration',
    { registrationId: filled, deviceUUID: filled },
    ({ user, body: { registrationId, deviceUUID } }) => {
      // Dropping the earlier rows first leaves one row per device, even if another user or another
      // registration id was stored for it.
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
    // An unknown device still gets 'success', because forget then finds no rows to delete.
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
  // Takes the first contact and the first account hidden on the portal, so both have to be in the
  // store already; reading Id would throw otherwise.
  const [dana] = store.find('Contact');
  const [transfers] = store.find('PC_Customer_Account__c', (account) => account.Hide_On_Portal__c);
  store.insert('Notification_Accounts__c', { Contact__c: dana.Id, Account__c: transfers.Id });
}
