/*
 * Fills the store with jobs and, for one large job, with what hangs on it: material lines, a
 * purchase order, shipping memos, documents, reports and warehouse items. Small builders lay
 * defaults first, then values taken from the account or product, then the caller's own, so that a
 * call names just what is special about its row. Accounts, contacts and products are looked up in
 * the store and must be there already. The large job's number and its first lines are also
 * referred to by the orders' seed, so the two have to change together.
 */
import { documentTypes } from '../features/jobs';
import type { Job, JobLine } from '../features/jobs';
import type { Org } from '../org';
import { pdf } from '../pdf';
import type { Row } from '../store';
import { pastDay } from './days';

type Account = Row<'PC_Customer_Account__c'>;

/** The everyday ones, so that the list has several pages. */
const SMALL_JOBS = 27;
/**
 * The last line number of the big job. Lines from 5 on are shared out among four groups of 14, and
 * 5 + 4 * 14 - 1 is 60, so a higher number would run past the end of the groups.
 */
const MEDICAL_LINES = 60;

/**
 * Defaults rather than blanks throughout: the terms and the sales people are filled in, and a job
 * without them has to set them to null itself.
 */
const emptyJob = {
  Customer_PO_Number__c: null,
  Project_Manager_Name__c: null,
  Housing_Track_Number__c: null,
  Lot_Number__c: null,
  Material_Description__c: null,
  Job_Terms__c: 'Net 30',
  First_Ship_Date__c: null,
  Last_Ship_Date__c: null,
  Jobsite_Location__c: null,
  Electric_Contract_Job_Amount__c: null,
  Retention_Percentage__c: null,
  Material_Sell_Price__c: null,
  Tenant_Imprv_Yes__c: 0,
  Tenant_Imprv_No__c: 0,
  Inside_Sales_Person_Number__c: '2207',
  Inside_Sales_Person_Name__c: 'Harriet Blom',
  Outside_Sales_Person_Number__c: '3115',
  Outside_Sales_Person_Name__c: 'Desmond Okafor',
};

const emptyLine = {
  ZUV_JM_Line_Id__c: null,
  Group_Name__c: null,
  Is_Note__c: false,
  Line_Notes__c: null,
  Suppress_Line__c: false,
  Hide_From_Customer__c: false,
  Description__c: null,
  Designation__c: null,
  Manufacturer_Code__c: null,
  Catalog_Number__c: null,
  Product_ID__c: null,
  Line_Type__c: null,
  Job_Material_Status__c: null,
  Qty_Ordered__c: null,
  Qty_Released__c: null,
  Shipped_Qty__c: null,
  Invoice_Qty__c: null,
  Qty_For_Release__c: null,
  Customer_WH_Quantity__c: null,
  Specification_Path__c: null,
};

/** Jobs of several accounts and companies. The medical centre has all that a job can have. */
export function seedJobs({ store }: Org): void {
  const accounts = store.find('PC_Customer_Account__c');
  // Goes by the order in which the people's seed adds accounts. The gap skips the fourth, the
  // service trucks, which get no job.
  const [shop, medical, lofts, , school] = accounts;
  // Finds an account by a part of its name. Without a match the result is undefined in spite of
  // the type, and job() would then throw when it reads the account.
  const accountNamed = (name: string) => accounts.find((account) => account.Account_Name__c.includes(name))!;
  const products = store.find('Product');

  store.setPicklist('Job_Document__c', 'Document_Type__c', documentTypes);

  const orchardPoint = job('JM-20771', medical, 'Orchard Point Medical', 'IN PROGRESS', 40, {
    Customer_PO_Number__c: 'OPM-1100',
    Project_Manager_Name__c: 'Rosa Delacroix',
    Lot_Number__c: 'Building B',
    Material_Description__c: 'Switchgear, lighting and branch wiring <Levels 1-3>',
    First_Ship_Date__c: pastDay(31),
    Last_Ship_Date__c: pastDay(6),
    Jobsite_Location__c: 'Orchard Point Pkwy, north entrance',
    Electric_Contract_Job_Amount__c: 1_284_500,
    Retention_Percentage__c: 0.05,
    Material_Sell_Price__c: 412_380.5,
    Tenant_Imprv_No__c: 1,
    Lender_Name__c: 'Corran Falls Savings Bank',
    Lender_Address__c: '1 Exchange Square',
    Lender_City__c: 'Corran Falls',
    Lender_State__c: 'OH',
    Lender_Zip__c: '43066',
    Lender_Phone__c: '(614) 555-0161',
    Lender_Email__c: 'projects@cfsavings.example',
    Lender_Contact__c: 'Noel Abara',
    General_Contractor_Name__c: 'Brightmoor Construction Group',
    General_Contractor_City__c: 'Bellhaven',
    General_Contractor_State__c: 'OH',
    General_Contractor_Phone__c: '(614) 555-0172',
    General_Contractor_Contact__c: 'Ida Lindqvist',
    Owner_Name__c: 'Orchard Point Health Partners',
    Architect_Name__c: 'Vanterpool & Reyes Architects',
    Architect_Email__c: 'office@vanterpool-reyes.example',
    Bonding_Company_Name__c: 'Three Rivers Surety',
  });
  // The first contact is the demo user's, since the people's seed adds that user before the
  // others.
  store.insert('Contact_Job__c', { Contact__c: store.find('Contact')[0].Id, Job__c: orchardPoint.Id });
  seedLines(orchardPoint);

  job('JM-20804', lofts, 'Mill Race Lofts', 'IN PROGRESS', 28, { Customer_PO_Number__c: 'MRL-1002' });
  const deck = 'Mill Race Lofts - Parking Deck and Temporary Power for the Second Phase';
  const parking = job('JM-20816', lofts, deck, 'ON HOLD', 20, { Customer_PO_Number__c: 'MRL-1040-PARKING-TEMP' });
  // Takes products 0, 41, 82 and 123 in quantities of 20, 40, 60 and 80, so the catalogue needs at
  // least 124 products.
  for (let at = 0; at < 4; at++) item(parking, at + 1, products[at * 41], 20 * (at + 1));
  // A job with neither name, terms nor sales people; the nulls have to be given to override the
  // defaults.
  job('JM-20839', school, null, 'OPEN', 9, {
    Job_Terms__c: null,
    Inside_Sales_Person_Number__c: null,
    Inside_Sales_Person_Name__c: null,
    Outside_Sales_Person_Number__c: null,
    Outside_Sales_Person_Name__c: null,
  });
  job('JM-20852', school, 'Harlow Middle School', 'OPEN', 5);
  job('JM-20860', accountNamed('Beacon Hill'), 'Beacon Hill Homes', 'OPEN', 12);
  job('JM-20871', accountNamed('Lakeview'), 'Lakeview Cold Storage', 'IN PROGRESS', 15);
  // Numbers go from JM-20300 in steps of 13 to JM-20638, below those of the jobs above, so none is
  // used twice. Ages fall from 400 days to 166, and the four accounts take turns.
  for (let at = 0; at < SMALL_JOBS; at++)
    job(
      `JM-${20_300 + at * 13}`,
      [shop, medical, lofts, school][at % 4],
      `Service Upgrade ${at + 1}`,
      'CLOSED',
      400 - at * 9,
    );

  function job(
    number: string,
    account: Account,
    name: string | null,
    status: string,
    age: number,
    more: Partial<Job> = {},
  ) {
    // The order of the spreads matters: defaults first and more last, so that a caller can replace
    // even what was copied from the account.
    return store.insert('Job__c', {
      ...emptyJob,
      ZUV_Job_Management_Number__c: number,
      Job_Name__c: name,
      PC_Customer__c: account.Customer__c,
      PC_Customer_Account__c: account.Id,
      Account_Number__c: account.Account_Number_for_Display__c,
      Status__c: status,
      Created_On__c: pastDay(age),
      Ship_To_Address_Line_1__c: account.Ship_To_Address_Line_1__c,
      Ship_To_Address_Line_2__c: account.Ship_To_Address_Line_2__c,
      Ship_To_Address_City__c: account.Ship_To_Address_City__c,
      Ship_To_Address_State__c: account.Ship_To_Address_State__c,
      Ship_To_Address_Zip__c: account.Ship_To_Address_Zip__c,
      Bill_To_Address_Line_1__c: shop.Ship_To_Address_Line_1__c,
      Bill_To_Address_City__c: shop.Ship_To_Address_City__c,
      Bill_To_Address_State__c: shop.Ship_To_Address_State__c,
      Bill_To_Address_Zip__c: shop.Ship_To_Address_Zip__c,
      ...more,
    });
  }

  function item(
    of: Row<'Job__c'>,
    number: number,
    product: Row<'Product'>,
    ordered: number,
    more: Partial<JobLine> = {},
  ) {
    // Without a released quantity the line counts as held. With 500 ordered and 300 released, 200
    // are left for release; the status is Released as soon as a part has been.
    const released = more.Qty_Released__c ?? 0;
    return store.insert('Job_Line__c', {
      ...emptyLine,
      Job__c: of.Id,
      Sequence_Number__c: number,
      ZUV_JM_Line_Id__c: `${of.ZUV_Job_Management_Number__c.replace('JM', 'JML')}-${number}`,
      Description__c: product.name,
      Manufacturer_Code__c: product.makerCode,
      Catalog_Number__c: product.catalogNumber,
      Product_ID__c: product.Id,
      Line_Type__c: product.stocked ? 'Stock' : 'Direct',
      Job_Material_Status__c: released ? 'Released' : 'Held',
      Qty_Ordered__c: ordered,
      Qty_For_Release__c: Math.max(0, ordered - released),
      ...more,
    });
  }

  /** Items in groups and without one, notes between them, and lines that the customer must not see. */
  function seedLines(of: Row<'Job__c'>): void {
    const groups = ['Switchgear', 'Lighting', 'Branch Wiring', null];
    const named = (number: string) => products.find((product) => product.catalogNumber === number)!;
    // The first three have been ordered, see the orders' seed.
    const conduit = item(of, 1, named('EMT-100'), 500, {
      Group_Name__c: 'Branch Wiring',
      Designation__c: 'Level 1 corridors',
      Qty_Released__c: 300,
      Shipped_Qty__c: 300,
      Invoice_Qty__c: 300,
      Customer_WH_Quantity__c: 40,
      Specification_Path__c: '/specs/conduit.pdf',
    });
    item(of, 2, named('SSCS-100'), 100, { Group_Name__c: 'Branch Wiring', Qty_Released__c: 100 });
    item(of, 3, named('THHN-12STR-BLK-500'), 3000, { Group_Name__c: 'Branch Wiring', Qty_Released__c: 1000 });
    // More was released than ordered: nothing is left, not less than nothing.
    const fixtures = item(of, 4, named('LD6-30WH'), 48, {
      Group_Name__c: 'Lighting',
      Designation__c: 'Type A',
      Qty_Released__c: 50,
    });
    for (let at = 5; at <= MEDICAL_LINES; at++) {
      const Group_Name__c = groups[Math.floor((at - 5) / 14)];
      if (at % 15 === 6)
        store.insert('Job_Line__c', {
          ...emptyLine,
          Job__c: of.Id,
          Sequence_Number__c: at,
          Group_Name__c,
          Is_Note__c: true,
          Line_Notes__c: `Hold until the slab is poured.\nCall Joe <joe@site.example> before shipping sheet E-${at}.`,
        });
      else
        item(of, at, products[(at * 37) % products.length], 10 + at * 2, {
          Group_Name__c,
          Designation__c: at % 4 ? null : `Panel LP-${at}`,
          Suppress_Line__c: at === 9,
          Hide_From_Customer__c: at === 12 || at === 40,
        });
    }

    // A negative age lies ahead: the ship date is twelve days from now. The quantity below equals
    // the 50 fixtures released.
    const order = store.insert('Purchase_Order__c', { PO_Number__c: '7710452', Ship_Date__c: pastDay(-12) });
    store.insert('Purchase_Order_Line__c', {
      Purchase_Order__c: order.Id,
      Job_Line__c: fixtures.Id,
      Quantity_Ordered__c: 50,
    });
    // The two memos add up to the conduit's shipped quantity, 200 + 100 = 300. The second has no
    // ship date.
    for (const [number, shipped, date] of [
      [4711, 200, pastDay(14)],
      [1_004_725, 100, null],
    ] as const) {
      const memo = store.insert('Customer_Shipping_Memo__c', {
        ZUV_Customer_Shipping_Memo_Id__c: number,
        Ship_Date__c: date,
      });
      store.insert('Customer_Shipping_Memo_Line__c', {
        Customer_Shipping_Memo__c: memo.Id,
        Job_Line__c: conduit.Id,
        Qty_Ship__c: shipped,
      });
    }

    document(of, null, 'Switchgear approval drawings', 'Approval Drawing', 33);
    document(of, null, 'Partial lien waiver, first draw', 'Lien Waiver', 18);
    document(of, conduit.Id, 'EMT submittal with the engineer’s comments of the second review', 'Submittal', 36);
    document(of, fixtures.Id, 'Type A fixture cut sheet', 'Submittal', 30);

    for (const [at, [name, kind]] of [
      ['Material status, all lines', 'Material Status'],
      ['Open items by group', 'Material Status'],
      ['Billing summary', 'Billing'],
    ].entries())
      store.insert('Job_Report__c', {
        Job__c: of.Id,
        Report_Name__c: name,
        Report_Name_Value__c: kind,
        Created_Date__c: pastDay(20 - at * 7),
        Updated_Date__c: null,
        Job_Management_Report_ID__c: String(901 + at),
        Name__c: null,
      });

    // The fourth item keeps its description but has no product to link to.
    for (let at = 0; at < 30; at++) {
      const product = products[(at * 53) % products.length];
      store.insert('Warehouse_Item__c', {
        Job__c: of.Id,
        Description__c: product.name,
        Manufacturer_Code__c: product.makerCode,
        Catalog_Number__c: product.catalogNumber,
        Product_ID__c: at === 3 ? null : product.Id,
      });
    }
  }

  function document(of: Row<'Job__c'>, Job_Line__c: string | null, Name: string, type: string, age: number): void {
    // The file belongs to the job even when the document belongs to a line. It is named after the
    // type, so both submittals are Submittal.pdf and only the document's own Name tells them
    // apart.
    const file = store.insert('Attachment', {
      Name: `${type}.pdf`,
      ContentType: 'application/pdf',
      ParentId: of.Id,
      Body: pdf(Name, `Job ${of.ZUV_Job_Management_Number__c}`).toString('base64'),
    });
    store.insert('Job_Document__c', {
      Job__c: of.Id,
      Job_Line__c,
      Name,
      Document_Type__c: type,
      Created_On__c: pastDay(age),
      Is_From_Customer__c: false,
      Attachment__c: file.Id,
    });
  }
}
