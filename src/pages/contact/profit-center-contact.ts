import type { SObject, Website } from '../../models/general-data';
import { read } from '../../models/record-reader';

type Text = string | null;

/** Someone who sells to the customer. */
export class SalesPerson {
  readonly name?: Text;
  readonly email?: Text;
  readonly phone?: Text;

  constructor(record: SObject, branchPhone?: Text) {
    const { text } = read(record);
    this.name = text('Name__c');
    this.email = text('Email__c');
    this.phone = text('Phone__c') || branchPhone;
  }
}

/** How to reach the branch of the user's website. */
export class ProfitCenterContact {
  readonly activePCPhone?: Text;
  readonly activePCEmergencyPhone?: Text;
  readonly activePCEmail?: Text;
  readonly activePCFax?: Text;
  readonly activePCAddress1?: Text;
  readonly activePCAddress2: string;
  readonly activePCCity?: Text;
  readonly activePCState?: Text;
  readonly activePCZip?: Text;
  readonly activePCHoursMondayFriday?: Text;
  readonly activePCHoursSaturday?: Text;
  readonly activePCHoursSunday?: Text;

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
  hoursOn(day: Date): Text | undefined {
    if (day.getDay() === 0) return this.activePCHoursSunday;
    return day.getDay() === 6 ? this.activePCHoursSaturday : this.activePCHoursMondayFriday;
  }
}
