/*
 * Answers with the branch's fixed contact details, and stores the messages that customers write to
 * it as Contact_Message__c rows.
 */
import type { FastifyInstance } from 'fastify';
import { own, record, text } from '../checks';
import type { Org } from '../org';

/** Whom customers can turn to at the branch, and the messages that they write to it. */
export default function (_app: FastifyInstance, org: Org): void {
  org.apex.post('/Mobile/ContactUs', { websiteId: record('Website__c') }, () => ({
    publicEmailAddresses: ['counter@tarnwick.example', 'quotes.bellhaven@tarnwick.example'],
    insideSalesPerson: {
      Name__c: 'Rosalind Okafor',
      Email__c: 'rosalind.okafor@tarnwick.example',
      Phone__c: '(614) 555-0147 ext. 12',
    },
    // Out with customers, and reached through the branch.
    outsideSalesPerson: { Name__c: 'Teodor Brandvold', Email__c: 'teodor.brandvold@tarnwick.example', Phone__c: null },
  }));

  org.apex.post(
    '/Mobile/ContactUsForm',
    {
      contactUsName: text,
      contactUsEmail: text,
      contactUsMessage: text,
      contactUsSubject: text,
      websiteId: record('Website__c'),
      accountId: own('PC_Customer_Account__c'),
    },
    ({ user, body }) => {
      // The name and email are kept as typed, next to the ids of the user and the account, so a
      // message can be traced to its login even if the sender gives another name. Storing the row
      // is all that this handler does with a message.
      org.store.insert('Contact_Message__c', {
        User__c: user.Id,
        Account__c: body.accountId.Id,
        Name__c: body.contactUsName,
        Email__c: body.contactUsEmail,
        Subject__c: body.contactUsSubject,
        Message__c: body.contactUsMessage,
      });
      return 'success';
    },
  );
}
