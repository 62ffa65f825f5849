/*
 * Turns the organisation's raw credit memo records into the plain objects that the billing pages
 * show. Each record goes through read, whose functions fetch a field by its name as text, number,
 * date or flag. One function makes a row for the list, another the whole memo with its lines, and
 * jobNameAndAddress formats part of that memo for display. The exported types are derived from
 * what the functions return, so changing a returned key changes the type for every user.
 */
import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';
import { salesOrderLine } from '../orders/sales-order';

/** What the organisation answers for one credit memo. */
export interface CreditMemoReply {
  /**
   * Each part may be absent. Without memoLines the detail has an empty list of lines, and without
   * creditMemo its fields are read from undefined.
   */
  creditMemo?: SObject;
  reason?: string;
  memoLines?: { line: SObject; isNote?: boolean }[];
  /** The original order of each returned item, by the id of the order's line. */
  orderLineOrderDetails?: Record<string, SObject[] | undefined>;
}

export type CreditMemoListItem = ReturnType<typeof creditMemoListItem>;
export type CreditMemoDetail = ReturnType<typeof creditMemoDetail>;
/**
 * The element type of memoLines: the fields of salesOrderLine and the three keys that
 * creditMemoDetail adds.
 */
export type CreditMemoLineItem = CreditMemoDetail['memoLines'][number];

export function creditMemoListItem(record: SObject) {
  const { text, number, date } = read(record);
  return {
    id: text('Id'),
    srNumber: text('SR_Number__c'),
    createdOn: date('Created_On__c'),
    customerPONumber: text('Customer_PO_Number__c'),
    account: read(record['PC_Customer_Account__r']).text('Account_Number_for_Display__c'),
    total: number('Order_Total__c'),
  };
}

/**
 * In each line the added keys stand after the spread of salesOrderLine, so they win over keys of
 * the same name. Moving the spread to the end would undo that.
 */
export function creditMemoDetail({ creditMemo, reason, memoLines, orderLineOrderDetails }: CreditMemoReply) {
  const { text, number, date } = read(creditMemo);
  const account = read(creditMemo?.['PC_Customer_Account__r']);
  return {
    /** Whether the cash discount is shown beside the prices. */
    displayCd: account.flag('Is_Display_Net_Total_Prices__c'),
    accountNumber: account.text('PC_Account_Number__c'),
    /** Returned items, and notes between them. */
    memoLines: (memoLines ?? []).map(({ line, isNote = false }) => {
      // Takes the first order filed under the id of the original line. With { L1: [a, b] }, a line
      // whose original id is L1 gets a. An id with no entry falls back to an empty array, so order
      // is undefined and originalSRNumber is read from no record.
      const [order] = orderLineOrderDetails?.[read(line).text('ZUVweb_Original_SO_Line_ID__c') ?? ''] ?? [];
      return {
        ...salesOrderLine(line),
        isNote,
        localManufacturerCode: read(line).text('Local_Manufacturer_Code__c'),
        /** The invoice by which the item was sold. */
        originalSRNumber: read(order).text('SR_Number__c'),
      };
    }),
    reason,
    srNumber: text('SR_Number__c'),
    billToAddressLine1: text('Bill_To_Address_Line_1__c'),
    billToAddressLine2: text('Bill_To_Address_Line_2__c'),
    billToAddressCity: text('Bill_To_Address_City__c'),
    billToAddressState: text('Bill_To_Address_State__c'),
    billToAddressZip: text('Bill_To_Address_Zip__c'),
    customerPONumber: text('Customer_PO_Number__c'),
    dispositionCode: text('Disposition_Code__c'),
    createdOn: date('Created_On__c'),
    shipDate: date('Ship_Date__c'),
    jobName: text('Job_Name__c'),
    merchandiseTotal: number('Merchandise_Total__c'),
    orderTaxAmount: number('Order_Tax_Amount__c'),
    orderTotal: number('Order_Total__c'),
    shipCharges: number('Ship_Charges__c'),
    /** The restocking fee. */
    serviceCharges: number('Service_Charges__c'),
    shipMethod: text('Ship_Method__c'),
    shipPayType: text('Ship_Pay_Type__c'),
    outsideSalesPersonNumber: text('Outside_Sales_Person_Number_Text__c'),
    writtenByName: text('Written_By_Name__c'),
    paymentType: text('Payment_Type__c'),
  };
}

/** The job's name and address in four lines; a missing part leaves its line empty. */
export function jobNameAndAddress(memo: CreditMemoDetail): string {
  const { jobName, billToAddressLine1, billToAddressLine2 } = memo;
  const town = `${memo.billToAddressCity ?? ''} ${memo.billToAddressState ?? ''}`;
  // Missing parts become empty strings and are not dropped, so each part keeps its place. The last
  // one reads like "Reno NV, 89501".
  return [jobName, billToAddressLine1, billToAddressLine2, `${town}, ${memo.billToAddressZip ?? ''}`]
    .map((line) => line ?? '')
    .join('\n');
}
