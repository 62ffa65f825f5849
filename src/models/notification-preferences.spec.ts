/*
 * Runs a contact through withPushWhereNotified and then notificationRequest, so what is checked is
 * the request with push already filled in.
 */
import { notificationRequest, withPushWhereNotified } from './notification-preferences';

it('turns push on where the user is notified some other way, and keeps it elsewhere', () => {
  const contact = withPushWhereNotified({
    Receive_Order_Ship_Sms__c: true,
    Receive_Order_Ship_Push__c: false,
    Push_Quote_All__c: true,
    Push_Order__c: false,
    Job_Update_Email_Tues__c: true,
  });
  // The shipped group gets push from its text message; quoteUpdate keeps its own true.
  expect(notificationRequest('c', contact)).toMatchObject({
    contactId: 'c',
    orderPush: false,
    requestData: {
      salesOrderShippedPush: true,
      quoteUpdatePush: true,
      jobStatusUpdateTuesday: true,
      jobStatusUpdateFrequency: null, // never chosen
      version: '4',
    },
  });
});
