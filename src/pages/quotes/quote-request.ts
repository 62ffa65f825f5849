import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';

/** One entry of the list of quote requests. */
export type QuoteRequestListItem = ReturnType<typeof quoteRequestListItem>;

export function quoteRequestListItem(record: SObject) {
  const { text, number, date } = read(record);
  return {
    id: record['Id'] as string,
    createdDate: date('CreatedDate'),
    /** The number that users know. */
    referenceId: text('Generated_Reference_ID__c'),
    itemsCount: number('Items_Count__c'),
    custAcctNumForDisplay: accountNumber(record),
  };
}

/** What the organisation answers for one quote request. */
export interface QuoteRequestReply {
  quoteRequest: SObject;
  quoteRequestItems?: SObject[];
  notes?: SObject[];
}

export type QuoteRequestLineItem = ReturnType<typeof quoteRequestLineItem>;

export function quoteRequestDetail({ quoteRequest, quoteRequestItems, notes }: QuoteRequestReply) {
  const { text, date } = read(quoteRequest);
  const creator = read(quoteRequest['CreatedBy']);
  const lineItems = (quoteRequestItems ?? []).map(quoteRequestLineItem);
  return {
    id: quoteRequest['Id'] as string,
    generatedRefId: text('Generated_Reference_ID__c'),
    createdBy: { firstName: creator.text('FirstName') ?? '', lastName: creator.text('LastName') ?? '' },
    /** Notes added later; the text of the request itself is in `notes`. */
    quoteRequestNotes: (notes ?? []).map((note) => ({ id: note['Id'] as string, note: read(note).text('Notes__c') })),
    lineItems,
    lineCount: lineItems.length,
    customerEmail: text('Customer_Email_Address__c'),
    customerPhone: text('Customer_Phone_Number__c'),
    customerFax: text('Customer_Fax_Number__c'),
    jobName: text('Job_Name__c'),
    notes: text('Notes__c'),
    requiredByDate: date('Order_Required_By_Date__c'),
    quoteExpectedDate: date('Quote_Expected_Date__c'),
    requestForQuoteContactName: text('Request_For_Quote_Contact_Name__c'),
    accountForDisplay: accountNumber(quoteRequest),
  };
}

function quoteRequestLineItem(record: SObject) {
  const { text, number, flag, children } = read(record);
  const attachments = flag('Is_Attachment__c') ? children('Attachments') : [];
  return {
    attachments: attachments.map(({ Id, ParentId }) => ({ id: Id as string, parentId: ParentId as string })),
    description: text('Description__c'),
    longDescription: text('Long_Description__c'),
    quantityOrdered: number('Quantity_Ordered__c'),
    catalogNumber: text('Catalog_Number__c'),
    manufacturerCode: text('Manufacturer_Code__c'),
    productId: text('Product_ID__c'),
    isCustom: flag('Is_Custom__c'),
    customerPartNumber: text('Customer_Part_Number__c'),
    customerPartDescription: text('Customer_Part_Description__c'),
    notes: text('Notes__c'),
    /** How the item was put together in the product builder. */
    pbItemData: text('PB_Item_Data__c'),
  };
}

/** The request that a user has just made, among the latest of all who share the account. */
export async function findMade<Request extends { id: string }>(
  userId: string,
  latest: readonly Request[],
  before: ReadonlySet<string>,
  readRequest: (id: string) => Promise<{ quoteRequest: SObject }>,
): Promise<Request | undefined> {
  for (const request of latest)
    if (
      !before.has(request.id) &&
      read((await readRequest(request.id)).quoteRequest['CreatedBy']).text('Id') === userId
    )
      return request;
  return undefined;
}

const accountNumber = (record: SObject) => read(record['PC_Customer_Account__r']).text('Account_Number_for_Display__c');
