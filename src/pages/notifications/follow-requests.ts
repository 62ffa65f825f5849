import { Injectable, inject } from '@angular/core';
import type { Account } from '../../models/general-data';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';

export interface FollowableJob {
  Id: string;
  ZUV_Job_Management_Number__c?: string;
  Job_Name__c?: string;
}

/** Makes the user follow a job. */
export interface FollowedJob {
  Id: string;
  Job__c: string;
}

/** Keeps the user from following an account; without one, an account is followed. */
export interface ExcludedAccount {
  Id: string;
  Account__c: string;
}

/** The jobs and accounts of which the user is told. */
@Injectable({ providedIn: 'root' })
export class FollowRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly generalData = inject(GeneralDataService);

  getAllJobsToFollow(): Promise<FollowableJob[]> {
    return this.backend.queryAll(
      'SELECT Id, ZUV_Job_Management_Number__c, Job_Name__c FROM Job__c' +
        ` WHERE PC_Customer__c = ${quoted(this.generalData.requireActiveAccount().Customer__c)}` +
        ' ORDER BY ZUV_Job_Management_Number__c ASC',
    );
  }

  getFollowedJobs(): Promise<FollowedJob[]> {
    return this.backend.queryAll(
      'SELECT Job__r.ZUV_Job_Management_Number__c, Job__r.Job_Name__c, Job__c, Id FROM Contact_Job__c' +
        ` WHERE Contact__c = ${quoted(this.contactId)}`,
    );
  }

  getAccountsExcludedFromNotifications(): Promise<ExcludedAccount[]> {
    return this.backend.queryAll(
      `SELECT Account__c, Id, Contact__c FROM Notification_Accounts__c WHERE Contact__c = ${quoted(this.contactId)}`,
    );
  }

  /** Makes the user follow just these of the jobs. */
  async updateFollowedJobs(jobs: FollowableJob[], wanted: ReadonlySet<FollowableJob>): Promise<void> {
    const unwanted = idsOf(jobs.filter((job) => !wanted.has(job)));
    await this.update('/Mobile/UpdateFollowedJobs', [...idsOf([...wanted])], async () => {
      const now = jobs.length ? await this.getFollowedJobs() : [];
      const followed = new Set(now.map((each) => each.Job__c));
      return {
        jobIdsForFollow: jobs.filter((job) => wanted.has(job) && !followed.has(job.Id)).map(({ Id }) => Id),
        contactJobIdsForUnfollow: now.filter((each) => unwanted.has(each.Job__c)).map(({ Id }) => Id),
      };
    });
  }

  /** Makes the user follow just these of the accounts. */
  async updateFollowedAccounts(accounts: Account[], wanted: ReadonlySet<Account>): Promise<void> {
    const followed = idsOf([...wanted]);
    await this.update('/Mobile/UpdateFollowedAccounts', [...followed], async () => {
      const excluded = new Set((await this.getAccountsExcludedFromNotifications()).map((each) => each.Account__c));
      return {
        accountIdsForUnfollow: accounts
          .filter((each) => !wanted.has(each) && !excluded.has(each.Id))
          .map(({ Id }) => Id),
        accountIdsForFollow: [...excluded].filter((id) => followed.has(id)),
      };
    });
  }

  /** `missing` tells what still has to change: nothing once the request has worked. */
  private async update(path: string, wanted: unknown, missing: () => Promise<Record<string, string[]>>): Promise<void> {
    await this.changes.set<unknown, Record<string, string[]>>({
      about: path,
      content: wanted,
      before: missing,
      send: (changes) => this.backend.apex('POST', path, { contactId: this.contactId, ...changes }),
      find: async () => Object.values(await missing()).every((ids) => !ids.length) || undefined,
    });
  }

  private get contactId(): string {
    return this.generalData.getContact().Id;
  }
}

const idsOf = (records: { Id: string }[]) => new Set(records.map(({ Id }) => Id));
