/*
 * Defines by what the lists of jobs, documents and reports can be filtered and sorted. The sort
 * fields are constant pairs, and the filter types take their permitted sortBy values from them, so
 * a field added to a list of pairs is accepted by its filter as well.
 */
import type { AccountSummary } from '../../models/account-summary';
import type { SortDirection } from '../../models/sort-direction';

interface Sorting<Field extends string> {
  sortBy: Field;
  /**
   * The template type accepts the plain text of a direction, such as 'DESC', so a default filter
   * can be written without importing SortDirection.
   */
  sortDirection: `${SortDirection}`;
}

/** What each list shows; empty members leave nothing out. Days are texts like 2024-12-31. */
export interface JobListFilter extends Sorting<(typeof jobSortFields)[number][0]> {
  jobNumberFilter?: string | null;
  jobNameFilter?: string | null;
  account?: AccountSummary | null;
  catalogNumberFilter?: string | null;
  statusFilter?: string | null;
  poNumberFilter?: string | null;
}

/** For the documents or the reports of a job. */
export interface JobPaperFilter<Field extends string = string> extends Sorting<Field> {
  type?: string | null;
  dateFrom?: string | null;
  dateTo?: string | null;
  name?: string | null;
}
export type JobDocumentFilter = JobPaperFilter<(typeof documentSortFields)[number][0]>;
export type JobReportFilter = JobPaperFilter<(typeof reportSortFields)[number][0]>;

/**
 * Pairs of a field name and its label, in that order: the types above pick index 0. Without the
 * const assertion the names would widen to string, and any text would pass as sortBy.
 */
export const jobSortFields = [
  ['ZUV_Job_Management_Number__c', 'Job Id'],
  ['Job_Name__c', 'Job Name'],
  ['Account_Number__c', 'Account #'],
  ['Created_On__c', 'Created Date'],
  ['Status__c', 'Job Status'],
] as const;

export const documentSortFields = [
  ['type', 'Type'],
  ['createDate', 'Date'],
  ['name', 'Title'],
] as const;

export const reportSortFields = [
  ['Created_Date__c', 'Date'],
  ['Report_Name__c', 'Report Name'],
  ['Report_Name_Value__c', 'Report Type'],
] as const;
