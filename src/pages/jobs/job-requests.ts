/*
 * Turns calls about jobs into backend requests and their replies into the rows that lists show.
 * Reads go through post, fill in what a reply lacks, and add isLast or isEndless for paging.
 * Writes are more careful, since a request may take effect although its answer is lost: a release
 * goes through Changes and an upload through Uploads, each with a function that reads the data
 * again to find out whether it worked. Events tell the rest of the app about added documents and
 * late releases.
 */
import { Injectable, inject } from '@angular/core';
import { requestDay } from '../../models/day';
import type { SObject } from '../../models/general-data';
import { ExplainedFailure } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { Uploads } from '../../services/organisation/send-file';
import type { UploadForm } from '../../services/organisation/send-file';
import { LONG_REQUEST_TIME, orNothing } from '../../services/request-time';
import { job, jobDocument, jobLineItems, jobReport } from './job';
import type { Job, JobLinesReply } from './job';
import type { JobDocumentFilter, JobListFilter, JobReportFilter } from './job-filters';
import { areOutdated, isReleased, wantedLines } from './release-line';
import type { ReleaseLineWrapper } from './release-line';

/**
 * Serves both as the size asked for and as the measure for the last page, so the two must stay
 * equal.
 */
const PAGE_SIZE = 25;
/**
 * Has no type, name or dates, so it narrows nothing when an upload is looked for.
 */
const allDocuments: JobDocumentFilter = { sortBy: 'createDate', sortDirection: 'DESC' };
const RELEASED_MEANWHILE = 'Some of this material has been released meanwhile. Please check the quantities.';

/** Reads jobs and what belongs to them, and sends releases and documents. */
@Injectable({ providedIn: 'root' })
export class JobRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly uploads = inject(Uploads);

  /**
   * Filters that are not set go out as null, but an empty text stays empty, since ?? replaces just
   * null and undefined.
   */
  async getJobsList(filter: JobListFilter, pageNumber: number) {
    const reply = await this.post<{ jobs?: SObject[]; statusFilterOptions?: string[] }>('/Mobile/Jobs', {
      jobNumberFilter: filter.jobNumberFilter ?? null,
      jobNameFilter: filter.jobNameFilter ?? null,
      accountFilter: filter.account?.id,
      catalogNumberFilter: filter.catalogNumberFilter ?? null,
      statusFilter: filter.statusFilter ?? null,
      poFilter: filter.poNumberFilter ?? null,
      sortBy: filter.sortBy,
      sortDir: filter.sortDirection,
      pageNumber,
    });
    const { jobs, statusFilterOptions } = reply;
    // There is no isLast here, unlike in the other lists: the page is marked as endless instead.
    return { rows: (jobs ?? []).map(job), statusFilterOptions: statusFilterOptions ?? [], isEndless: true };
  }

  async getJobDetail(jobId: string): Promise<Job> {
    const reply = await this.post<{ job: SObject }>('/Mobile/JobDetail', { websiteId: this.websiteId, jobId });
    return job(reply.job);
  }

  /**
   * With 25 lines of which 3 are hidden, this gives 22 rows and isLast is false. If the total is
   * an exact multiple of 25, one more request with no lines is needed to find the end.
   */
  async getJobLineItems(jobId: string, pageNo: number) {
    const serializedFilter = JSON.stringify({ pageNo, pageSize: PAGE_SIZE });
    const body = { websiteId: this.websiteId, jobId, serializedFilter };
    const reply = await this.post<JobLinesReply>('/Mobile/JobLineDetail', body);
    // Counted before hidden lines are left out, since they are part of the page.
    return { rows: jobLineItems(reply), isLast: (reply.jobLines?.length ?? 0) < PAGE_SIZE };
  }

  /**
   * Also the source of truth for a release, read before sending and when looking for its effect. A
   * line missing from the reply counts as outdated before sending, but as fully released
   * afterwards.
   */
  async getUnreleasedJobLines(jobId: string) {
    const { job, releaseLineWrappers } = await this.post<{
      job: { ZUV_Job_Management_Number__c?: string };
      releaseLineWrappers?: ReleaseLineWrapper[];
    }>('/Mobile/ReleaseMaterials', { jobId });
    return { job, releaseLineWrappers: releaseLineWrappers ?? [] };
  }

  /** Has what is wanted of these lines shipped on a day. Gives "success", or the reason for a refusal. */
  doReleaseMaterialsSubmit(jobId: string, shipDay: string, lines: readonly ReleaseLineWrapper[]): Promise<string> {
    // An emptied field ('') counts as 0 and NaN is not above 0, so neither is wanted. The steps
    // below share this one selection.
    const wanted = wantedLines(lines);
    // A function and not a value, because each check needs the quantities of that moment.
    const now = async () => (await this.getUnreleasedJobLines(jobId)).releaseLineWrappers;
    return this.changes.once({
      about: `release of job ${jobId}`,
      what: 'this material was released',
      content: [shipDay, wanted.map(({ line, qtyReleased }) => [line.Id, line.Qty_Released__c, qtyReleased])],
      // If the user saw 2 released and the backend now has 5, nothing is sent and the user is told
      // to check the quantities.
      before: async () => {
        if (areOutdated(wanted, await now())) throw new ExplainedFailure(RELEASED_MEANWHILE);
      },
      send: () => {
        // The unwanted lines are sent too, marked as not released. The test with includes compares
        // references, which works because wantedLines filters without copying.
        const body = {
          jobId,
          shipDate: requestDay(shipDay),
          websiteId: this.websiteId,
          releaseLineWrappers: JSON.stringify(
            lines.map((each) => ({
              ...each,
              qtyReleased: Number(each.qtyReleased),
              isReleased: wanted.includes(each),
            })),
          ),
        };
        // Calls the backend directly, since post has no parameter for the longer time.
        return this.backend.apex<string>('POST', '/Mobile/ReleaseMaterialsSubmit', body, LONG_REQUEST_TIME);
      },
      // For a line with 2 released and 5 wanted, at least 7 must be released now. A colleague's
      // release can reach that as well, so the quantities alone do not prove that this one worked.
      find: async (_, isLastLook) => {
        if (!isReleased(wanted, await now())) return undefined;
        if (await this.hasChangedLast(jobId, wanted)) return 'success';
        if (isLastLook) return undefined; // the user sees the new quantities, and decides
        throw new ExplainedFailure('A colleague has released some of this material, or all of it');
      },
      late: () => this.events.publish('job:released:late', jobId),
    });
  }

  /** Whether the last change of each line was this user's: colleagues release material, too. */
  private async hasChangedLast(jobId: string, lines: readonly ReleaseLineWrapper[]): Promise<boolean> {
    const mine = `Job__c = ${quoted(jobId)} AND LastModifiedById = ${quoted(this.generalData.getUserId())}`;
    // If this gives undefined, no line counts as the user's own, and a release is not reported as
    // a success on a mere guess.
    const found = await orNothing(this.backend.queryAll(`SELECT Id FROM Job_Line__c WHERE ${mine}`));
    // One line last changed by somebody else is enough for false.
    return lines.every(({ line }) => found?.some(({ Id }) => Id === line.Id));
  }

  /** All documents of the job, or of one of its lines. */
  async getJobDocuments(jobId: string, jobLineId: string | undefined, filter: JobDocumentFilter) {
    const reply = await this.post<{ jobDocuments?: SObject[]; jobDocumentTypeFilterOptions?: string[] }>(
      '/Mobile/JobDocuments',
      {
        jobId,
        jobDocumentFilterType: filter.type ? [filter.type] : null,
        jobDocumentFilterDateTo: requestDay(filter.dateTo),
        jobDocumentFilterDateFrom: requestDay(filter.dateFrom),
        jobDocumentNameFilter: filter.name ?? null,
        sortBy: filter.sortBy,
        sortDir: filter.sortDirection,
        pageNumber: 1,
        jobLineId,
      },
    );
    const types = reply.jobDocumentTypeFilterOptions ?? [];
    // Page 1 is the only one asked for, so the list is told that nothing follows.
    return { rows: (reply.jobDocuments ?? []).map(jobDocument), isLast: true, types };
  }

  /** The types that a new document can have. */
  async getJobDocumentPicklistValues(): Promise<string[]> {
    const { fields } = await this.backend.describe<{
      fields: { name: string; picklistValues: { value: string }[] }[];
    }>('Job_Document__c');
    // Without such a field the result is an empty list, not an error.
    const field = fields.find(({ name }) => name === 'Document_Type__c');
    return (field?.picklistValues ?? []).map(({ value }) => value);
  }

  async uploadJobDocument(
    jobId: string,
    jobLineId: string | undefined,
    documentType: string,
    nm: string,
    file: File,
  ): Promise<void> {
    // Used twice: as the late handler of the upload, and below once send has resolved. If send
    // fails, the call below is not reached.
    const added = () => this.events.publish('jobDocument:added');
    await this.uploads.send({
      to: jobLineId ?? jobId,
      file,
      details: [documentType, nm],
      object: 'Job_Document__c',
      // The record is created first, and its reply brings the fields for sending the file. The id
      // is split off because it is not part of that form.
      create: async () => {
        const { jobDocumentId: id, ...form } = await this.post<UploadForm & { jobDocumentId: string }>(
          '/Mobile/JobDocumentCreate',
          { jobId, jobLineId, documentType, nm, fileSize: file.size, attachmentName: file.name },
        );
        // Finding the id is not enough, because the record exists before its file does. The file's
        // URL shows that the upload has arrived.
        const isThere = async () => {
          const { rows } = await this.getJobDocuments(jobId, jobLineId, allDocuments);
          return rows.some(({ documentId, fileUrl }) => documentId === id && !!fileUrl);
        };
        return { id, form, isThere };
      },
      late: added,
    });
    added();
  }

  /** All reports of the job, with what opening one of them needs. */
  async getJobReports(jobId: string, filter: JobReportFilter) {
    const reply = await this.post<{
      jobReports?: SObject[];
      jobReportTypeFilterOptions?: string[];
      templateId?: string;
      suppressLotLineItems?: boolean;
      suppressServiceLineItems?: boolean;
    }>('/Mobile/JobReports', {
      websiteId: this.websiteId,
      jobId,
      jobReportFilterType: filter.type ? [filter.type] : null,
      jobReportFilterDateTo: requestDay(filter.dateTo),
      jobReportFilterDateFrom: requestDay(filter.dateFrom),
      jobReportFilterName: filter.name ?? null,
      sortBy: filter.sortBy,
      sortDir: filter.sortDirection,
      pageNumber: 1,
    });
    // The reply is spread first, so the template id and the two suppress flags reach the caller,
    // while rows and isLast are set here.
    return { ...reply, rows: (reply.jobReports ?? []).map(jobReport), isLast: true };
  }

  /** What the distributor keeps in its own warehouse for the job. */
  async getCustomerInventory({ id: jobId, pcCustomerAccountId }: Job, pageNumber: number) {
    const body = { jobId, websiteId: this.websiteId, pageSize: PAGE_SIZE, pageNumber, pcCustomerAccountId };
    const items = await this.post<WarehouseItemWrapper[] | null>('/Mobile/CustomerInventory', body);
    // A null reply becomes an empty last page. 24 items end the list, 25 do not.
    return { rows: items ?? [], isLast: (items?.length ?? 0) < PAGE_SIZE };
  }

  /**
   * Asked for with each request and not kept in a field, so the website has to be known by then,
   * not when this service is created.
   */
  private get websiteId(): string {
    return this.generalData.getWebsite().Id;
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}

/**
 * Passed on as it comes, so templates use the backend's own field names here.
 */
export interface WarehouseItemWrapper {
  warehouseItem: {
    Manufacturer_Code__c?: string;
    Catalog_Number__c?: string;
    Description__c?: string;
  };
  productId?: string;
}
