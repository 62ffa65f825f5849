import { Injectable, inject } from '@angular/core';
import { format } from 'date-fns';
import { serializeCustomFields } from '../../models/custom-fields';
import { dayText } from '../../models/day';
import type { SObject } from '../../models/general-data';
import { StringUtil } from '../../models/string-util';
import { BackendError, isReplyLost } from '../../services/backend-error';
import { DeviceUtil } from '../../services/device-util';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import { haveSameCopy, readDraftOrders } from './draft-order';
import type { DraftOrder } from './draft-order';
import { hasNumber, isCheckout } from './tool-records';
import { isOrder } from './work-records';
import type {
  KeptOrder,
  ToolTransactionContent,
  ToolTransactionType,
  TransactionTool,
  VmiOrderContent,
  VmiOrderLine,
  VmiOrderType,
  VmiWork,
} from './work-records';

const DRAFTS = '/Mobile/DraftOrders';
const UNKNOWN_TOOL =
  'A tool with this Asset Number does not exist in your tool catalogs. Please remove before continuing.';

/** One tool's result of a transaction. */
interface ToolTransactionResult {
  status: 'SUCCESS' | 'FAILED';
  assetNumber?: string | null;
  errorMessage?: string | null;
}

type Place = Pick<DraftOrder, 'locationNumber' | 'customerId'>;

/** By which service an order of each kind is sent, and how. */
const orderRequests: Record<VmiOrderType, (order: VmiOrderContent, place: Place) => [service: string, body: object]> = {
  replenishment: ({ products, accountNumber, formData }, place) => {
    const { poNumber, jobNumber, employeeNumber, notes } = formData;
    const serializedProducts = JSON.stringify(products.map((line) => preparedLine(line, true)));
    const details = { accountNumber, poNumber, jobNumber, employeeNumber, notes, version: '3' };
    const customFields = serializeCustomFields(formData.customFields);
    return ['SubmitVmiOrder', { serializedProducts, ...place, ...details, customFields }];
  },
  scaninout: (order, place) => {
    const productsToOrder = order.products.map((line) => preparedLine(line));
    return ['VmiScanInOutAdjustmentCreate', { request: { productsToOrder, ...stockDetails(order, place) } }];
  },
  cyclecount: (order, place) => {
    const cycleCountLineItems = order.products.map((line) => preparedLine(line));
    return ['VmiCycleCountCreate', { request: { cycleCountLineItems, ...stockDetails(order, place) } }];
  },
};

function stockDetails({ accountNumber, formData }: VmiOrderContent, place: Place): object {
  const { poNumber, jobNumber: jobName, notes, employeeNumber } = formData;
  const customFields = serializeCustomFields(formData.customFields);
  return { ...place, accountNumber, poNumber, jobName, notes, employeeNumber, customFields };
}

const toolServices: Record<ToolTransactionType, string> = {
  'tool-checkout': 'VmiCheckoutTools',
  'tool-checkin': 'VmiCheckinTools',
  'maintenance-checkout': 'VmiCheckoutToolsMaintenance',
  'maintenance-checkin': 'VmiCheckinToolsMaintenance',
};

/** Whether what a request prepares has to wait for a connection, a new login or the organisation's recovery. */
export function mustWait(error: unknown): boolean {
  return isReplyLost(error) || wasTurnedAway(error) || (error instanceof BackendError && error.status >= 500);
}

/** Whether the organisation has not even looked at the request: it can be sent again. */
export function wasTurnedAway(error: unknown): boolean {
  return error instanceof BackendError && [401, 429, 503].includes(error.status);
}

/** Brings work on managed stock and tools to the organisation, and the copies of drafts. */
@Injectable({ providedIn: 'root' })
export class WorkRequests {
  private readonly backend = inject(BackendClient);
  private readonly device = inject(DeviceUtil);
  private readonly generalData = inject(GeneralDataService);

  /** Whether there is a connection and the login of the user whose data is shown. */
  isReady(): boolean {
    const start = (id = '') => id.slice(0, 15); // the rest only checks the letters' case
    const user = start(this.generalData.getUserId());
    return this.device.isOnline() && !!user && user === start(this.generalData.getGeneralDataLocal()?.user.Id);
  }

  /** The same, and whether it is this user who has entered the work. */
  isReadyFor({ userId }: Pick<VmiWork, 'userId'>): boolean {
    return this.isReady() && this.generalData.getUser().Id === userId;
  }

  /** Fails as a request does whose session has ended. Another user may have signed in during any wait. */
  requireLogin(work: Pick<VmiWork, 'userId'>): void {
    if (!this.isReadyFor(work)) throw new BackendError(401, '');
  }

  // Orders and tool transactions

  /**
   * The active account's customer. Asked before any work is sent, it also tells whether there is a connection, while
   * nothing has been sent that must not be sent twice.
   */
  findCustomer(): Promise<SObject | undefined> {
    return this.generalData.getCustomer(this.generalData.requireActiveAccount().Customer__c!);
  }

  /** The customer that orders name. */
  async findCustomerId(): Promise<unknown> {
    const customer = await this.findCustomer();
    if (!customer?.['ZUV_Customer_ID__c']) throw new Error('The customer of the active account was not found');
    return customer['ZUV_Customer_ID__c'];
  }

  /** Gives the tools that the organisation has refused; it takes or refuses an order as a whole. */
  async submit(work: VmiWork, customerId: unknown): Promise<TransactionTool[]> {
    if (!isOrder(work)) return refusedTools(work.tools, await this.submitToolTransaction(work));
    await (work.isQuoteRequest ? this.requestVmiQuote(work, customerId) : this.submitOrder(work, customerId));
    return [];
  }

  private async submitOrder(order: VmiOrderContent, customerId: unknown): Promise<void> {
    const [service, body] = orderRequests[order.type](order, { locationNumber: this.locationNumber(), customerId });
    await this.send(`/Mobile/${service}`, body);
  }

  /** Asks for a price instead of placing the order. */
  private async requestVmiQuote(order: VmiOrderContent, customerId: unknown): Promise<void> {
    const { poNumber, jobNumber, employeeNumber, notes } = order.formData;
    await this.send('/Mobile/VmiRequestQuote', {
      serializedProducts: JSON.stringify(order.products.map((line) => preparedLine(line))),
      locationNumber: this.locationNumber(),
      customerId,
      accountNumber: order.accountNumber,
      poNumber,
      jobNumber,
      employeeNumber,
      notes,
      version: null,
    });
  }

  /** Gives a result for each tool. */
  private submitToolTransaction(transaction: ToolTransactionContent): Promise<ToolTransactionResult[]> {
    const { type, accountId, toolCatalogId = null, notes, tools, jobNumber, employeeNumber } = transaction;
    const today = format(new Date(), 'MM/dd/yyyy');
    const sent = isCheckout(type)
      ? tools.map((tool) => ({ ...tool, estimatedReturnDate: dayText(tool.estimatedReturnDate) || today }))
      : tools;
    return this.send(`/Mobile/${toolServices[type]}`, {
      accountId,
      toolCatalogId,
      notes,
      toolsString: JSON.stringify(sent),
      ...(type.startsWith('tool') && { jobNumber, employeeNumber }),
    });
  }

  // The copies of drafts

  async getDraftOrders(): Promise<DraftOrder[]> {
    const copies = (await this.backend.apex<DraftOrder[] | null>('GET', DRAFTS)) ?? [];
    if (Array.isArray(copies)) return copies;
    throw new Error('The answer is no list of drafts');
  }

  /** The copy of this draft, unless it is gone. */
  async findCopy(draft: KeptOrder): Promise<KeptOrder | undefined> {
    const copies = readDraftOrders(await this.getDraftOrders(), draft.userId);
    return copies.find((copy) => haveSameCopy(copy, draft));
  }

  /** Gives the copy's id. */
  async saveDraftOrder(copy: DraftOrder): Promise<string> {
    const id = await this.backend.apex<string>(copy.id ? 'PUT' : 'POST', DRAFTS, copy);
    if (!StringUtil.isNotBlank(id)) throw new Error('The draft was not saved');
    return id.replaceAll('"', '');
  }

  async deleteDraftOrder(id: string): Promise<void> {
    await this.backend.apex('DELETE', `${DRAFTS}/${encodeURIComponent(id)}`);
  }

  locationNumber(): string | undefined {
    return this.generalData.getActiveProfitCenter().PC_Location_Number__c;
  }

  private send<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body, LONG_REQUEST_TIME);
  }
}

/** Each with the reason. Without any result, none was taken. */
function refusedTools(tools: TransactionTool[], results?: ToolTransactionResult[] | null): TransactionTool[] {
  const failed = results?.filter(({ status }) => status === 'FAILED') ?? [];
  // A refusal that names none of the tools may be that of each which has no result of its own.
  const unnamed = failed.find((result) => !tools.some(hasNumber(result.assetNumber)));
  const inDoubt = unnamed ? tools.filter((tool) => !results?.some(hasNumber(tool.assetNumber))) : [];
  const resultOf = (tool: TransactionTool) => failed.find(hasNumber(tool.assetNumber));
  const isAll = !results?.length || failed.length === tools.length;
  return tools
    .filter((tool) => isAll || inDoubt.includes(tool) || resultOf(tool))
    .map((tool) => {
      const result = resultOf(tool);
      if (result) return { ...tool, failReason: result.errorMessage?.trim() || UNKNOWN_TOOL };
      const failReason = inDoubt.length === 1 && inDoubt[0] === tool && unnamed?.errorMessage?.trim();
      return failReason ? { ...tool, failReason } : tool;
    });
}

/** The organisation knows a line by its id or its code alone. What is undefined isn't sent. */
function preparedLine(line: VmiOrderLine, withReason = false): Partial<VmiOrderLine> {
  const VMIProductId = line.VMIProductId || undefined;
  const failReason = withReason ? line.failReason : undefined;
  return { ...line, VMIProductId, failReason, CatalogNumber: undefined, MfrCode: undefined, isUnitLost: undefined };
}
