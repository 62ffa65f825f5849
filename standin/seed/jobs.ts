import type { Org } from '../org';

declare module '../records' {
  interface Records {
    /** A construction job for which the branch supplies the material. */
    Job__c: {
      ZUV_Job_Management_Number__c: string;
      Job_Name__c: string | null;
      /** The customer whose job it is, and the account that it is billed to. */
      PC_Customer__c: string;
      PC_Customer_Account__c: string;
      Status__c: string;
    };
  }
}

export function seedJobs({ store }: Org): void {
  const [, medical, lofts, , school] = store.find('PC_Customer_Account__c');
  const job = (number: string, account: typeof medical, name: string | null) =>
    store.insert('Job__c', {
      ZUV_Job_Management_Number__c: number,
      Job_Name__c: name,
      PC_Customer__c: account.Customer__c,
      PC_Customer_Account__c: account.Id,
      Status__c: 'Open',
    });
  const followed = job('JM-20771', medical, 'Orchard Point Medical');
  store.insert('Contact_Job__c', { Contact__c: store.find('Contact')[0].Id, Job__c: followed.Id });
  job('JM-20804', lofts, 'Mill Race Lofts');
  job('JM-20816', lofts, 'Mill Race Lofts - Parking Deck and Temporary Power for the Second Phase');
  job('JM-20839', school, null);
  job('JM-20852', school, 'Harlow Middle School');
}
