import { Injectable, inject } from '@angular/core';
import { format } from 'date-fns';
import { serializeCustomFields } from '../../models/custom-fields';
import { dayText } from '../../models/day';
import type { VmiAccount } from '../../models/vmi-account';
import { BackendClient } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import type {
  OfflineToolTransaction,
  VmiOrderContent,
  VmiOrderLine,
  VmiProductLookupResult,
  VmiTransactionSettings,
} from './vmi-records';

/** One tool's result of a transaction. */
export interface ToolTransactionResult {
  status: 'SUCCESS' | 'FAILED';
  assetNumber?: string | null;
  errorMessage?: string | null;
}

export type ToolTransactionContent = Pick<
  OfflineToolTransaction,
  'type' | 'accountId' | 'toolCatalogId' | 'notes' | 'tools' | 'jobNumber' | 'employeeNumber'
>;

const toolServices = {
  'tool-checkout': 'VmiCheckoutTools',
  'tool-checkin': 'VmiCheckinTools',
  'maintenance-checkout': 'VmiCheckoutToolsMaintenance',
  'maintenance-checkin': 'VmiCheckinToolsMaintenance',
};

/** What the pages for managed stock ask the organisation. */
@Injectable({ providedIn: 'root' })
export class VmiRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);

  // Accounts and products

  getVmiPermissions(pcLocationNumber: string, customerId: unknown, pcAccountNumber: string): Promise<VmiAccount> {
    return this.post('/Mobile/GetVmiPermissions', { pcLocationNumber, customerId, pcAccountNumber });
  }

  /** Null for an account without default values. */
  retrieveVmiTransactionSettings(accountId: string): Promise<VmiTransactionSettings | null> {
    return this.post('/Mobile/VMISettingsRetrieve', { accountId });
  }

  async lookupVmiProduct(sku: string, accountNumber: string): Promise<VmiProductLookupResult> {
    const customerId = await this.findCustomerId();
    const locationId = this.locationNumber();
    return this.post('/Mobile/LookupVmiProduct', { customerId, locationId, accountId: accountNumber, sku });
  }

  // Orders and tool transactions

  /**
   * The customer that orders name. Asked before each of them, it also tells whether there is a connection, while
   * nothing has been sent that must not be sent twice.
   */
  async findCustomerId(): Promise<unknown> {
    const customer = await this.generalData.getCustomer(this.generalData.requireActiveAccount().Customer__c!);
    if (!customer) throw new Error('The customer of the active account was not found');
    return customer['ZUV_Customer_ID__c'];
  }

  async submitOrder(order: VmiOrderContent, customerId: unknown): Promise<void> {
    const { type, accountNumber, formData } = order;
    const { poNumber, jobNumber, employeeNumber, notes } = formData;
    const products = order.products.map(preparedLine);
    const customFields = serializeCustomFields(formData.customFields);
    const place = { locationNumber: this.locationNumber(), customerId, accountNumber, poNumber };
    if (type === 'replenishment') {
      const details = { ...place, jobNumber, employeeNumber, notes, version: '3', customFields };
      await this.send('/Mobile/SubmitVmiOrder', { serializedProducts: JSON.stringify(products), ...details });
      return;
    }
    const details = { ...place, jobName: jobNumber, notes, employeeNumber, customFields };
    const request = type === 'scaninout' ? { productsToOrder: products } : { cycleCountLineItems: products };
    const service = type === 'scaninout' ? 'VmiScanInOutAdjustmentCreate' : 'VmiCycleCountCreate';
    await this.send(`/Mobile/${service}`, { request: { ...request, ...details } });
  }

  /** Asks for a price instead of placing the order. */
  async requestVmiQuote(order: VmiOrderContent, customerId: unknown): Promise<void> {
    const { poNumber, jobNumber, employeeNumber, notes } = order.formData;
    await this.send('/Mobile/VmiRequestQuote', {
      serializedProducts: JSON.stringify(order.products.map(preparedLine)),
      locationNumber: this.locationNumber(),
      customerId,
      accountNumber: order.accountNumber,
      ...{ poNumber, jobNumber, employeeNumber, notes },
      version: null,
    });
  }

  /** Gives a result for each tool: some may be refused while others are accepted. */
  submitToolTransaction(transaction: ToolTransactionContent): Promise<ToolTransactionResult[]> {
    const { type, accountId, toolCatalogId = null, notes, tools, jobNumber, employeeNumber } = transaction;
    const isCheckout = type.endsWith('checkout');
    const today = format(new Date(), 'MM/dd/yyyy');
    const sent = isCheckout
      ? tools.map((tool) => ({ ...tool, estimatedReturnDate: dayText(tool.estimatedReturnDate) || today }))
      : tools;
    return this.send(`/Mobile/${toolServices[type]}`, {
      ...{ accountId, toolCatalogId, notes, toolsString: JSON.stringify(sent) },
      ...(type.startsWith('tool') && { jobNumber, employeeNumber }),
    });
  }

  private locationNumber(): string | undefined {
    return this.generalData.getActiveProfitCenter().PC_Location_Number__c;
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }

  private send<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body, LONG_REQUEST_TIME);
  }
}

/** The organisation knows a line by its id or its code alone. What is undefined isn't sent. */
function preparedLine(line: VmiOrderLine): Partial<VmiOrderLine> {
  const VMIProductId = line.VMIProductId ?? undefined;
  return { ...line, VMIProductId, CatalogNumber: undefined, MfrCode: undefined, failReason: undefined };
}
