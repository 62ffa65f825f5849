import { Injectable, inject } from '@angular/core';
import { requestDay } from '../../models/day';
import type { SObject } from '../../models/general-data';
import type { ShippingMatrixEntry } from '../../models/shipping-matrix-entry-wrapper';
import { logFault } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { Changes, orBesides } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import { findMade } from '../quotes/quote-request';
import { QuoteRequests } from '../quotes/quote-requests';
import type { DeliveryInfo } from '../shipping/delivery-form.component';
import { BuilderOrder } from './builder-order';
import type { BuilderOrderDetails, BuilderQuoteAnswers, OrderContents } from './builder-order';

export interface OrderInfo extends DeliveryInfo {
  shippingMatrixEntryWrappers?: ShippingMatrixEntry[];
  defaultAddress?: SObject;
}

export interface PlacedOrder {
  Id: string;
  Web_Order_Number__c?: string;
}

export interface BuilderQuoteReply {
  quoteRequestId?: string;
  quoteRequestNumber?: string;
}

/** Sends what the builder keeps on the device, as an order or as a quote request. */
@Injectable({ providedIn: 'root' })
export class BuilderRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly order = inject(BuilderOrder);
  private readonly quotes = inject(QuoteRequests);

  getOrderInfo(): Promise<OrderInfo> {
    return this.backend.apex('POST', '/Mobile/GetShippingMatrix', { websiteId: this.generalData.getWebsite().Id });
  }

  submitProductBuilderOrder(contents: OrderContents, details: Partial<BuilderOrderDetails>): Promise<PlacedOrder> {
    const { contact, shippingAddress: address } = details;
    const request = {
      accountId: this.generalData.requireActiveAccount().Id,
      websiteId: this.generalData.getWebsite().Id,
      lineString: JSON.stringify(contents.lines),
      additionalEmails: details.recipients ?? '',
      contactEmail: details.email,
      contactName: contact?.name,
      contactPhone: contact?.phone,
      poNumber: details.poNumber ?? '',
      allowSms: this.generalData.getPermissions().allowSms,
      jobName: details.jobName ?? '',
      parallelReels: JSON.stringify(contents.parallelReels),
      singleReels: JSON.stringify(contents.singleReels),
      shipAddressLine1: address?.addressLine1,
      shipAddressLine2: address?.addressLine2,
      shipAddressCity: address?.city,
      shipAddressState: address?.state,
      shipAddressZip: address?.zip,
      shippingMatrixEntryId: details.shippingOption?.id,
      carrier: details.carrierName,
      carrierAccountNumber: details.carrierAccountNumber,
      requiredByDate: requestDay(details.requiredBy),
      shippingInstructions: details.shippingInstructions ?? '',
    };
    const nameOf = ({ Web_Order_Number__c: number }: PlacedOrder) => `order ${number ?? ''}`.trim();
    return this.changes.create({
      about: 'order of the product builder',
      what: 'your order was sent',
      content: request,
      before: async () => new Set((await this.findOrders()).map(({ Id }) => Id)),
      send: async () => {
        const reply = await this.backend.apex<{ success?: boolean; webOrder?: PlacedOrder } | null>(
          'POST',
          'Mobile/PbOrderSubmit',
          { request },
          LONG_REQUEST_TIME,
        );
        if (!reply?.success || !reply.webOrder) throw new Error('The order was refused');
        return reply.webOrder;
      },
      find: async (before) => (await this.findOrders()).find(({ Id }) => !before.has(Id)),
      form: this.order.current,
      amend: orBesides(this.messages, nameOf),
      late: (order) => {
        this.events.publish('webOrder:changed');
        this.takeInLate(contents, nameOf(order));
      },
    });
  }

  submitProductBuilder(contents: OrderContents, answers: BuilderQuoteAnswers): Promise<BuilderQuoteReply> {
    const body = {
      accountId: this.generalData.requireActiveAccount().Id,
      cartId: this.generalData.getActiveCart().Id,
      lineString: JSON.stringify(contents.lines),
      additionalEmails: answers.additionalEmails,
      additionalNotes: answers.notes,
      contactEmail: answers.email,
      contactFax: answers.fax,
      contactName: answers.name,
      contactPhone: answers.phone,
      poNumber: answers.poNumber,
      quoteExpectedDate: answers.quoteExpectedDate,
      requiredByDate: answers.orderRequiredByDate,
      jobName: answers.isRelatedToJob ? answers.jobName : null,
      parallelReels: JSON.stringify(contents.parallelReels),
      singleReels: JSON.stringify(contents.singleReels),
    };
    const nameOf = ({ quoteRequestNumber: number }: BuilderQuoteReply) => `quote request ${number ?? ''}`.trim();
    const newest = () => this.quotes.getQuoteRequestList(1, { sortDir: 'DESC' });
    return this.changes.create({
      about: 'quote request of the product builder',
      what: 'your quote request was sent',
      content: body,
      before: async () => new Set((await newest()).map(({ id }) => id)),
      send: async () => {
        const reply = await this.backend.apex<BuilderQuoteReply | null>(
          'POST',
          '/ProductBuilderSubmit',
          body,
          LONG_REQUEST_TIME,
        );
        if (!reply?.quoteRequestId) throw new Error('The quote request was refused');
        return reply;
      },
      find: async (before) => {
        const read = (id: string) => this.quotes.getQuoteRequestDetail(id);
        const request = await findMade(this.generalData.getUser().Id, await newest(), before, read);
        return request && { quoteRequestId: request.id, quoteRequestNumber: request.referenceId };
      },
      form: this.order.current,
      amend: orBesides(this.messages, nameOf),
      late: (reply) => {
        this.events.publish('quoteRequest:submitted');
        this.takeInLate(contents, nameOf(reply));
      },
    });
  }

  /** What has been sent after all is not to be sent again. */
  private takeInLate(contents: OrderContents, name: string): void {
    void this.messages.alert({ message: `Thank you, we have received your ${name}.` });
    if (JSON.stringify(this.order.contents()) === JSON.stringify(contents)) void this.order.clear().catch(logFault);
  }

  private async findOrders(): Promise<PlacedOrder[]> {
    const { records } = await this.backend.query<PlacedOrder>(
      'SELECT Id, Web_Order_Number__c FROM Web_Order__c' +
        ` WHERE CreatedById = ${quoted(this.generalData.getUserId())} AND Is_Product_Builder__c = true` +
        ' ORDER BY CreatedDate DESC LIMIT 20',
    );
    return records;
  }
}
