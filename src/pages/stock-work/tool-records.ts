import { format, parseISO } from 'date-fns';
import { readDate } from '../../models/day';
import { StringUtil } from '../../models/string-util';
import type { ToolTransactionType, TransactionTool } from './work-records';

type Text = string | null;

/** Tools that are kept together, such as those of a crib or a truck. */
export interface VmiToolCatalog {
  toolCatalogId: string;
  catalogName: string;
  accountNo?: string;
  customerName?: string;
  isActive?: boolean;
  /** Undefined where it could not be counted. */
  numberOfTools?: number;
  /** Separated by semicolons. */
  customerEmailRecipients?: string;
  reminder?: boolean;
}

export interface VmiTool extends TransactionTool {
  toolId: string;
  toolCatalogId: string;
  estimatedReturnDate?: string;
  lastServiceDate?: string;
  maintenanceDueDate?: string;
  mfrCode?: string;
  catalogNumber?: string;
  description?: string;
  binLocation?: string;
  maintenanceType?: string;
  maintReminder?: boolean;
  isActive?: boolean;
  isAvailable?: boolean;
  underMaintenance?: boolean;
  lastCheckOutBy?: string;
  lastCheckOutDate?: string;
  lastCheckInDate?: string;
  maintCheckOutDate?: string;
  maintCheckInDate?: string;
  toolImageId?: string;
}

/** A tool of a transaction. Scanned without a connection, it is only an asset number. */
export type ListedTool = TransactionTool & Partial<Omit<VmiTool, keyof TransactionTool>>;

export interface VmiToolImage {
  toolId?: string;
  toolImageId?: string;
  contentType?: string;
  /** In Base64. */
  image?: string;
}

/** What the user enters about a tool. Days are texts like 2024-05-31. */
export interface ToolForm {
  mfrCode: string;
  catalogNumber: string;
  assetNumber: string;
  binLocation: string | null;
  description: string | null;
  status: boolean;
  maintDescription: string | null;
  dueDate: string | null;
  lastServiced: string | null;
  emailReminder: boolean;
}

export interface Sorting {
  sortBy: string;
  sortDir: string;
}
export interface ToolCatalogFilter extends Sorting {
  nameFilter?: Text;
  statusFilter?: Text;
}
export interface ToolFilter extends Sorting {
  catalogNumber?: Text;
  mfrCode?: Text;
  assetNumber?: Text;
  status?: Text;
}
export const allCatalogs: ToolCatalogFilter = { sortBy: 'CatalogName', sortDir: 'ASC' };
export const allTools: ToolFilter = { sortBy: 'CatalogNumber', sortDir: 'ASC' };

/** Whether the tool can be taken or returned so. */
export function mayTakePart(tool: VmiTool, type: ToolTransactionType): boolean {
  if (!tool.isActive) return false;
  if (type === 'maintenance-checkin') return !!tool.underMaintenance;
  return !tool.underMaintenance && !!tool.isAvailable === type.endsWith('checkout');
}

/** Whether the code on the tool is this one. */
export const hasNumber =
  (number: Text | undefined) =>
  ({ assetNumber }: { assetNumber?: Text }) =>
    StringUtil.lowercaseEqualsTrim(assetNumber, number);

export const isCheckout = (type: ToolTransactionType) => type.endsWith('checkout');

/**
 * The day that a date of a tool means, such as 2024-05-31: a day is the same in whatever zone the device is, a moment
 * is not.
 */
export function dayOf(date: Text | undefined): string | null {
  const [, day] = /^(\d{4}-\d\d-\d\d)(?:$|T00:00)/.exec(date ?? '') ?? [];
  if (day) return day;
  const moment = readDate(date);
  return moment ? format(moment, 'yyyy-MM-dd') : null;
}

/** The same as it is shown; empty without a date. */
export function shownDay(date: Text | undefined): string {
  const day = dayOf(date);
  return day ? format(parseISO(day), 'M/dd/yyyy') : '';
}

/** Whether a tool can be had now; two lines for one that is out. Empty where nothing is known of it. */
export function availabilityText({ isAvailable, underMaintenance, lastCheckOutDate }: ListedTool): string {
  if (isAvailable) return 'Available';
  return lastCheckOutDate && !underMaintenance ? `Checked out\n${shownDay(lastCheckOutDate)}` : '';
}
