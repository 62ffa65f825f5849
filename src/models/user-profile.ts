import type { SObject } from './general-data';
import { read } from './record-reader';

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
    const { text } = read(user);
    this.email = text('Email');
    this.firstName = text('FirstName');
    this.lastName = text('LastName');
    this.fax = text('Fax');
    this.phoneNumber = text('Phone');
    this.username = text('Username');
    this.defaultAccountId = read(user['Contact']).text('Default_Account__c');
  }
}
