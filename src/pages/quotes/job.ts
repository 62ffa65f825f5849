import type { SObject } from '../../models/general-data';

/** A construction job to which a request can belong. */
export interface JobRecord extends SObject {
  Id: string;
  Job_Name__c?: string;
  ZUV_Job_Management_Number__c?: string;
}

/** A job's name, or its number if it has no name. */
export function jobText(job: JobRecord): string {
  return job.Job_Name__c?.trim() ? job.Job_Name__c : (job.ZUV_Job_Management_Number__c ?? '');
}
