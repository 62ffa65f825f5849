/*
 * Reads and saves catalogs, tools, photos and reports, on top of the paging and posting it
 * inherits from ToolRegister. Each save of a catalog or a tool is described to Changes by how to
 * send it, how to find it afterwards and what to do when it turns out saved late. Finding means
 * reading the records again and comparing them with the form, field by field. After a successful
 * save 'tools:changed' is published, so that open pages can react. Reports are read page by page,
 * and a count is the length of all pages together.
 */
import { Injectable, inject } from '@angular/core';
import type { AccountSummary } from '../../models/account-summary';
import { requestDay } from '../../models/day';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import { dayOf } from '../stock-work/tool-records';
import type { ToolForm, VmiTool, VmiToolCatalog, VmiToolImage } from '../stock-work/tool-records';
import { everyPage, ToolRegister } from '../stock-work/tool-register';
import type { NullableSorting, Part } from '../stock-work/tool-register';
import { WorkRequests } from '../stock-work/work-requests';
import type { VmiToolReportEntry } from './tool-report';

/** What the user enters about a catalog. */
export interface CatalogForm {
  catalogName: string;
  customerEmailRecipients: string | null;
  isActive: boolean;
  reminder: boolean;
}

/** Reads and changes the tools that an account's crews share. */
@Injectable({ providedIn: 'root' })
export class ToolRequests extends ToolRegister {
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly work = inject(WorkRequests);

  // Catalogs

  async findToolCatalog(accountId: string, toolCatalogId: string): Promise<VmiToolCatalog | undefined> {
    // Reads all catalogs of the account and searches them by id. Undefined means that none has
    // this id.
    const catalogs = await everyPage((part) => this.getToolCatalogs(accountId, {}, part));
    return catalogs.find((catalog) => catalog.toolCatalogId === toolCatalogId);
  }

  /** `source` is where it was entered. */
  async createToolCatalog(source: object, account: AccountSummary, form: CatalogForm): Promise<VmiToolCatalog> {
    const accountId = account.id!;
    const { customerEmailRecipients, catalogName, isActive, reminder } = form;
    // Without an id to go by, a new catalog is recognised by comparison. `before` notes the ids
    // that already bear the name, and `find` accepts only a catalog that equals the form and is
    // not among them. If 7 existed and afterwards both 7 and 9 match, the new one is 9.
    const saved = await this.changes.create({
      ...this.catalogChange(
        'ToolCatalogCreate',
        { accountId, profitCenterEmailRecipients: null, customerEmailRecipients, catalogName, isActive, reminder },
        form,
      ),
      about: `new tool catalog in ${accountId}`,
      what: `the catalog “${catalogName}” was saved`,
      // Two catalogs can have the same name.
      before: async () => (await this.findCatalogs(accountId, catalogName)).map((catalog) => catalog.toolCatalogId),
      find: async (before) =>
        (await this.findCatalogs(accountId, catalogName)).find(
          (catalog) => isCatalogSavedAs(catalog, form) && !before.includes(catalog.toolCatalogId),
        ),
      form: source,
      // When the catalog exists already, its id is used to update it to the form's content, and no
      // second one is created.
      amend: ({ toolCatalogId }) => this.updateToolCatalog(account, toolCatalogId, form),
    });
    // Reached only if the save did not throw, so listeners do not reload for a change that failed.
    this.events.publish('tools:changed', 'catalog');
    return saved;
  }

  async updateToolCatalog(account: AccountSummary, toolCatalogId: string, form: CatalogForm): Promise<VmiToolCatalog> {
    const accountId = account.id!;
    const { customerEmailRecipients, catalogName, isActive, reminder } = form;
    const body = { accountId, toolCatalogId, customerEmailRecipients, catalogName, isActive, reminder };
    const saved = await this.changes.set({
      ...this.catalogChange('ToolCatalogUpdate', body, form),
      about: `tool catalog ${toolCatalogId}`,
      // The name narrows the search and the id decides. A catalog with this id that still differs
      // from the form does not count as saved.
      find: async () =>
        (await this.findCatalogs(accountId, catalogName)).find(
          (catalog) => isCatalogSavedAs(catalog, form) && catalog.toolCatalogId === toolCatalogId,
        ),
    });
    this.events.publish('tools:changed', 'catalog');
    return saved;
  }

  /**
   * The parts that creating and updating have in common. The callers spread this in and add how
   * the result is found.
   */
  private catalogChange(service: string, body: object, form: CatalogForm) {
    return {
      content: form,
      send: async () => {
        const reply = await this.post<VmiToolCatalog | string | null>(service, body);
        // An empty reply and the text 'null' both mean that nothing was saved. Throwing here keeps
        // them from being returned as a catalog.
        if (!reply || reply === 'null') throw new Error('The catalog was not saved');
        return reply as VmiToolCatalog;
      },
      late: () => this.tellLate('catalog', form.catalogName),
    };
  }

  private findCatalogs(accountId: string, nameFilter: string): Promise<VmiToolCatalog[]> {
    return everyPage((part) => this.getToolCatalogs(accountId, { nameFilter }, part));
  }

  // Tools

  async getToolDetails({ pcAccountNumber }: AccountSummary, catalogId: string, toolId: string): Promise<VmiTool> {
    const tool = await this.post<VmiTool | null>('VmiGetTool', {
      accountNumber: pcAccountNumber,
      catalogId,
      toolId,
      locationId: this.location(),
      customerId: await this.customerId(),
    });
    // An empty reply is made an error, so callers can count on getting a tool.
    if (!tool) throw new Error('The tool was not found');
    return tool;
  }

  getVmiToolImage(toolImageId: string): Promise<VmiToolImage> {
    return this.post('VmiGetToolImage', { toolImageId });
  }

  /** Asset numbers of tools that have been saved after all, though the user was told otherwise. */
  readonly savedLate = new Set<string>();

  /** `source` is where it was entered. */
  async addTool(source: object, account: AccountSummary, catalogId: string, form: ToolForm): Promise<VmiTool> {
    const findSame = () => this.findTool(account, catalogId, form);
    const saved = await this.changes.create({
      ...this.toolChange(form),
      about: `new tool in ${catalogId}`,
      what: `the tool “${form.assetNumber}” was saved`,
      // Looks before sending whether an equal tool is there already. The customer id is fetched
      // alongside, and its result is what `send` puts into the request.
      before: async () => {
        const [customerId, same] = await Promise.all([this.customerId(), findSame()]);
        return { customerId, same };
      },
      send: async ({ customerId }) => {
        const vmiAddToolString = this.toolText(account, catalogId, form, customerId);
        return (await this.post<{ tool: VmiTool }>('VmiAddTool', { vmiAddToolString })).tool;
      },
      // If an equal tool existed beforehand, finding one now proves nothing about this save, so
      // the answer is undefined and not the old tool.
      find: async ({ same }) => (same ? undefined : findSame()),
      form: source,
      // Turns into an edit of the tool that already exists, so that trying again does not add it
      // twice.
      amend: ({ toolId }) => this.editTool(account, catalogId, form, toolId),
    });
    this.events.publish('tools:changed', 'tool');
    return saved;
  }

  async editTool(account: AccountSummary, catalogId: string, form: ToolForm, toolId: string): Promise<VmiTool> {
    const saved = await this.changes.set({
      ...this.toolChange(form),
      about: `tool ${toolId}`,
      // The customer id is fetched before sending, so a missing customer stops the edit before
      // anything has been posted.
      before: () => this.customerId(),
      send: async (customerId) => {
        const vmiEditToolString = this.toolText(account, catalogId, form, customerId, toolId);
        return (await this.post<{ tool: VmiTool }>('VmiEditTool', { vmiEditToolString })).tool;
      },
      // Given the tool's id, so another tool with the same content is not taken for the edited
      // one.
      find: () => this.findTool(account, catalogId, form, toolId),
    });
    this.events.publish('tools:changed', 'tool');
    return saved;
  }

  private toolChange(form: ToolForm) {
    // The number is recorded before the events go out, so a listener that looks into savedLate
    // already finds it.
    const late = () => {
      this.savedLate.add(form.assetNumber);
      this.tellLate('tool', form.assetNumber);
    };
    return { content: form, late };
  }

  private toolText(
    { pcAccountNumber }: AccountSummary,
    toolCatalogId: string,
    form: ToolForm,
    zuvWebCustomerId: string,
    toolId?: string,
  ): string {
    // JSON.stringify leaves out undefined values, so a new tool is sent without a toolId key,
    // while the null fields are sent as null. Several names differ from those in the form, for
    // example status becomes isActive and dueDate becomes maintenanceDueDate.
    return JSON.stringify({
      accountNo: pcAccountNumber,
      toolCatalogId,
      mfrCode: form.mfrCode,
      catalogNumber: form.catalogNumber,
      assetNumber: form.assetNumber,
      description: form.description,
      binLocation: form.binLocation,
      maintenanceType: form.maintDescription,
      maintenanceDueDate: requestDay(form.dueDate),
      lastServiceDate: requestDay(form.lastServiced),
      maintReminder: form.emailReminder,
      isActive: form.status,
      updatedDate: null,
      updatedBy: null,
      locationNumber: this.location(),
      zuvWebCustomerId,
      toolId,
    });
  }

  /** The tool, if it is saved as in the form. */
  private async findTool(account: AccountSummary, catalogId: string, form: ToolForm, toolId?: string) {
    const { assetNumber } = form;
    // The asset number narrows what is read, and the comparison with the whole form then decides.
    // Editing an asset number therefore searches for the new one.
    const found = await everyPage((part) => this.getTools(account.id!, { assetNumber }, catalogId, part));
    return found.find((tool) => (!toolId || tool.toolId === toolId) && isSavedAs(tool, form));
  }

  /** Sending it twice does no harm. */
  async uploadVmiToolImage(
    { pcAccountNumber }: AccountSummary,
    toolId: string,
    base64Data: string,
    contentType: string,
  ): Promise<void> {
    // The request is a JSON text inside the body, not a nested object. Building it waits for the
    // customer id, so it fails before the upload if there is no customer.
    const imageUploadRequestString = JSON.stringify({
      locationNumber: this.location(),
      zuvWebCustomerId: await this.customerId(),
      accountNo: pcAccountNumber,
      toolId: String(toolId),
      image: { contentType, base64Data },
    });
    await this.backend.apex('POST', '/Mobile/UploadVmiToolImage', { imageUploadRequestString }, LONG_REQUEST_TIME);
    this.events.publish('tools:changed', 'tool');
  }

  // Reports

  async getToolsReport(
    service: string,
    { pcAccountNumber }: AccountSummary,
    catalogId: string,
    { pageSize, pageNumber, sortDir, sortBy }: Part & NullableSorting,
  ): Promise<VmiToolReportEntry[]> {
    // Takes only paging and sorting from the given part. Any other filter fields are ignored here
    // and have to be applied to the entries by the caller.
    return this.list(service, {
      accountFilter: pcAccountNumber,
      catalogId,
      pageSize,
      pageNumber,
      sortDir,
      sortBy,
      locationId: this.location(),
      customerId: await this.customerId(),
    });
  }

  /**
   * Counts by reading, since it asks for all pages and adds up their entries. No filter is
   * applied, so a filtered list can show fewer rows than this number.
   */
  async countReportRows(service: string, account: AccountSummary, catalogId: string): Promise<number> {
    return (await everyPage((part) => this.getToolsReport(service, account, catalogId, part))).length;
  }

  /**
   * Publishes the general event first, as for a normal save, and then the late one, for pages that
   * must correct what they show even though they were told of a failure. The user is told last, by
   * name.
   */
  private tellLate(what: 'tool' | 'catalog', name: string): void {
    this.events.publish('tools:changed', what);
    this.events.publish('tools:changed:late');
    void this.messages.savedLate(name);
  }

  /** The organisation takes the text "null" for a customer who has no id. */
  private async customerId(): Promise<string> {
    const customer = await this.work.findCustomer();
    // A customer who can't be found is an error, unlike one without an id. Were both treated
    // alike, the request would go out with "null" for a customer nobody knows.
    if (!customer) throw new Error('The customer of the active account was not found');
    return String(customer['ZUV_Customer_ID__c'] ?? null);
  }

  /**
   * Read anew for each request, so it follows a change of the active profit center. It may be
   * undefined, and JSON.stringify then drops the field from the texts built here.
   */
  private location(): string | undefined {
    return this.generalData.getActiveProfitCenter().PC_Location_Number__c;
  }
}

/**
 * Missing flags count as false, and missing recipients equal an empty text. Otherwise a catalog
 * returned without these fields would look unsaved.
 */
function isCatalogSavedAs(catalog: VmiToolCatalog, form: CatalogForm): boolean {
  return (
    catalog.catalogName === form.catalogName &&
    !!catalog.isActive === form.isActive &&
    !!catalog.reminder === form.reminder &&
    (catalog.customerEmailRecipients ?? '') === (form.customerEmailRecipients ?? '')
  );
}

/**
 * Decides whether a save has arrived, so all pairs must agree. Each field the user can enter needs
 * its pair here, or a tool that differs in it would pass as saved. Dates are reduced to their day
 * by dayOf, as the form holds them.
 */
function isSavedAs(tool: VmiTool, form: ToolForm): boolean {
  const pairs: [unknown, unknown][] = [
    [tool.mfrCode, form.mfrCode],
    [tool.catalogNumber, form.catalogNumber],
    [tool.assetNumber, form.assetNumber],
    [tool.binLocation, form.binLocation],
    [tool.description, form.description],
    [!!tool.isActive, form.status],
    [tool.maintenanceType, form.maintDescription],
    [dayOf(tool.maintenanceDueDate), form.dueDate],
    [dayOf(tool.lastServiceDate), form.lastServiced],
    [!!tool.maintReminder, form.emailReminder],
  ];
  // Makes null, undefined and an empty text equal, ignores spaces at the ends and compares numbers
  // with their text. So null matches '' and 12 matches ' 12 ', but 'ab' does not match 'AB'.
  const text = (value: unknown) => String(value ?? '').trim();
  return pairs.every(([is, wanted]) => text(is) === text(wanted));
}
