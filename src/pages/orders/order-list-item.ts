/*
 * Turns backend records of web orders and sales orders into one kind of row, so that a list can
 * mix and sort them. Each kind has its own function for the fields that differ, and both share one
 * for the rest.
 */
import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';
import { StringUtil } from '../../models/string-util';

/** Where an order can come in. */
export const orderSources = {
  vmi: { name: 'VMI', icon: 'zuv-vmi' },
  'web-order': { name: 'Web Order', icon: 'zuv-web-order' },
  'store-order': { name: 'Store Order', icon: 'zuv-store-order' },
  vodireve: { name: 'Vodireve', icon: 'zuv-vodireve' },
};

/** A web order or sales order, as the list shows it. */
export interface OrderListItem {
  id: string;
  /**
   * A key of the table above, which gives the row its name and icon.
   */
  source: keyof typeof orderSources;
  orderNumber?: string;
  orderDate?: Date;
  status?: string;
  total?: number;
  poNumber?: string;
  accountNumber?: string;
}

export function webOrderItem(record: SObject): OrderListItem {
  const { text, date } = read(record);
  return {
    ...common(record),
    source: 'web-order',
    orderNumber: text('Generated_Reference_ID__c'),
    orderDate: date('Order_Date__c'),
    status: text('Display_Status__c'),
  };
}

export function salesOrderItem(record: SObject): OrderListItem {
  const { text, date } = read(record);
  // Compares without regard to case. A code that is neither CCS nor VMI makes it a store order.
  const cameBy = (code: string) => StringUtil.lowercaseEquals(text('Order_Source_Code__c'), code);
  return {
    ...common(record),
    source: cameBy('CCS') ? 'vodireve' : cameBy('VMI') ? 'vmi' : 'store-order',
    orderNumber: text('SR_Number__c'),
    orderDate: date('Created_On__c'),
    status: text('Status_Description__c'),
  };
}

/**
 * Reads the fields that have the same name in both kinds of record; the account number comes from
 * the related account.
 */
function common(record: SObject) {
  const { text, number } = read(record);
  return {
    id: record['Id'] as string,
    total: number('Order_Total__c'),
    poNumber: text('Customer_PO_Number__c'),
    accountNumber: read(record['PC_Customer_Account__r']).text('Account_Number_for_Display__c'),
  };
}

/** The newest first, or with "ASC" the oldest. */
export function sortOrdersByDate(orders: readonly OrderListItem[], direction: string): OrderListItem[] {
  const sign = direction === 'ASC' ? 1 : -1;
  // Sorts a copy, so the given array keeps its order. An order without a date counts as 0, the
  // start of 1970, so it comes last with "DESC" and first with "ASC".
  return [...orders].sort((a, b) => sign * (Number(a.orderDate ?? 0) - Number(b.orderDate ?? 0)));
}
