/*
 * Keeps customers' tool catalogs, the tools in them and their images, and lends the tools out.
 * Request tables check each body and turn ids into records, so the handlers work with rows and
 * write through `org.store`. Catalogs and tools are created and edited as whole records, while
 * `transact` moves single tools between available, checked out and under maintenance. The reports
 * then filter a catalog's tools by that same state.
 */
import type { FastifyInstance } from 'fastify';
import { filled, flag, json, list, number, oneOf, optional, own, shape, text, day } from '../checks';
import { refuse } from '../errors';
import type { Caller, Check, Checked, Org } from '../org';
import { inDays } from '../seed/days';
import { newTool } from '../seed/tools';
import type { Row } from '../store';
import { customerId, location, vmiAccount } from './vmi';

export { seedTools as seedLast } from '../seed/tools';

type Text = string | null;

/**
 * Merges three record kinds into the shared `Records` interface. This affects types alone and does
 * nothing at run time.
 */
declare module '../records' {
  interface Records {
    Tool_Catalog__c: {
      PC_Customer_Account__c: string;
      Name: string;
      Is_Active__c: boolean;
      Reminder__c: boolean;
      Customer_Emails__c: Text;
    };
    /** Days are texts like 2024-12-31. */
    Tool__c: {
      PC_Customer_Account__c: string;
      Tool_Catalog__c: string;
      Manufacturer_Code__c: Text;
      Catalog_Number__c: Text;
      Asset_Number__c: string;
      Description__c: Text;
      Bin_Location__c: Text;
      Maintenance_Type__c: Text;
      Maintenance_Due__c: Text;
      Last_Service__c: Text;
      Maintenance_Reminder__c: boolean;
      Is_Active__c: boolean;
      /**
       * False after either kind of checkout; `Under_Maintenance__c` tells the two apart. The four
       * checkout and check-in routes must keep both flags in step.
       */
      Is_Available__c: boolean;
      Under_Maintenance__c: boolean;
      Checked_Out_By__c: Text;
      Checked_Out_On__c: Text;
      Checked_In_On__c: Text;
      /**
       * Set by both kinds of checkout and cleared by both kinds of check-in.
       */
      Return_Due__c: Text;
      Maintenance_Out_On__c: Text;
      Maintenance_In_On__c: Text;
      Maintenance_Notes__c: Text;
      Tool_Image__c: Text;
    };
    Tool_Image__c: { PC_Customer_Account__c: string; Tool__c: string; Content_Type__c: string; Content__c: string };
  }
}

type Tool = Row<'Tool__c'>;

/**
 * Pages count from 1, and a null direction sorts upwards.
 */
const place = { pageSize: number, pageNumber: number, sortDir: oneOf('ASC', 'DESC', null) };

/** Rows of equal value keep their order. */
function page<R extends object>(
  rows: R[],
  { pageSize, pageNumber, sortDir }: Checked<typeof place>,
  field?: keyof R,
): R[] {
  // A missing value sorts as an empty text, and digits compare as numbers, so A9 comes before A10.
  // Multiplying by -1 turns the order round but leaves ties at zero. `toSorted` returns a new
  // array and spares the given one.
  const sorted = field
    ? rows.toSorted(
        (a, b) =>
          String(a[field] ?? '').localeCompare(String(b[field] ?? ''), 'en', { numeric: true }) *
          (sortDir === 'DESC' ? -1 : 1),
      )
    : rows;
  // Page 3 of size 10 is `slice(20, 30)`. A page past the end is empty.
  return sorted.slice((pageNumber - 1) * pageSize, pageNumber * pageSize);
}

/**
 * Maps the names that a request may sort by to the stored fields. `as const` keeps the field names
 * as literal types, which `page` needs for its `field`.
 */
const catalogFields = { CatalogName: 'Name', IsActive: 'Is_Active__c' } as const;
const toolFields = {
  CatalogNumber: 'Catalog_Number__c',
  MfrCode: 'Manufacturer_Code__c',
  AssetNumber: 'Asset_Number__c',
} as const;
/**
 * Turns a sort name into the stored field. Null becomes undefined, which `page` takes as no
 * sorting, whereas undefined itself is refused like an unknown name.
 */
const fieldIn =
  <T extends object>(fields: T): Check<T[keyof T] | undefined> =>
  (value, name) => {
    if (value === null) return undefined;
    return fields[value as keyof T] ?? refuse(`${name} must be one of ${Object.keys(fields).join(', ')}`);
  };

/**
 * `own` yields the record and not the id, hence `body.accountId.Id` further down.
 */
const catalogValues = {
  accountId: own('PC_Customer_Account__c'),
  customerEmailRecipients: optional(text),
  catalogName: filled,
  isActive: flag,
  reminder: flag,
};

/**
 * `filled` runs first, so the pattern meets a text and the cast holds. The number goes on with its
 * capitals as sent; `isSameCode` ignores them when comparing.
 */
const assetNumber: Check<string> = (value, name, caller) =>
  /^[a-z0-9]+$/i.test(filled(value, name, caller))
    ? (value as string)
    : refuse('Only Alphabets and Numbers allowed for AssetNumber');

/**
 * Used for adding and editing alike. The location and the customer id are checked but not stored
 * with the tool.
 */
const toolValues = {
  accountNo: vmiAccount,
  toolCatalogId: own('Tool_Catalog__c'),
  mfrCode: filled,
  catalogNumber: filled,
  assetNumber,
  description: optional(text),
  binLocation: optional(text),
  maintenanceType: optional(text),
  maintenanceDueDate: optional(day),
  lastServiceDate: optional(day),
  maintReminder: flag,
  isActive: flag,
  locationNumber: location,
  zuvWebCustomerId: customerId,
};

/** The tools that the customers keep in cribs of their own. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;

  // Catalogs

  const toolsOf = (catalog: { Id: string }) => org.store.find('Tool__c', (tool) => tool.Tool_Catalog__c === catalog.Id);

  // Takes for granted that the account exists, as its id was taken from a checked record. Inactive
  // tools are counted too, and a reminder that is off is sent as null.
  const catalogReply = (catalog: Row<'Tool_Catalog__c'>) => {
    const account = org.store.get('PC_Customer_Account__c', catalog.PC_Customer_Account__c)!;
    return {
      toolCatalogId: catalog.Id,
      catalogName: catalog.Name,
      accountNo: account.PC_Account_Number__c,
      customerName: account.Account_Name__c,
      isActive: catalog.Is_Active__c,
      numberOfTools: toolsOf(catalog).length,
      customerEmailRecipients: catalog.Customer_Emails__c,
      reminder: catalog.Reminder__c || null,
    };
  };
  // Gives every field a value, so an update replaces the whole catalog record: leaving out the
  // recipients clears them.
  const catalogRecord = (body: Checked<typeof catalogValues>) => ({
    PC_Customer_Account__c: body.accountId.Id,
    Name: body.catalogName,
    Is_Active__c: body.isActive,
    Reminder__c: body.reminder,
    Customer_Emails__c: body.customerEmailRecipients ?? null,
  });

  const catalogFilter = {
    accountFilter: own('PC_Customer_Account__c'),
    nameFilter: optional(text),
    statusFilter: optional(oneOf('Active', 'Inactive')),
    ...place,
    sortBy: fieldIn(catalogFields),
  };
  // Without a status both kinds are found; 'Inactive' asks for `Is_Active__c` to be false.
  apex.post('/Mobile/ToolCatalogs', catalogFilter, ({ body }) => {
    const found = org.store.find(
      'Tool_Catalog__c',
      (each) =>
        each.PC_Customer_Account__c === body.accountFilter.Id &&
        contains(each.Name, body.nameFilter) &&
        (!body.statusFilter || each.Is_Active__c === (body.statusFilter === 'Active')),
    );
    // Sorting uses the stored field names, so it must come before the mapping. It also means that
    // tools are counted only for the catalogs on the page.
    return page(found, body, body.sortBy).map(catalogReply);
  });

  apex.post('/Mobile/ToolCatalogCreate', catalogValues, ({ body }) =>
    catalogReply(org.store.insert('Tool_Catalog__c', catalogRecord(body))),
  );
  // The id is split off because it says which record to change and is no part of the new values.
  apex.post(
    '/Mobile/ToolCatalogUpdate',
    { ...catalogValues, toolCatalogId: own('Tool_Catalog__c') },
    ({ body: { toolCatalogId, ...values } }) =>
      catalogReply(org.store.update('Tool_Catalog__c', toolCatalogId.Id, catalogRecord(values))),
  );

  // Tools

  const toolFilter = {
    accountId: own('PC_Customer_Account__c'),
    catalogId: own('Tool_Catalog__c'),
    catalogNumberFilter: optional(text),
    mfrCodeFilter: optional(text),
    assetNumberFilter: optional(text),
    statusFilter: optional(oneOf('active', 'inactive')),
    ...place,
    sortBy: fieldIn(toolFields),
  };
  // The filters narrow one another, and one that is left out lets every tool through.
  apex.post('/Mobile/GetTools', toolFilter, ({ body }) => {
    const found = toolsOf(body.catalogId).filter(
      (tool) =>
        contains(tool.Catalog_Number__c, body.catalogNumberFilter) &&
        contains(tool.Manufacturer_Code__c, body.mfrCodeFilter) &&
        contains(tool.Asset_Number__c, body.assetNumberFilter) &&
        (!body.statusFilter || tool.Is_Active__c === (body.statusFilter === 'active')),
    );
    return page(found, body, body.sortBy).map(toolReply);
  });

  const oneTool = {
    accountNumber: vmiAccount,
    catalogId: own('Tool_Catalog__c'),
    toolId: own('Tool__c'),
    locationId: location,
    customerId,
  };
  apex.post('/Mobile/VmiGetTool', oneTool, ({ body }) => toolReply(body.toolId));

  apex.post('/Mobile/VmiGetToolImage', { toolImageId: own('Tool_Image__c') }, ({ body: { toolImageId: image } }) => ({
    toolId: image.Tool__c,
    toolImageId: image.Id,
    contentType: image.Content_Type__c,
    image: image.Content__c,
  }));

  // Checks the asset number and builds the stored fields. Availability, checkout details and the
  // image are left out on purpose of both uses: an edit must not disturb them.
  function toolRecord(values: Checked<typeof toolValues>, toolId?: string) {
    const { Id: account } = values.accountNo;
    // The number must be unique within the account, across all its catalogs and inactive tools,
    // without regard to capitals: `ab12` clashes with `AB12`. When editing, the tool's own id is
    // passed so that it does not clash with itself.
    const isTaken = (tool: Tool) =>
      tool.PC_Customer_Account__c === account && tool.Id !== toolId && isSameCode(tool, values.assetNumber);
    if (org.store.find('Tool__c', isTaken).length) refuse(`AssetNumber already exists: ${values.assetNumber}`);
    return {
      PC_Customer_Account__c: account,
      Tool_Catalog__c: values.toolCatalogId.Id,
      Manufacturer_Code__c: values.mfrCode,
      Catalog_Number__c: values.catalogNumber,
      Asset_Number__c: values.assetNumber,
      Description__c: values.description ?? null,
      Bin_Location__c: values.binLocation ?? null,
      Maintenance_Type__c: values.maintenanceType ?? null,
      Maintenance_Due__c: values.maintenanceDueDate ?? null,
      Last_Service__c: values.lastServiceDate ?? null,
      Maintenance_Reminder__c: values.maintReminder,
      Is_Active__c: values.isActive,
    };
  }
  // The member is a text holding JSON, which `json` reads before the shape is checked. The
  // request's values come after `newTool` and win over it.
  apex.post('/Mobile/VmiAddTool', { vmiAddToolString: json(shape(toolValues)) }, ({ body }) => ({
    tool: toolReply(org.store.insert('Tool__c', { ...newTool, ...toolRecord(body.vmiAddToolString) })),
  }));
  apex.post(
    '/Mobile/VmiEditTool',
    { vmiEditToolString: json(shape({ ...toolValues, toolId: own('Tool__c') })) },
    ({ body: { vmiEditToolString: values } }) => {
      const { Id } = values.toolId;
      // The id is needed twice: to find the row and to leave it out of the search for duplicates.
      return { tool: toolReply(org.store.update('Tool__c', Id, toolRecord(values, Id))) };
    },
  );

  const upload = shape({
    locationNumber: location,
    zuvWebCustomerId: customerId,
    accountNo: vmiAccount,
    toolId: own('Tool__c'),
    image: shape({ contentType: oneOf('image/jpeg', 'image/png', 'image/webp'), base64Data: filled }),
  });
  apex.post(
    '/Mobile/UploadVmiToolImage',
    { imageUploadRequestString: json(upload) },
    ({ body: { imageUploadRequestString: sent } }) => {
      // The image goes in first because the tool has to store its id. An earlier image keeps its
      // row; the tool merely points to the new one.
      const image = org.store.insert('Tool_Image__c', {
        PC_Customer_Account__c: sent.accountNo.Id,
        Tool__c: sent.toolId.Id,
        Content_Type__c: sent.image.contentType,
        Content__c: sent.image.base64Data,
      });
      org.store.update('Tool__c', sent.toolId.Id, { Tool_Image__c: image.Id });
      return 'success';
    },
  );

  // Taking and returning them

  const sentTool = shape({
    assetNumber: filled,
    estimatedReturnDate: optional(text),
    lastServiceDate: optional(text),
    maintenanceDueDate: optional(text),
  });
  type SentTool = ReturnType<typeof sentTool>;
  // The tools come as a JSON text too, while `notes` is an ordinary member and applies to all of
  // them.
  const transaction = {
    accountId: own('PC_Customer_Account__c'),
    toolCatalogId: optional(own('Tool_Catalog__c')),
    notes: optional(text),
    toolsString: json(list(sentTool)),
  };
  const details = { jobNumber: optional(text), employeeNumber: optional(text) };

  /** Each tool is taken or refused by itself. */
  function transact(
    { accountId, toolsString }: Checked<typeof transaction>,
    move: (tool: Tool, sent: SentTool) => string | Partial<Tool>,
  ) {
    // `move` returns a text to refuse the tool or the fields to change. The reply has one entry
    // for each number sent, in the same order. The store is updated before the next number is
    // looked up, so a tool listed twice in a checkout succeeds once and then fails as already
    // checked out.
    return toolsString.map((sent) => {
      // Inactive tools are skipped, so they can be neither taken nor returned.
      const [tool] = org.store.find(
        'Tool__c',
        (each) =>
          each.PC_Customer_Account__c === accountId.Id && each.Is_Active__c && isSameCode(each, sent.assetNumber),
      );
      const outcome = tool ? move(tool, sent) : 'Active Tool not found';
      const isRefused = typeof outcome === 'string';
      if (!isRefused) org.store.update('Tool__c', tool.Id, outcome);
      return {
        status: isRefused ? 'FAILED' : 'SUCCESS',
        assetNumber: sent.assetNumber,
        errorMessage: isRefused ? outcome : null,
      };
    });
  }
  // `sentTool` accepts any text or none, as returning a tool needs no such date. It is checked as
  // a day only when a tool is really being taken.
  const returnDay = ({ estimatedReturnDate }: SentTool, caller: Caller) =>
    day(estimatedReturnDate, 'estimatedReturnDate', caller);

  // With `||` an empty employee number also falls back to the user's name.
  apex.post('/Mobile/VmiCheckoutTools', { ...transaction, ...details }, ({ body, user }) =>
    transact(body, (tool, sent) =>
      tool.Is_Available__c
        ? {
            Is_Available__c: false,
            Checked_Out_By__c: body.employeeNumber || user.Name,
            Checked_Out_On__c: inDays(0),
            Return_Due__c: returnDay(sent, { org, user }),
          }
        : 'Tool is already Checked-Out',
    ),
  );
  // A tool under maintenance is refused here and has to return through the maintenance route, as
  // this one would leave `Under_Maintenance__c` set. The name and day of the checkout stay as the
  // last known ones.
  apex.post('/Mobile/VmiCheckinTools', { ...transaction, ...details }, ({ body }) =>
    transact(body, (tool) =>
      tool.Is_Available__c || tool.Under_Maintenance__c
        ? 'Tool is already Checked-In'
        : { Is_Available__c: true, Checked_In_On__c: inDays(0), Return_Due__c: null },
    ),
  );
  // Leaves `Checked_Out_By__c` and `Checked_Out_On__c` alone, so they still describe the last
  // ordinary checkout.
  apex.post('/Mobile/VmiCheckoutToolsMaintenance', transaction, ({ body, user }) =>
    transact(body, (tool, sent) =>
      tool.Is_Available__c
        ? {
            Is_Available__c: false,
            Under_Maintenance__c: true,
            Maintenance_Out_On__c: inDays(0),
            Maintenance_Notes__c: body.notes ?? null,
            Return_Due__c: returnDay(sent, { org, user }),
          }
        : 'Tool is already Checked-Out',
    ),
  );
  // Both service dates are overwritten. One that is not sent becomes null, and the former date is
  // lost.
  apex.post('/Mobile/VmiCheckinToolsMaintenance', transaction, ({ body }) =>
    transact(body, (tool, sent) =>
      tool.Under_Maintenance__c
        ? {
            Is_Available__c: true,
            Under_Maintenance__c: false,
            Maintenance_In_On__c: inDays(0),
            Last_Service__c: sent.lastServiceDate ?? null,
            Maintenance_Due__c: sent.maintenanceDueDate ?? null,
            Return_Due__c: null,
          }
        : 'Tool is not Checked-Out for maintenance',
    ),
  );

  // Reports

  const report = {
    accountFilter: vmiAccount,
    catalogId: own('Tool_Catalog__c'),
    ...place,
    sortBy: fieldIn(toolFields),
    locationId: location,
    customerId,
  };
  // Each key is the last part of a route's path, so renaming one changes the address.
  const reports: Record<string, (tool: Tool) => boolean> = {
    // Days are texts with the year first, so comparing them as texts follows the calendar: due
    // 2024-12-31 is overdue on 2025-01-01, but not on the day itself. A missing day counts as '9',
    // which sorts after any year starting with 2, so such a tool is never overdue.
    OverdueTools: (tool) =>
      !tool.Is_Available__c && !tool.Under_Maintenance__c && (tool.Return_Due__c ?? '9') < inDays(0),
    AvailableTools: (tool) => tool.Is_Active__c && tool.Is_Available__c,
    MaintenanceTools: (tool) => tool.Under_Maintenance__c,
  };
  // Registers one route for each report, all with the same members and the same reply. Tools are
  // filtered before paging, so a page is filled with fitting ones.
  for (const [service, isMeant] of Object.entries(reports))
    apex.post(`/Mobile/${service}`, report, ({ body }) =>
      page(toolsOf(body.catalogId).filter(isMeant), body, body.sortBy).map((tool) => ({
        mfrCode: tool.Manufacturer_Code__c,
        catalogNumber: tool.Catalog_Number__c,
        assetNumber: tool.Asset_Number__c,
        description: tool.Description__c,
        notes: tool.Maintenance_Notes__c,
        maintenanceType: tool.Maintenance_Type__c,
        customerName: body.accountFilter.Account_Name__c,
        accountNumber: body.accountFilter.PC_Account_Number__c,
        catalogName: body.catalogId.Name,
        lastCheckOutDate: tool.Checked_Out_On__c,
        lastMaintCheckOutDate: tool.Maintenance_Out_On__c,
        estimatedReturnDate: tool.Return_Due__c,
        lastCheckOutBy: tool.Checked_Out_By__c,
        isActive: tool.Is_Active__c,
      })),
    );
}

/**
 * An empty or missing part is contained in every text and so filters nothing. A null value counts
 * as empty and fails any other filter.
 */
const contains = (value: Text, part = '') => (value ?? '').toLowerCase().includes(part.trim().toLowerCase());
/**
 * Blanks are trimmed from the number sent but not from the stored one, which `assetNumber` has
 * limited to letters and digits.
 */
const isSameCode = ({ Asset_Number__c: code }: Tool, other: string) =>
  code.toLowerCase() === other.trim().toLowerCase();

/**
 * The reminder and maintenance flags are sent as true or null, never false, unlike `isActive` and
 * `isAvailable`.
 */
const toolReply = (tool: Tool) => ({
  toolId: tool.Id,
  toolCatalogId: tool.Tool_Catalog__c,
  mfrCode: tool.Manufacturer_Code__c,
  catalogNumber: tool.Catalog_Number__c,
  assetNumber: tool.Asset_Number__c,
  description: tool.Description__c,
  binLocation: tool.Bin_Location__c,
  maintenanceType: tool.Maintenance_Type__c,
  maintenanceDueDate: tool.Maintenance_Due__c,
  lastServiceDate: tool.Last_Service__c,
  maintReminder: tool.Maintenance_Reminder__c || null,
  isActive: tool.Is_Active__c,
  isAvailable: tool.Is_Available__c,
  underMaintenance: tool.Under_Maintenance__c || null,
  lastCheckOutBy: tool.Checked_Out_By__c,
  lastCheckOutDate: tool.Checked_Out_On__c,
  lastCheckInDate: tool.Checked_In_On__c,
  estimatedReturnDate: tool.Return_Due__c,
  maintCheckOutDate: tool.Maintenance_Out_On__c,
  maintCheckInDate: tool.Maintenance_In_On__c,
  toolImageId: tool.Tool_Image__c,
});
