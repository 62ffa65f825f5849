import { Address } from '../../models/address';
import type { SObject } from '../../models/general-data';
import { read } from '../../models/record-reader';
import { salesOrderLine } from '../orders/sales-order';

export type Job = ReturnType<typeof job>;
export type JobLineItem = ReturnType<typeof jobLineItem>;
export type Party = ReturnType<typeof party>;

/** A construction job for which the distributor supplies the material. */
export function job(record: SObject) {
  const { text, number, date } = read(record);
  const account = read(record['PC_Customer_Account__r']);
  return {
    id: record['Id'] as string,
    /** The number that users know. */
    jobNumber: text('ZUV_Job_Management_Number__c'),
    jobName: text('Job_Name__c'),
    status: text('Status__c'),
    createdOnDate: date('Created_On__c'),
    poNumber: text('Customer_PO_Number__c'),
    accountNumber: text('Account_Number__c'),
    pcCustomerAccountId: text('PC_Customer_Account__c'),
    pcCustomerAccountNumberForDisplay: account.text('Account_Number_for_Display__c'),
    projectManagerName: text('Project_Manager_Name__c'),
    tenantImprovement: tenantImprovement(record),
    housingTrackNumber: text('Housing_Track_Number__c'),
    lotNumber: text('Lot_Number__c'),
    electricContractJobAmount: number('Electric_Contract_Job_Amount__c'),
    /** 0.1 is 10%. */
    retentionPercentage: number('Retention_Percentage__c'),
    materialSellPrice: number('Material_Sell_Price__c'),
    materialDescription: text('Material_Description__c'),
    jobTerms: text('Job_Terms__c'),
    firstShipDate: date('First_Ship_Date__c'),
    lastShipDate: date('Last_Ship_Date__c'),
    insideSalesPersonName: read(record['Inside_Sales_Person__r']).text('Name__c'),
    insideSalesPersonNumber: text('Inside_Sales_Person_Number__c'),
    outsideSalesPersonName: read(record['Outside_Sales_Person__r']).text('Name__c'),
    outsideSalesPersonNumber: text('Outside_Sales_Person_Number__c'),
    jobsiteLocation: text('Jobsite_Location__c'),
    shippingAddress: new Address(record),
    billingAddress: new Address(record, true),
    lender: party(record, 'Lender'),
    generalContractor: party(record, 'General_Contractor'),
    owner: party(record, 'Owner'),
    architect: party(record, 'Architect'),
    engineer: party(record, 'Engineer'),
    bondingCompany: party(record, 'Bonding_Company'),
  };
}

/** Someone involved in the job. */
function party(record: SObject, prefix: string) {
  const text = (field: string) => read(record).text(`${prefix}_${field}__c`);
  return {
    name: text('Name'),
    contact: text('Contact'),
    address: text('Address'),
    city: text('City'),
    state: text('State'),
    zip: text('Zip'),
    phoneEmail: [text('Phone'), text('Email')].filter(Boolean).join(' / ') || undefined,
  };
}

/** The answer is stored in two fields, one for yes and one for no. If they contradict each other, there is none. */
function tenantImprovement(record: SObject): 'Yes' | 'No' | undefined {
  const answer = `${JSON.stringify(record['Tenant_Imprv_Yes__c'])}${JSON.stringify(record['Tenant_Imprv_No__c'])}`;
  return answer === '10' ? 'Yes' : answer === '01' ? 'No' : undefined;
}

/** What the organisation answers for a page of a job's lines. */
export interface JobLinesReply {
  jobLines?: SObject[];
  /** The sales orders of each line, by the line's id. */
  jobLineOrderDetails?: Record<string, SObject[] | undefined>;
}

/** The lines that the customer may see. */
export function jobLineItems({ jobLines = [], jobLineOrderDetails }: JobLinesReply): JobLineItem[] {
  return jobLines
    .filter((wrapper) => !wrapper['suppressLine'] && !read(wrapper['line']).flag('Hide_From_Customer__c'))
    .map((wrapper) =>
      jobLineItem(wrapper, jobLineOrderDetails?.[read(wrapper['line']).text('ZUV_JM_Line_Id__c') ?? '']),
    );
}

/** A line of a job: an item, or a note between them. */
function jobLineItem(wrapper: SObject, orderLines: SObject[] = []) {
  const { text, number } = read(wrapper['line']);
  const records = (name: string) => (wrapper[name] ?? []) as SObject[];
  return {
    id: text('Id'),
    isNote: read(wrapper).flag('isNote'),
    lineNotes: text('Line_Notes__c'),
    groupName: text('Group_Name__c'),
    description: text('Description__c'),
    designation: text('Designation__c'),
    manufacturerCode: text('Manufacturer_Code__c'),
    catalogNumber: text('Catalog_Number__c'),
    jobMaterialStatus: text('Job_Material_Status__c'),
    quantityOrdered: number('Qty_Ordered__c'),
    quantityReleased: number('Qty_Released__c'),
    invoiceQuantity: number('Invoice_Qty__c'),
    /** What can still be released. */
    balancedQuantity: number('Qty_For_Release__c'),
    /** The customer's own stock in the distributor's warehouse. */
    customerInventoryQuantity: number('Customer_WH_Quantity__c'),
    specificationUrl: read(wrapper).text('specificationUrl'),
    /** Those of the distributor first, then those from users. */
    allDocuments: [...records('documents'), ...records('userDocuments')].map(jobDocument),
    relatedSalesOrderLineItems: orderLines.map((line) => ({
      ...salesOrderLine(line),
      shipDate: read(line['Sales_Order__r']).date('Ship_Date__c'),
    })),
    purchaseOrderLines: records('purchaseOrderLines').map((line) => ({
      poNumber: read(line['Purchase_Order__r']).text('PO_Number__c'),
      shipDate: read(line['Purchase_Order__r']).date('Ship_Date__c'),
      quantityOrdered: read(line).number('Quantity_Ordered__c'),
    })),
    memoLines: records('memoLines').map((line) => ({
      memoId: read(line['Customer_Shipping_Memo__r']).text('ZUV_Customer_Shipping_Memo_Id__c'),
      shipDate: read(line['Customer_Shipping_Memo__r']).date('Ship_Date__c'),
      quantityShipped: read(line).number('Qty_Ship__c'),
    })),
  };
}

export function jobDocument(entry: SObject) {
  const { text, date } = read(entry);
  return {
    documentId: text('jobDocumentId'),
    name: text('name'),
    type: text('type'),
    createDate: date('createDate'),
    fileUrl: text('fileUrl'),
  };
}

export type JobReport = ReturnType<typeof jobReport>;

export function jobReport(record: SObject) {
  const { text, date } = read(record);
  return {
    /** Missing for a report that is made for the job. */
    id: text('Id'),
    jobId: text('Job__c'),
    name: text('Report_Name__c'),
    type: text('Report_Name_Value__c'),
    createdDate: date('Created_Date__c'),
  };
}

/** The group for lines that have none. */
export const UNGROUPED = 'Misc';

/** The lines by group, in the order in which the groups appear; those without one come last. */
export function groupLines(lines: readonly JobLineItem[]): Map<string, JobLineItem[]> {
  const groups = new Map<string, JobLineItem[]>();
  for (const line of lines) {
    const name = line.groupName || UNGROUPED;
    if (!groups.has(name)) groups.set(name, []);
    groups.get(name)!.push(line);
  }
  const ungrouped = groups.get(UNGROUPED);
  if (groups.delete(UNGROUPED)) groups.set(UNGROUPED, ungrouped!);
  return groups;
}

/** The number of the line's order, or a word for its state if there is no single order. */
export function getOrderNumberDisplay(line: JobLineItem): string {
  const { relatedSalesOrderLineItems: orders, purchaseOrderLines, quantityReleased } = line;
  if (!orders.length && quantityReleased !== undefined) return 'Pending';
  if (orders.length > 1) return 'Multiple Orders';
  return String((orders.length ? orders[0].salesOrderSrNumber : purchaseOrderLines[0]?.poNumber) ?? '');
}

/** Shows the number of a shipping memo with six digits. */
export function padOrderNumber(memoId: string | number | undefined): string {
  return `${'0'.repeat(9)}${memoId ?? ''}`.slice(-6);
}
