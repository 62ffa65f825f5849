import { Injectable, inject } from '@angular/core';
import type { AccountSummary } from '../../models/account-summary';
import { requestDay } from '../../models/day';
import { BackendClient } from '../../services/backend-client';
import { Changes } from '../../services/changes';
import type { Change } from '../../services/changes';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';
import { Messages } from '../../services/messages';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import type { ToolTransactionType } from '../stock-work/work-records';
import { WorkRequests } from '../stock-work/work-requests';
import { dayOf, hasNumber, mayTakePart } from '../stock-work/tool-records';
import type {
  ListedTool,
  Sorting,
  ToolCatalogFilter,
  ToolFilter,
  ToolForm,
  VmiTool,
  VmiToolCatalog,
  VmiToolImage,
} from '../stock-work/tool-records';
import type { VmiToolReportEntry } from './tool-report';

/** The part of a list that a request asks for. */
interface Part {
  pageNumber: number;
  pageSize: number;
}
/** What the user enters about a catalog. */
export type CatalogForm = Pick<VmiToolCatalog, 'catalogName' | 'customerEmailRecipients'> & {
  isActive: boolean;
  reminder: boolean;
};

const MOST_ROWS = 1000;
const unsorted = { sortBy: null, sortDir: null };

/** Reads and changes the tools that an account's crews share. */
@Injectable({ providedIn: 'root' })
export class ToolRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly work = inject(WorkRequests);

  // Catalogs

  getToolCatalogs(
    accountFilter: string,
    { nameFilter = null, statusFilter = null }: Partial<ToolCatalogFilter>,
    { pageSize, pageNumber, sortDir, sortBy }: Part & NullableSorting,
  ): Promise<VmiToolCatalog[]> {
    return this.list('ToolCatalogs', {
      ...{ accountFilter, minCount: null, maxCount: null, nameFilter, statusFilter },
      ...{ pageSize, pageNumber, sortDir, sortBy },
    });
  }

  /** `source` is where it was entered. */
  createToolCatalog(source: object, account: AccountSummary, form: CatalogForm): Promise<VmiToolCatalog> {
    const accountId = account.id;
    const { customerEmailRecipients, catalogName, isActive, reminder } = form;
    const body = { accountId, profitCenterEmailRecipients: null, customerEmailRecipients, catalogName };
    return this.saveCatalog(accountId!, 'ToolCatalogCreate', { ...body, isActive, reminder }, form, {
      form: source,
      amend: ({ toolCatalogId }) => this.updateToolCatalog(account, toolCatalogId, form),
    });
  }

  updateToolCatalog(
    { id: accountId }: AccountSummary,
    toolCatalogId: string,
    form: CatalogForm,
  ): Promise<VmiToolCatalog> {
    const { customerEmailRecipients, catalogName, isActive, reminder } = form;
    const body = { accountId, toolCatalogId, customerEmailRecipients, catalogName, isActive, reminder };
    return this.saveCatalog(accountId!, 'ToolCatalogUpdate', body, form, { id: toolCatalogId });
  }

  private async saveCatalog(
    accountId: string,
    service: string,
    body: object,
    form: CatalogForm,
    { id, ...once }: { id?: string } & Pick<Change<VmiToolCatalog>, 'form' | 'amend'>,
  ): Promise<VmiToolCatalog> {
    const ofThisName = () =>
      everyPage((part) => this.getToolCatalogs(accountId, { nameFilter: form.catalogName }, part));
    const isSaved = (catalog: VmiToolCatalog) =>
      catalog.catalogName === form.catalogName &&
      catalog.isActive === form.isActive &&
      catalog.reminder === form.reminder &&
      (catalog.customerEmailRecipients ?? '') === (form.customerEmailRecipients ?? '');
    const saved = await this.changes.make({
      about: `tool catalog ${id ?? `new in ${accountId}`}`,
      content: form,
      // Two catalogs can have the same name.
      before: async () => (id ? [] : (await ofThisName()).map((catalog) => catalog.toolCatalogId)),
      send: async () => {
        const reply = await this.post<VmiToolCatalog | string | null>(service, body);
        if (!reply || reply === 'null') throw new Error('The catalog was not saved');
        return reply as VmiToolCatalog;
      },
      find: async (before) =>
        (await ofThisName()).find(
          (catalog) =>
            isSaved(catalog) && (id ? catalog.toolCatalogId === id : !before.includes(catalog.toolCatalogId)),
        ),
      ...once,
      late: () => {
        this.events.publish('tools:changed', 'catalog');
        void this.messages.savedLate(form.catalogName);
      },
    });
    this.events.publish('tools:changed', 'catalog');
    return saved;
  }

  // Tools

  getTools(
    accountId: string,
    { catalogNumber = null, mfrCode = null, assetNumber = null, status }: Partial<ToolFilter>,
    catalogId: string,
    { pageSize, pageNumber, sortDir, sortBy }: Part & NullableSorting,
  ): Promise<VmiTool[]> {
    return this.list('GetTools', {
      ...{ accountId, catalogId, pageSize, pageNumber },
      ...{ catalogNumberFilter: catalogNumber, mfrCodeFilter: mfrCode, assetNumberFilter: assetNumber },
      ...{ sortDir, sortBy, statusFilter: status?.toLowerCase() },
    });
  }

  /** Every tool of a catalog. */
  getAllTools(accountId: string, catalogId: string): Promise<VmiTool[]> {
    return everyPage((part) => this.getTools(accountId, {}, catalogId, part));
  }

  /** Every tool of the active catalogs. */
  async getToolsInUse(accountId: string): Promise<VmiTool[]> {
    const catalogs = await everyPage((part) => this.getToolCatalogs(accountId, { statusFilter: 'Active' }, part));
    const filled = catalogs.filter(({ numberOfTools }) => numberOfTools);
    const tools = await Promise.all(filled.map((catalog) => this.getAllTools(accountId, catalog.toolCatalogId)));
    return tools.flat();
  }

  /** Completes those of which only the number is known, as far as they can be taken or returned now. */
  async identify(accountId: string, type: ToolTransactionType, tools: readonly ListedTool[]): Promise<ListedTool[]> {
    if (tools.every(({ toolId }) => toolId)) return [...tools];
    const fit = (await this.getToolsInUse(accountId)).filter((tool) => mayTakePart(tool, type));
    return tools.map((tool) => (tool.toolId ? tool : { ...fit.find(hasNumber(tool.assetNumber)), ...tool }));
  }

  /**
   * For tools that were identified before they were sent, and whose answer was lost: those with which it has not
   * worked. Undefined if it has worked with none.
   */
  async findRefused(accountId: string, type: ToolTransactionType, tools: readonly ListedTool[]) {
    const isRefused = async ({ toolId, toolCatalogId, assetNumber }: ListedTool) => {
      if (!toolCatalogId) return true; // there was none to be had
      const found = await everyPage((part) => this.getTools(accountId, { assetNumber }, toolCatalogId, part));
      return found.some((tool) => tool.toolId === toolId && mayTakePart(tool, type));
    };
    const outcomes = await Promise.all(tools.map(isRefused));
    const refused = tools.filter((_, at) => outcomes[at]);
    return refused.length === tools.length ? undefined : refused;
  }

  async getToolDetails({ pcAccountNumber }: AccountSummary, catalogId: string, toolId: string): Promise<VmiTool> {
    const tool = await this.post<VmiTool | null>('VmiGetTool', {
      ...{ accountNumber: pcAccountNumber, catalogId, toolId },
      ...{ locationId: this.location(), customerId: await this.customerId() },
    });
    if (!tool) throw new Error('The tool was not found');
    return tool;
  }

  getVmiToolImage(toolImageId: string): Promise<VmiToolImage> {
    return this.post('VmiGetToolImage', { toolImageId });
  }

  /** `source` is where it was entered. */
  addTool(source: object, account: AccountSummary, catalogId: string, form: ToolForm): Promise<VmiTool> {
    return this.saveTool(account, catalogId, form, {
      form: source,
      amend: ({ toolId }) => this.editTool(account, catalogId, form, toolId),
    });
  }

  editTool(account: AccountSummary, catalogId: string, form: ToolForm, toolId: string): Promise<VmiTool> {
    return this.saveTool(account, catalogId, form, { toolId });
  }

  private async saveTool(
    account: AccountSummary,
    toolCatalogId: string,
    form: ToolForm,
    { toolId, ...once }: { toolId?: string } & Pick<Change<VmiTool>, 'form' | 'amend'>,
  ): Promise<VmiTool> {
    const { mfrCode, catalogNumber, assetNumber, description, binLocation } = form;
    const findSame = async () => {
      const found = await everyPage((part) => this.getTools(account.id!, { assetNumber }, toolCatalogId, part));
      return found.find((tool) => (!toolId || tool.toolId === toolId) && isSavedAs(tool, form));
    };
    const saved = await this.changes.make({
      about: `tool ${toolId ?? `new in ${toolCatalogId}`}`,
      content: form,
      before: async () => {
        const [zuvWebCustomerId, same] = await Promise.all([this.customerId(), toolId ? undefined : findSame()]);
        return { zuvWebCustomerId, same };
      },
      send: async ({ zuvWebCustomerId }) => {
        const tool = JSON.stringify({
          ...{ accountNo: account.pcAccountNumber, toolCatalogId },
          ...{ mfrCode, catalogNumber, assetNumber, description, binLocation },
          maintenanceType: form.maintDescription,
          maintenanceDueDate: requestDay(form.dueDate),
          lastServiceDate: requestDay(form.lastServiced),
          maintReminder: form.emailReminder,
          isActive: form.status,
          ...{ updatedDate: null, updatedBy: null, locationNumber: this.location(), zuvWebCustomerId, toolId },
        });
        const reply = toolId
          ? await this.post<{ tool: VmiTool }>('VmiEditTool', { vmiEditToolString: tool })
          : await this.post<{ tool: VmiTool }>('VmiAddTool', { vmiAddToolString: tool });
        return reply.tool;
      },
      find: async ({ same }) => (same ? undefined : findSame()),
      ...once,
      late: () => {
        this.events.publish('tools:changed', 'tool');
        void this.messages.savedLate(assetNumber);
      },
    });
    this.events.publish('tools:changed', 'tool');
    return saved;
  }

  /** Sending it twice does no harm. */
  async uploadVmiToolImage(
    { pcAccountNumber }: AccountSummary,
    toolId: string,
    base64Data: string,
    contentType: string,
  ): Promise<void> {
    const imageUploadRequestString = JSON.stringify({
      ...{ locationNumber: this.location(), zuvWebCustomerId: await this.customerId(), accountNo: pcAccountNumber },
      ...{ toolId: String(toolId), image: { contentType, base64Data } },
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
    return this.list(service, {
      ...{ accountFilter: pcAccountNumber, catalogId, pageSize, pageNumber, sortDir, sortBy },
      ...{ locationId: this.location(), customerId: await this.customerId() },
    });
  }

  async countReportRows(service: string, account: AccountSummary, catalogId: string): Promise<number> {
    return (await everyPage((part) => this.getToolsReport(service, account, catalogId, part))).length;
  }

  private async customerId(): Promise<string> {
    return String(await this.work.findCustomerId());
  }

  private location(): string | undefined {
    return this.generalData.getActiveProfitCenter().PC_Location_Number__c;
  }

  private async list<Row>(service: string, body: object): Promise<Row[]> {
    return (await this.post<Row[] | null>(service, body)) ?? [];
  }

  private post<Reply>(service: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', `/Mobile/${service}`, body);
  }
}

type NullableSorting = { [Name in keyof Sorting]: Sorting[Name] | null };

/** Reads a list to its end. */
async function everyPage<Row>(ask: (part: Part & NullableSorting) => Promise<Row[]>): Promise<Row[]> {
  const all: Row[] = [];
  for (let pageNumber = 1; ; pageNumber++) {
    const rows = await ask({ pageNumber, pageSize: MOST_ROWS, ...unsorted });
    all.push(...rows);
    if (rows.length < MOST_ROWS) return all;
  }
}

function isSavedAs(tool: VmiTool, form: ToolForm): boolean {
  const pairs: [unknown, unknown][] = [
    [tool.mfrCode, form.mfrCode],
    [tool.catalogNumber, form.catalogNumber],
    [tool.assetNumber, form.assetNumber],
    [tool.binLocation, form.binLocation],
    [tool.description, form.description],
    [tool.isActive, form.status],
    [tool.maintenanceType, form.maintDescription],
    [dayOf(tool.maintenanceDueDate), form.dueDate],
    [dayOf(tool.lastServiceDate), form.lastServiced],
    [tool.maintReminder, form.emailReminder],
  ];
  const text = (value: unknown) => String(value ?? '').trim();
  return pairs.every(([is, wanted]) => text(is) === text(wanted));
}
