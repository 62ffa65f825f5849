import type { SObject } from './general-data';

/** The signed-in user's profile; empty when the query found nobody. */
export class UserProfile {
  readonly email?: string;
  readonly firstName?: string;
  readonly lastName?: string;
  readonly fax?: string;
  readonly phoneNumber?: string;
  readonly username?: string;
  readonly defaultAccountId?: string;

  constructor({ totalSize, records }: { totalSize: number; records: SObject[] }) {
    if (!(totalSize > 0)) return;
    const [user] = records;
    this.email = user['Email'];
    this.firstName = user['FirstName'];
    this.lastName = user['LastName'];
    this.fax = user['Fax'];
    this.phoneNumber = user['Phone'];
    this.username = user['Username'];
    this.defaultAccountId = user['Contact']?.Default_Account__c;
  }
}
