import { format, subDays } from 'date-fns';
import type { FastifyInstance } from 'fastify';
import { day, demand, json, list, number, oneOf, optional, own, permissibleAccounts, record, text } from '../checks';
import { distinct, isBetween, matches } from '../filters';
import { itemSources } from '../lists';
import type { Caller, Org } from '../org';
import { pdf } from '../pdf';
import type { Row } from '../store';
import { offerUpload } from '../uploads';

type Text = string | null;

declare module '../records' {
  interface Records {
    Job__c: Job;
    Job_Line__c: JobLine;
    Purchase_Order__c: { PO_Number__c: string; Ship_Date__c: Text };
    Purchase_Order_Line__c: { Purchase_Order__c: string; Job_Line__c: string; Quantity_Ordered__c: number };
    Customer_Shipping_Memo__c: { ZUV_Customer_Shipping_Memo_Id__c: number; Ship_Date__c: Text };
    Customer_Shipping_Memo_Line__c: {
      Customer_Shipping_Memo__c: string;
      Job_Line__c: string;
      Qty_Ship__c: number | null;
    };
    Job_Document__c: JobDocument;
    Job_Report__c: {
      Job__c: string;
      Report_Name__c: string;
      /** The kind of report. */
      Report_Name_Value__c: string;
      Created_Date__c: string;
      Updated_Date__c: Text;
      Job_Management_Report_ID__c: string;
      Name__c: Text;
    };
    /** What the branch keeps for a customer in its own warehouse. */
    Warehouse_Item__c: {
      Job__c: string;
      Description__c: string;
      Manufacturer_Code__c: Text;
      Catalog_Number__c: Text;
      Product_ID__c: Text;
    };
  }
}

type Party =
  `${'Lender' | 'General_Contractor' | 'Owner' | 'Architect' | 'Engineer' | 'Bonding_Company'}_${'Name' | 'Contact' | 'Address' | 'City' | 'State' | 'Zip' | 'Phone' | 'Email'}__c`;

/** A construction job for which the branch supplies the material. */
export interface Job extends Partial<Record<Party, Text>> {
  ZUV_Job_Management_Number__c: string;
  Job_Name__c: Text;
  /** The customer whose job it is, and the account that it is billed to. */
  PC_Customer__c: string;
  PC_Customer_Account__c: string;
  Account_Number__c: string;
  Status__c: string;
  Created_On__c: string;
  Customer_PO_Number__c: Text;
  Project_Manager_Name__c: Text;
  Housing_Track_Number__c: Text;
  Lot_Number__c: Text;
  Material_Description__c: Text;
  Job_Terms__c: Text;
  First_Ship_Date__c: Text;
  Last_Ship_Date__c: Text;
  Jobsite_Location__c: Text;
  Electric_Contract_Job_Amount__c: number | null;
  /** 0.1 is ten percent. */
  Retention_Percentage__c: number | null;
  Material_Sell_Price__c: number | null;
  Tenant_Imprv_Yes__c: number;
  Tenant_Imprv_No__c: number;
  Inside_Sales_Person_Number__c: Text;
  Inside_Sales_Person_Name__c: Text;
  Outside_Sales_Person_Number__c: Text;
  Outside_Sales_Person_Name__c: Text;
  Ship_To_Address_Line_1__c: string;
  Ship_To_Address_Line_2__c: Text;
  Ship_To_Address_City__c: string;
  Ship_To_Address_State__c: string;
  Ship_To_Address_Zip__c: string;
  Bill_To_Address_Line_1__c: string;
  Bill_To_Address_City__c: string;
  Bill_To_Address_State__c: string;
  Bill_To_Address_Zip__c: string;
}

export interface JobLine {
  Job__c: string;
  ZUV_JM_Line_Id__c: Text;
  Sequence_Number__c: number;
  Group_Name__c: Text;
  /** Free text between the items. */
  Is_Note__c: boolean;
  Line_Notes__c: Text;
  /** Both are for the branch's eyes only. */
  Suppress_Line__c: boolean;
  Hide_From_Customer__c: boolean;
  Description__c: Text;
  Designation__c: Text;
  Manufacturer_Code__c: Text;
  Catalog_Number__c: Text;
  Product_ID__c: Text;
  Line_Type__c: Text;
  Job_Material_Status__c: Text;
  Qty_Ordered__c: number | null;
  Qty_Released__c: number | null;
  Shipped_Qty__c: number | null;
  Invoice_Qty__c: number | null;
  Qty_For_Release__c: number | null;
  Customer_WH_Quantity__c: number | null;
  Specification_Path__c: Text;
}

interface JobDocument {
  Job__c: string;
  /** For the document of one line. */
  Job_Line__c: Text;
  Name: string;
  Document_Type__c: string;
  Created_On__c: string;
  /** Sent by a user of the portal. */
  Is_From_Customer__c: boolean;
  /** Nothing until the file has arrived; the document is listed from then on. */
  Attachment__c: Text;
}

export const documentTypes = ['Approval Drawing', 'Change Order', 'Lien Waiver', 'Photo', 'Submittal'];
const LIST_PAGE = 25;
const direction = oneOf<'ASC' | 'DESC'>('ASC', 'DESC');

export default function (app: FastifyInstance, org: Org): void {
  const { apex } = org;

  apex.post(
    '/Mobile/Jobs',
    {
      jobNumberFilter: optional(text),
      jobNameFilter: optional(text),
      accountFilter: optional(own('PC_Customer_Account__c')),
      catalogNumberFilter: optional(text),
      statusFilter: optional(text),
      poFilter: optional(text),
      sortBy: oneOf('ZUV_Job_Management_Number__c', 'Job_Name__c', 'Account_Number__c', 'Created_On__c', 'Status__c'),
      sortDir: direction,
      pageNumber: number,
    },
    ({ user, body }) => {
      demand({ org, user }, 'showJobs');
      const { store } = org;
      const accounts = new Set(permissibleAccounts(org, user).map(({ Id }) => Id));
      const all = store.find('Job__c', (job) => accounts.has(job.PC_Customer_Account__c));
      const withItem =
        body.catalogNumberFilter &&
        new Set(
          store
            .find('Job_Line__c', (line) => matches(line.Catalog_Number__c, body.catalogNumberFilter))
            .map((line) => line.Job__c),
        );
      const found = all.filter(
        (job) =>
          matches(job.ZUV_Job_Management_Number__c, body.jobNumberFilter) &&
          matches(job.Job_Name__c, body.jobNameFilter) &&
          matches(job.Customer_PO_Number__c, body.poFilter) &&
          (!body.accountFilter || job.PC_Customer_Account__c === body.accountFilter.Id) &&
          (!body.statusFilter || job.Status__c === body.statusFilter) &&
          (!withItem || withItem.has(job.Id)),
      );
      return {
        jobs: sorted(found, body.sortBy, body.sortDir)
          .slice((body.pageNumber - 1) * LIST_PAGE, body.pageNumber * LIST_PAGE)
          .map((job) => jobRecord(org, job)),
        statusFilterOptions: distinct(all.map((job) => job.Status__c)),
      };
    },
  );

  apex.post('/Mobile/JobDetail', { websiteId: record('Website__c'), jobId: own('Job__c') }, ({ body }) => ({
    job: jobRecord(org, body.jobId),
  }));

  apex.post(
    '/Mobile/JobLineDetail',
    { websiteId: record('Website__c'), jobId: own('Job__c'), serializedFilter: text },
    ({ body, origin }) => {
      const { store } = org;
      const { pageNo, pageSize } = JSON.parse(body.serializedFilter) as { pageNo: number; pageSize: number };
      const lines = store
        .find('Job_Line__c', (line) => line.Job__c === body.jobId.Id)
        .slice((pageNo - 1) * pageSize, pageNo * pageSize);
      const orderDetails = new Map<Text, object[]>(lines.map((line) => [line.ZUV_JM_Line_Id__c, []]));
      for (const ordered of store.find('Sales_Order_Line__c', (line) => !!line.ZUVweb_JM_Line_ID__c))
        orderDetails
          .get(ordered.ZUVweb_JM_Line_ID__c)
          ?.push({ ...ordered, Sales_Order__r: store.get('Sales_Order__c', ordered.Sales_Order__c) });
      return {
        jobLines: lines.map((line) => lineWrapper(org, line, origin)),
        jobLineOrderDetails: Object.fromEntries([...orderDetails].filter(([id, orders]) => id && orders.length)),
      };
    },
  );

  apex.post('/Mobile/ReleaseMaterials', { jobId: own('Job__c') }, ({ body }) => ({
    job: body.jobId,
    releaseLineWrappers: org.store
      .find('Job_Line__c', (line) => line.Job__c === body.jobId.Id && isReleasable(line))
      .map((line) => ({ line, qtyReleased: 0, isReleased: false })),
  }));

  apex.post(
    '/Mobile/ReleaseMaterialsSubmit',
    {
      jobId: own('Job__c'),
      shipDate: day,
      websiteId: record('Website__c'),
      releaseLineWrappers: json(list(releasedLine)),
    },
    ({ body }) => {
      const wanted = body.releaseLineWrappers.filter(({ quantity }) => quantity > 0);
      // In the user's time zone it may still be yesterday.
      if (body.shipDate < format(subDays(new Date(), 1), 'yyyy-MM-dd')) return 'The ship date has passed.';
      if (!wanted.length) return 'There is nothing to release.';
      const wrong = wanted.find(
        ({ line, quantity }) =>
          line.Job__c !== body.jobId.Id ||
          !isReleasable(line) ||
          !Number.isInteger(quantity) ||
          quantity > remaining(line),
      );
      if (wrong) return `${wrong.line.Catalog_Number__c}: there is not as much left to release.`;
      for (const { line, quantity } of wanted)
        org.store.update('Job_Line__c', line.Id, {
          Qty_Released__c: (line.Qty_Released__c ?? 0) + quantity,
          Qty_For_Release__c: remaining(line) - quantity,
          Job_Material_Status__c: 'Released',
        });
      return 'success';
    },
  );

  apex.post(
    '/Mobile/JobDocuments',
    {
      jobId: own('Job__c'),
      jobDocumentFilterType: optional(list(text)),
      jobDocumentFilterDateTo: optional(day),
      jobDocumentFilterDateFrom: optional(day),
      jobDocumentNameFilter: optional(text),
      sortBy: oneOf('type', 'createDate', 'name'),
      sortDir: direction,
      pageNumber: number,
      jobLineId: optional(own('Job_Line__c')),
    },
    ({ body, origin }) => {
      const all = documentsOf(org, body.jobId.Id, body.jobLineId?.Id).map((each) => documentEntry(org, each, origin));
      const found = all.filter(
        (each) =>
          (!body.jobDocumentFilterType || body.jobDocumentFilterType.includes(each.type)) &&
          matches(each.name, body.jobDocumentNameFilter) &&
          isBetween(each.createDate, body.jobDocumentFilterDateFrom, body.jobDocumentFilterDateTo),
      );
      return {
        jobDocuments: sorted(found, body.sortBy, body.sortDir),
        jobDocumentTypeFilterOptions: distinct(all.map(({ type }) => type)),
      };
    },
  );

  apex.post(
    '/Mobile/JobDocumentCreate',
    {
      jobId: own('Job__c'),
      jobLineId: optional(own('Job_Line__c')),
      documentType: oneOf(...documentTypes),
      nm: text,
      fileSize: number,
      attachmentName: text,
    },
    ({ body, origin }) => {
      const { Id } = org.store.insert('Job_Document__c', {
        Job__c: body.jobId.Id,
        Job_Line__c: body.jobLineId?.Id ?? null,
        Name: body.nm,
        Document_Type__c: body.documentType,
        Created_On__c: format(new Date(), 'yyyy-MM-dd'),
        Is_From_Customer__c: true,
        Attachment__c: null,
      });
      const take = (file: Row<'Attachment'>) =>
        org.store.get('Job_Document__c', Id) && org.store.update('Job_Document__c', Id, { Attachment__c: file.Id });
      return { jobDocumentId: Id, ...offerUpload(org, origin, { size: body.fileSize, take }) };
    },
  );

  apex.post(
    '/Mobile/JobReports',
    {
      websiteId: record('Website__c'),
      jobId: own('Job__c'),
      jobReportFilterType: optional(list(text)),
      jobReportFilterDateTo: optional(day),
      jobReportFilterDateFrom: optional(day),
      jobReportFilterName: optional(text),
      sortBy: oneOf('Created_Date__c', 'Report_Name__c', 'Report_Name_Value__c'),
      sortDir: direction,
      pageNumber: number,
    },
    ({ body }) => {
      const all = org.store.find('Job_Report__c', (report) => report.Job__c === body.jobId.Id);
      const found = all.filter(
        (report) =>
          (!body.jobReportFilterType || body.jobReportFilterType.includes(report.Report_Name_Value__c)) &&
          matches(report.Report_Name__c, body.jobReportFilterName) &&
          isBetween(report.Created_Date__c, body.jobReportFilterDateFrom, body.jobReportFilterDateTo),
      );
      return {
        templateId: 'standard',
        suppressLotLineItems: false,
        suppressServiceLineItems: true,
        jobReportTypeFilterOptions: distinct(all.map((report) => report.Report_Name_Value__c)),
        jobReports: sorted(found, body.sortBy, body.sortDir),
      };
    },
  );

  app.get('/specs/conduit.pdf', async (_request, reply) =>
    reply.type('application/pdf').send(pdf('Electrical metallic tubing', 'Data sheet')),
  );

  app.post<{ Querystring: { reportId?: string } }>(
    '/services/apexrest/JobReportProxy',
    async ({ query, user }, reply) => {
      const report = own('Job_Report__c')(query.reportId, 'reportId', { org, user });
      return reply.type('application/pdf').send(pdf(report.Report_Name__c, report.Created_Date__c));
    },
  );

  apex.post(
    '/Mobile/CustomerInventory',
    {
      jobId: own('Job__c'),
      websiteId: record('Website__c'),
      pageSize: number,
      pageNumber: number,
      pcCustomerAccountId: own('PC_Customer_Account__c'),
    },
    ({ body }) =>
      org.store
        .find('Warehouse_Item__c', (item) => item.Job__c === body.jobId.Id)
        .slice((body.pageNumber - 1) * body.pageSize, body.pageNumber * body.pageSize)
        .map((warehouseItem) => ({ warehouseItem, productId: warehouseItem.Product_ID__c })),
  );
}

itemSources['Job__c'] = (store, id) =>
  store
    .find('Job_Line__c', (line) => line.Job__c === id && isReleasable(line))
    .map((line) => ({ Product_ID__c: line.Product_ID__c, Quantity_Ordered__c: line.Qty_Ordered__c ?? 1 }));

/** One line of a release, as the client sends it back. */
function releasedLine(value: unknown, name: string, caller: Caller) {
  const { line, qtyReleased } = value as { line?: { Id?: string }; qtyReleased?: unknown };
  return { line: own('Job_Line__c')(line?.Id, name, caller), quantity: number(qtyReleased, name, caller) };
}

function remaining(line: Row<'Job_Line__c'>): number {
  return Math.max(0, (line.Qty_Ordered__c ?? 0) - (line.Qty_Released__c ?? 0));
}

function isReleasable(line: Row<'Job_Line__c'>): boolean {
  return !line.Is_Note__c && !line.Suppress_Line__c && !line.Hide_From_Customer__c && !!line.Qty_Ordered__c;
}

/** A job with the records around it that its screens read. */
function jobRecord({ store }: Org, job: Row<'Job__c'>) {
  return {
    ...job,
    Inside_Sales_Person__r: job.Inside_Sales_Person_Name__c && { Name__c: job.Inside_Sales_Person_Name__c },
    Outside_Sales_Person__r: job.Outside_Sales_Person_Name__c && { Name__c: job.Outside_Sales_Person_Name__c },
    PC_Customer_Account__r: store.get('PC_Customer_Account__c', job.PC_Customer_Account__c),
  };
}

function lineWrapper(org: Org, line: Row<'Job_Line__c'>, origin: string) {
  const { store } = org;
  const documents = documentsOf(org, line.Job__c, line.Id);
  const entries = (fromCustomer: boolean) =>
    documents
      .filter((each) => each.Is_From_Customer__c === fromCustomer)
      .map((each) => documentEntry(org, each, origin));
  return {
    line,
    isNote: line.Is_Note__c,
    suppressLine: line.Suppress_Line__c,
    productId: line.Product_ID__c,
    trackingUrl: null,
    specificationUrl: line.Specification_Path__c && origin + line.Specification_Path__c,
    purchaseOrderLines: store
      .find('Purchase_Order_Line__c', (ordered) => ordered.Job_Line__c === line.Id)
      .map((each) => ({ ...each, Purchase_Order__r: store.get('Purchase_Order__c', each.Purchase_Order__c) })),
    memoLines: store
      .find('Customer_Shipping_Memo_Line__c', (shipped) => shipped.Job_Line__c === line.Id)
      .map((each) => ({
        ...each,
        Customer_Shipping_Memo__r: store.get('Customer_Shipping_Memo__c', each.Customer_Shipping_Memo__c),
      })),
    documents: entries(false),
    userDocuments: entries(true),
  };
}

/** Those of one line, or all of the job's. */
function documentsOf({ store }: Org, jobId: string, lineId?: string): Row<'Job_Document__c'>[] {
  return store.find(
    'Job_Document__c',
    (each) => each.Job__c === jobId && !!each.Attachment__c && (!lineId || each.Job_Line__c === lineId),
  );
}

function documentEntry({ store }: Org, document: Row<'Job_Document__c'>, origin: string) {
  const file = store.get('Attachment', document.Attachment__c)!;
  return {
    name: document.Name,
    type: document.Document_Type__c,
    jobDocumentId: document.Id,
    fileUrl: `${origin}/files/${file.Id}/${encodeURIComponent(file.Name)}`,
    discussionId: null,
    createDate: document.Created_On__c,
    attachmentId: file.Id,
  };
}

function sorted<R extends object>(rows: R[], by: string, direction: 'ASC' | 'DESC'): R[] {
  const sign = direction === 'ASC' ? 1 : -1;
  const text = (row: R) => String((row as Record<string, unknown>)[by] ?? '');
  return [...rows].sort((a, b) => sign * text(a).localeCompare(text(b)));
}
