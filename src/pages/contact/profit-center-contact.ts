/*
 * Turns backend records into the plain values that the contact pages show. `SalesPerson` reads its
 * record through the record reader; `ProfitCenterContact` takes over the website's fields under
 * its own names and picks the hours for a given day. Both read their record once, in the
 * constructor, so changed data needs a new object.
 */
import type { SObject, Website } from '../../models/general-data';
import { read } from '../../models/record-reader';

/** Someone who sells to the customer. */
export class SalesPerson {
  readonly name?: string;
  readonly email?: string;
  readonly phone?: string;

  constructor(record: SObject, branchPhone?: string) {
    const { text } = read(record);
    this.name = text('Name__c');
    this.email = text('Email__c');
    // `||` instead of `??`, so that an empty phone also falls back: '' with the branch's
    // '555-0100' gives '555-0100'.
    this.phone = text('Phone__c') || branchPhone;
  }
}

/** How to reach the branch of the user's website. */
export class ProfitCenterContact {
  readonly activePCPhone?: string;
  readonly activePCEmergencyPhone?: string;
  readonly activePCEmail?: string;
  readonly activePCFax?: string;
  readonly activePCAddress1?: string;
  /**
   * Unlike its neighbours it can't be undefined: a missing second line becomes '', which the
   * address component skips.
   */
  readonly activePCAddress2: string;
  readonly activePCCity?: string;
  readonly activePCState?: string;
  readonly activePCZip?: string;
  readonly activePCHoursMondayFriday?: string;
  readonly activePCHoursSaturday?: string;
  readonly activePCHoursSunday?: string;

  /**
   * The type leaves out `Id`, which is not read here, so a few fields are enough to build one, as
   * the tests do.
   */
  constructor(
    website: Omit<Website, 'Id'>,
    readonly publicEmailAddresses: readonly string[] = [],
  ) {
    this.activePCPhone = website.Phone__c;
    this.activePCEmergencyPhone = website.Emergency_Hours_Phone__c;
    this.activePCEmail = website.Customer_Service_Email__c;
    this.activePCFax = website.Fax__c;
    this.activePCAddress1 = website.Profit_Center_Address_1__c;
    this.activePCAddress2 = website.Profit_Center_Address_2__c ?? '';
    this.activePCCity = website.Profit_Center_Address_City__c;
    this.activePCState = website.Profit_Center_Address_State__c;
    this.activePCZip = website.Profit_Center_Address_Zip__c;
    this.activePCHoursMondayFriday = website.Business_Hours_Monday_Friday__c;
    this.activePCHoursSaturday = website.Business_Hours_Saturday__c;
    this.activePCHoursSunday = website.Business_Hours_Sunday__c;
  }

  /** As the branch words them; nothing where it tells none. */
  hoursOn(day: Date): string | undefined {
    // `getDay` gives 0 for Sunday and 6 for Saturday, by the device's local time; 1 to 5 fall
    // through to the weekday hours.
    if (day.getDay() === 0) return this.activePCHoursSunday;
    return day.getDay() === 6 ? this.activePCHoursSaturday : this.activePCHoursMondayFriday;
  }
}
