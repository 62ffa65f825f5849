/*
 * Turns one raw statement record into a list row with the account's name and number and a readable
 * period.
 */
import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';

const allMonthNames = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sept', 'Oct', 'Nov', 'Dec'];

export type StatementItem = ReturnType<typeof statementItem>;

/**
 * Months count from 1 and the array from 0, so month 9 takes index 8, "Sept". A missing month or
 * year leaves its part empty.
 */
export function statementItem(record: SObject) {
  const { number } = read(record);
  const account = read(record['Account__r']);
  return {
    id: record['Id'] as string,
    accountName: account.text('Account_Name__c'),
    accountNumber: account.text('Account_Number_for_Display__c'),
    /** "Sept 2023" */
    period: `${allMonthNames[number('Month_Number__c')! - 1] ?? ''} ${number('Year__c') ?? ''}`,
  };
}
