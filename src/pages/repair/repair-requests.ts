/*
 * Carries a repair through its three stages at the backend: requests that wait for a quote, quotes
 * that were answered, and orders. Reads go through post and are then shaped by the record
 * functions, such as repairRequest and repairQuote. The two submits build a body and hand it to
 * Changes with callbacks for sending it, for finding what an earlier send made, and for telling
 * the user about a late reply. Ids of the website, branch and user come from GeneralDataService at
 * the time of each call.
 */
import { Injectable, inject } from '@angular/core';
import type { Address } from '../../models/address';
import { requestDay } from '../../models/day';
import { EmailUtil } from '../../models/email-util';
import type { SObject } from '../../models/general-data';
import type { ShippingMatrixEntry } from '../../models/shipping-matrix-entry-wrapper';
import { read } from '../../models/record-reader';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { Changes, orBesides } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import { orderFilterBody } from '../orders/order-list-filter';
import type { OrderListFilter } from '../orders/order-list-filter';
import { webOrderItem } from '../orders/order-list-item';
import type { OrderListItem } from '../orders/order-list-item';
import { quoteListItem } from '../quotes/quote';
import type { QuoteListItem } from '../quotes/quote';
import { QUOTES_A_PAGE, quoteListBody } from '../quotes/quote-filters';
import type { QuoteListFilter, QuoteRequestListFilter } from '../quotes/quote-filters';
import { findMade, quoteRequestListItem } from '../quotes/quote-request';
import type { QuoteRequestListItem } from '../quotes/quote-request';
import type { DeliveryInfo } from '../shipping/delivery-form.component';
import { foundProduct } from './repair-drafts';
import type { RepairOrderDetails, RepairRequestDetails, RepairRequestDraft, RepairTax } from './repair-drafts';
import { repairQuote, repairRequest } from './repair-records';
import type { RepairQuote, RepairRequest, RepairRequestReply } from './repair-records';

/** The photo of it: a file's name and its content as Base64 text. */
export interface RepairPhoto {
  filename: string;
  fileBody: string;
}

/**
 * All fields are optional, because a submit that is answered with nothing gives an empty object,
 * and a request that was found again brings its id and number but no emails.
 */
export interface RepairQuoteSubmitResult {
  requestId?: string;
  /** The number that users know. */
  requestNumber?: string;
  /** Who got a confirmation, separated by commas or semicolons. */
  emails?: string;
}

export type RepairAddressData = DeliveryInfo & { shippingMatrixEntryWrappers?: ShippingMatrixEntry[] };

/** What decides about the tax. */
export type TaxedDetails = Required<
  Pick<RepairOrderDetails, 'quote' | 'option' | 'shippingOption' | 'shippingAddress'>
>;
/**
 * The fields that an order can't go without are required here; the rest, such as the tax, the PO
 * number and the carrier, stay optional and get their defaults in submitRepairOrder.
 */
export type CompleteOrder = TaxedDetails &
  Required<Pick<RepairOrderDetails, 'contact' | 'email' | 'requiredBy'>> &
  Partial<RepairOrderDetails>;

export interface RepairOrderSubmitResult {
  orderRefId?: string;
  quoteNotes?: string;
  webOrderId?: string;
  /** Who got a confirmation, separated by commas or semicolons. */
  emailsToDisplay?: string;
}

/** From the request for the quote of a repair to its order. */
@Injectable({ providedIn: 'root' })
export class RepairRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  // Requests

  submitRepairWarrantyQuote(
    draft: RepairRequestDraft,
    details: RepairRequestDetails,
    photo?: RepairPhoto,
  ): Promise<RepairQuoteSubmitResult> {
    // Undefined and null differ once this is JSON: an empty fax becomes undefined and its key is
    // dropped, while a request without a photo still sends filename and fileBody as null.
    const body = {
      websiteId: this.generalData.getWebsite().Id,
      locationId: this.generalData.getActiveProfitCenter().PC_Location_Number__c,
      name: details.name,
      phone: details.phone,
      email: details.email,
      fax: details.fax || undefined,
      additionalEmails: EmailUtil.compactEmails(details.additionalEmails) || undefined,
      accountId: details.account?.id,
      relatedToExistingJob: details.isRelatedToJob,
      jobName: details.jobName || undefined,
      requiredByDate: requestDay(details.orderRequiredByDate),
      quoteExpectedDate: requestDay(details.quoteExpectedDate),
      productId: foundProduct(details)?.zuvProductId ?? null,
      catalogNumber: details.catalogNumber,
      manufacturerCode: details.manufacturerCode,
      serialNumber: details.serialNumber,
      notes: details.notes,
      filename: photo?.filename ?? null,
      fileBody: photo?.fileBody ?? null,
    };
    // The first page of pending requests for the same account and catalog number, highest
    // reference first. It is a function because it runs twice, before the send and again in find,
    // and the two answers are compared.
    const newestLikeIt = () =>
      this.getPendingRepairQuoteList(1, {
        sortDir: 'DESC',
        account: details.account,
        pendingCatalogNumberFilter: details.catalogNumber.trim(),
      });
    const nameOf = ({ requestNumber = '' }: RepairQuoteSubmitResult) =>
      `repair request ${requestNumber} for ${details.catalogNumber}`;
    // The same body serves as the content and as what is sent, so the two can't drift apart.
    return this.changes.create({
      about: 'request a repair',
      what: `your repair request for ${details.catalogNumber} was sent`,
      content: body,
      // The ids that exist before the send. They come back to find as its argument, so that an
      // older request for the same part isn't taken for the new one.
      before: async () => new Set((await newestLikeIt()).map(({ id }) => id)),
      send: () => this.submit<RepairQuoteSubmitResult>('/Mobile/RepairWarrantySubmit', body),
      find: async (before) => {
        // The raw reply is wanted here, not the shaped one that getPendingRepairQuoteDetail gives.
        const read = (id: string) => this.readPending(id);
        const request = await findMade(this.generalData.getUser().Id, await newestLikeIt(), before, read);
        // Takes the shape of a submit's reply, so callers needn't know whether the request was
        // answered or found. Where nothing was found the result stays undefined.
        return request && { requestId: request.id, requestNumber: request.referenceId };
      },
      form: draft,
      amend: orBesides(this.messages, nameOf),
      // Does what a page would do after a normal reply: it tells the rest of the app about the
      // request and thanks the user. Nothing waits for the alert to close.
      late: (reply) => {
        this.events.publish('quoteRequest:submitted');
        void this.messages.alert({ message: `Thank you, we have received your ${nameOf(reply)}.` });
      },
    });
  }

  /**
   * Filters that aren't set go out as null, apart from the account number, which is undefined
   * without an account. The sort field is fixed, so the filter decides only the direction.
   */
  async getPendingRepairQuoteList(pageNumber: number, filter: QuoteRequestListFilter): Promise<QuoteRequestListItem[]> {
    const requests = await this.post<SObject[] | null>('/Mobile/RepairPendingList', {
      pageNumber,
      pageSize: QUOTES_A_PAGE,
      sortBy: 'Generated_Reference_ID__c',
      sortDir: filter.sortDir,
      quoteNumberFilter: filter.pendingQuoteNumberFilter ?? null,
      accountNumber: filter.account?.id,
      catalogNumberFilter: filter.pendingCatalogNumberFilter ?? null,
      dateRequestedStart: requestDay(filter.pendingDateRequestedStart),
      dateRequestedEnd: requestDay(filter.pendingDateRequestedEnd),
      jobNameFilter: filter.pendingJobNameFilter ?? null,
    });
    // A null reply counts as an empty list.
    return (requests ?? []).map(quoteRequestListItem);
  }

  async getPendingRepairQuoteDetail(quoteRequestId: string): Promise<RepairRequest> {
    return repairRequest(await this.readPending(quoteRequestId));
  }

  /**
   * Gives the reply as it came. It is shared by the detail page's reading and by the search for a
   * request that was already made.
   */
  private readPending(quoteRequestId: string): Promise<RepairRequestReply> {
    return this.post('/Mobile/RepairPendingDetail', { quoteRequestId });
  }

  // Quotes

  async getProcessedRepairQuoteList(pageNumber: number, filter: QuoteListFilter): Promise<QuoteListItem[]> {
    const quotes = await this.post<SObject[] | null>('/Mobile/RepairProcessedList', quoteListBody(pageNumber, filter));
    return (quotes ?? []).map(quoteListItem);
  }

  /**
   * The id is passed on beside the reply, since repairQuote takes it from its caller. The promise
   * rejects for a quote that has no options, because repairQuote throws then.
   */
  async getProcessedRepairDetail(salesQuoteId: string): Promise<RepairQuote> {
    return repairQuote(salesQuoteId, await this.post('/Mobile/ProcessedRepairDetail', { salesQuoteId }));
  }

  // Orders

  getRepairAddressData(): Promise<RepairAddressData> {
    return this.post('/Mobile/RepairAddress', { websiteId: this.generalData.getWebsite().Id, version: 2 });
  }

  /**
   * Asks for the tax on one option sent to one address; the subtotal is the extended price of that
   * option. The answer may be null, so callers must cope with no tax.
   */
  getRepairOrderTax({ quote, option, shippingOption, shippingAddress }: TaxedDetails): Promise<RepairTax | null> {
    return this.post('/Mobile/RepairWarrantyTax', {
      websiteId: this.generalData.getWebsite().Id,
      locationId: this.generalData.getActiveProfitCenter().PC_Location_Number__c,
      accountId: quote.PCCustomerAccount,
      shipServiceLevelCode: shippingOption.serviceLevel,
      shipMethodCode: shippingOption.id,
      ...shipTo(shippingAddress),
      subtotal: option.extPrice,
      paymentMethod: 'On Account',
      mfrCode: option.manufacturerCode,
    });
  }

  /**
   * Orders the chosen option of a quote. A contact with a record takes its name and phone from
   * there: with '1' typed and '2' in the record, '2' is sent. A record without a phone sends null
   * and not the typed number, whereas a record without a name falls back to the typed one.
   */
  submitRepairOrder(details: CompleteOrder): Promise<RepairOrderSubmitResult> {
    const { quote, option, shippingOption, shippingAddress, contact, tax } = details;
    const { allowSms, showPrices } = this.generalData.getPermissions();
    // The spec compares this object as JSON text, so the order of the keys matters as well as the
    // values. Without a tax its three keys are undefined and vanish from the text, which differs
    // from sending a tax of 0.
    const body = {
      websiteId: this.generalData.getWebsite().Id,
      accountId: quote.PCCustomerAccount,
      ...shipTo(shippingAddress),
      isDefaultTaxRate: tax?.isDefaultTaxRate,
      taxCode: tax?.taxCode,
      taxAmount: tax?.taxAmount,
      shippingMatrixEntryId: shippingOption.id,
      carrier: details.carrierName ?? null,
      carrierAccountNumber: details.carrierAccountNumber ?? null,
      orderRequiredByDate: requestDay(details.requiredBy),
      poNumber: details.poNumber ?? '',
      jobName: details.jobName ?? '',
      emailAddress: details.email,
      shippingInstructions: details.shippingInstructions ?? '',
      selectedSalesQuoteLineId: option.quoteLineId,
      additionalEmails: EmailUtil.compactEmails(details.recipients ?? '') || undefined,
      allowSms,
      showPrices,
      contactName: contact.record?.Name ?? contact.name,
      contactPhone: contact.record ? (contact.record.Phone ?? null) : contact.phone,
      version: 2,
    };
    // Trimming comes before the full stop is added: without a reference the text ends in "your
    // order" and a space, and the space would otherwise stand before the stop.
    const received = ({ orderRefId = '' }: RepairOrderSubmitResult) =>
      `Thank you, we have received your order ${orderRefId}`.trim() + '.';
    return this.changes.create({
      about: `order quote ${quote.id}`,
      what: 'your order was sent',
      content: body,
      // Nothing needs to be noted beforehand, since findOrder asks for orders of this very quote
      // instead of comparing two lists.
      before: async () => undefined,
      send: () => this.submit<RepairOrderSubmitResult>('/Mobile/RepairSubmitOrder', body),
      find: () => this.findOrder(quote),
      form: quote.id, // it can be ordered only once
      // The first await gives the alert and the second waits until the user has closed it. Only
      // then is the result returned, so the next page can't cover the message.
      amend: async (done) => {
        const message = `${received(done)} It is without your latest changes: please tell your branch about them.`;
        await (await this.messages.alert({ message })).onDidDismiss();
        return done;
      },
      // The event lets listeners know that the orders changed, as the verify page does itself
      // after a normal reply.
      late: (reply) => {
        this.events.publish('webOrder:changed');
        void this.messages.alert({ message: received(reply) });
      },
    });
  }

  /** What this user has ordered of a quote. */
  private async findOrder({ id, notes }: RepairQuote): Promise<RepairOrderSubmitResult | undefined> {
    // Goes from the order's items through their quote line to the quote, and keeps to orders that
    // this user created, so a colleague's order of the same quote isn't reported as theirs.
    const { records } = await this.backend.query<SObject>(
      'SELECT Web_Order__c, Web_Order__r.Generated_Reference_ID__c FROM Web_Order_Item__c' +
        ` WHERE Sales_Quote_Line__r.Sales_Quote__c = ${quoted(id)}` +
        ` AND Web_Order__r.CreatedById = ${quoted(this.generalData.getUserId())}`,
    );
    const [item] = records;
    const orderRefId = read(item?.['Web_Order__r']).text('Generated_Reference_ID__c');
    // Without a record the result is undefined, which means that no order was found. The notes
    // come from the quote in hand, as the query doesn't ask for them.
    return item && { webOrderId: read(item).text('Web_Order__c'), orderRefId, quoteNotes: notes };
  }

  /** All that the filter leaves, unsorted. */
  async getRepairOrders(filter: OrderListFilter): Promise<OrderListItem[]> {
    // Works in two steps: the backend turns the filter into the text of a query, and queryAll then
    // runs that text. The records come in the query's order.
    const { webOrderQuery } = await this.post<{ webOrderQuery: string }>(
      '/Mobile/RepairOrderListQuery',
      orderFilterBody(filter),
    );
    return (await this.backend.queryAll(webOrderQuery)).map(webOrderItem);
  }

  /** What is answered with nothing has arrived all the same. */
  private async submit<Reply>(path: string, body: object): Promise<Partial<Reply>> {
    // Turns a null reply into an empty object, so callers can take fields from it without a check.
    // Submits also get the long time limit, which the reads in this class don't ask for.
    return (await this.post<Reply | null>(path, body, LONG_REQUEST_TIME)) ?? {};
  }

  private post<Reply>(path: string, body: object, time?: number): Promise<Reply> {
    return this.backend.apex('POST', path, body, time);
  }
}

/**
 * Renames the parts of an address to the keys that the backend expects. The tax and the order both
 * use it, so the address that is taxed is written just like the one that is shipped to.
 */
function shipTo({ addressLine1, addressLine2, city, state, zip }: Address) {
  return {
    shipAddressLine1: addressLine1,
    shipAddressLine2: addressLine2,
    shipAddressCity: city,
    shipAddressState: state,
    shipAddressZip: zip,
  };
}
