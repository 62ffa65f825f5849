import { formatAmount } from '../../models/amount';
import type { SObject } from '../../models/general-data';

export type Role = 'Standard' | 'Administrator' | 'Limited';

/** The fields of a user's Contact that administrators see and change. */
const contactFields = {
  texts: ['Email', 'FirstName', 'LastName', 'Phone', 'Fax', 'Approver__c'],
  flags: [
    'Active__c',
    'Place_Orders__c',
    'Require_Approval_For_Web_Orders__c',
    'Approval_Required_All__c',
    'Request_Quotes__c',
    'Pay_Invoices__c',
    'Allow_Vendor_Managed_Inventory__c',
    'Allow_VMI_Edit__c',
    'Access_Accounts__c',
    'Share_Catalog__c',
    'Hide_Prices__c',
    'Hide_List_Prices__c',
    'Hide_Statements__c',
    'Hide_Credit_Memos__c',
    'Hide_Invoice__c',
    'Hide_Jobs__c',
    'Hide_Discussions__c',
  ],
} as const;
type Flag = (typeof contactFields.flags)[number];
type Text = (typeof contactFields.texts)[number];

/** The record has further fields, which are sent back unchanged. */
export interface UserContact extends SObject, Partial<Record<Flag, boolean>>, Partial<Record<Text, string | null>> {
  Approval_Amount__c?: number | string;
}

/** A user of the customer's company. */
export interface PortalUser {
  Id: string;
  IsActive?: boolean;
  Profile?: { Name?: string };
  Contact: UserContact;
}

/** An account that a limited user may act for. */
export interface SelectedAccountEntry extends SObject {
  Account__c: string;
  Account__r?: { PC_Account_Number__c?: string; Account_Name__c?: string };
}

/** A shared list that a limited user may see. */
export interface SelectedListEntry extends SObject {
  Catalog__c: string;
  Catalog__r?: { Catalog_Name__c?: string };
}

/** What a new user may do. */
export const newUserContact: UserContact = {
  Share_Catalog__c: true,
  Access_Accounts__c: true,
  Place_Orders__c: true,
  Hide_Prices__c: false,
  Hide_List_Prices__c: false,
  Hide_Statements__c: false,
  Hide_Discussions__c: false,
  Hide_Invoice__c: false,
  Require_Approval_For_Web_Orders__c: false,
  Approval_Required_All__c: false,
  Hide_Jobs__c: false,
  Request_Quotes__c: false,
  Hide_Credit_Memos__c: false,
};

/** What can be hidden from a limited user. A setting is offered only if the general data's flag `offeredBy` is set. */
export const hidingSettings = [
  { field: 'Hide_Prices__c', label: 'Hide Prices', offeredBy: 'canViewPrices' },
  { field: 'Hide_List_Prices__c', label: 'Hide Base Prices', offeredBy: 'canViewListPrices' },
  { field: 'Hide_Statements__c', label: 'Hide Statements', offeredBy: 'canViewStatements' },
  { field: 'Hide_Credit_Memos__c', label: 'Hide Credit Memos', offeredBy: 'canViewCreditMemos' },
  { field: 'Hide_Invoice__c', label: 'Hide Orders and Invoices', offeredBy: 'canViewOrdersAndInvoices' },
  { field: 'Hide_Jobs__c', label: 'Hide Jobs', offeredBy: undefined },
  { field: 'Hide_Discussions__c', label: 'Hide Discussions', offeredBy: 'canViewDiscussions' },
] as const satisfies { field: Flag; label: string; offeredBy: string | undefined }[];

export function approvalAmount({ Approval_Amount__c: amount }: UserContact): number {
  return Number(amount) || 0;
}

/** Says in words whether the user may place web orders. */
export function webOrderSummary(contact: UserContact, approverName: string): string {
  if (!contact.Place_Orders__c) return 'No';
  if (!contact.Require_Approval_For_Web_Orders__c) return 'Yes, approval not required.';
  const orders = contact.Approval_Required_All__c
    ? 'for all orders'
    : `for orders greater than ${formatAmount(approvalAmount(contact))}`;
  return `Yes, approval required by ${approverName} ${orders}.`;
}

/** What only limits a limited user: the organisation lifts it for others, whatever is sent. */
const limits: readonly Flag[] = ['Access_Accounts__c', 'Share_Catalog__c'];

/** Whether a contact was saved as it was sent. */
export function isSameContact(saved: UserContact, sent: UserContact, role: Role): boolean {
  const flags = contactFields.flags.filter((field) => role === 'Limited' || !limits.includes(field));
  return (
    flags.every((field) => !!saved[field] === !!sent[field]) &&
    contactFields.texts.every((field) => hasSameText(field, saved, sent)) &&
    approvalAmount(saved) === approvalAmount(sent)
  );
}

export function isNamedAs(saved: UserContact, sent: UserContact): boolean {
  return hasSameText('FirstName', saved, sent) && hasSameText('LastName', saved, sent);
}

function hasSameText(field: Text, saved: UserContact, sent: UserContact): boolean {
  return (saved[field] ?? '').trim() === (sent[field] ?? '').trim();
}
