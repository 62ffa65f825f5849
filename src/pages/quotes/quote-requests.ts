import { Injectable, inject } from '@angular/core';
import { dayText, requestDay } from '../../models/day';
import type { SObject } from '../../models/general-data';
import { JsonUtil } from '../../models/json-util';
import { ExplainedFailure } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ActiveCart } from '../cart/active-cart';
import type { JobRecord } from './job';
import { quoteListItem } from './quote';
import type { QuoteListItem, QuoteReply } from './quote';
import { QUOTES_A_PAGE, quoteListBody } from './quote-filters';
import type { QuoteListFilter, QuoteRequestListFilter } from './quote-filters';
import { returnedRow } from './quote-item-row';
import type { QuoteItemRow } from './quote-item-row';
import { quoteRequestListItem } from './quote-request';
import type { QuoteRequestListItem, QuoteRequestReply } from './quote-request';

/** An item of a request that is not submitted yet. */
export interface IncludedQuoteItem {
  catalogNumber?: string;
  /** The customer's own number for the item. */
  partNumber?: string;
  quoteRequestLine: {
    Id: string;
    Quantity_Ordered__c?: number;
    Notes__c?: string;
    PB_Item_Data__c?: string;
  };
}

/** What the user says about a request. Days are texts like 2024-12-31. */
interface QuoteRequestAnswers {
  name: string;
  email: string;
  phone: string;
  fax: string;
  additionalEmails: string;
  jobName: string;
  orderRequiredByDate: string;
  quoteExpectedDate: string;
  notes: string;
}

export interface SubmitReply {
  success: boolean;
  quoteRequestNumber?: string;
  errorMessages?: string[];
}

const CART_SUBMITTED =
  'Your request was not sent: the cart that it was made of has been submitted meanwhile. Please begin a new request for' +
  ' what you still want to be quoted.';

/** Reads quotes, and asks for new ones. `CartRequests` orders them. */
@Injectable({ providedIn: 'root' })
export class QuoteRequests {
  private readonly backend = inject(BackendClient);
  private readonly cart = inject(ActiveCart);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  // Quotes

  async getQuoteList(pageNumber: number, filter: QuoteListFilter): Promise<QuoteListItem[]> {
    const reply = await this.post<string>('/Mobile/QuoteList', quoteListBody(pageNumber, filter));
    return rowsOf(reply).map(quoteListItem);
  }

  getQuoteDetail(salesQuoteId: string): Promise<QuoteReply> {
    return this.post('/Mobile/QuoteDetail', { salesQuoteId });
  }

  // Requests that are submitted

  async getQuoteRequestList(pageNumber: number, filter: QuoteRequestListFilter): Promise<QuoteRequestListItem[]> {
    const reply = await this.post<string>('/Mobile/QuoteRequestList', {
      pageNumber,
      pageSize: QUOTES_A_PAGE,
      sortBy: 'Generated_Reference_ID__c',
      sortDir: filter.sortDir,
      pendingQuoteNumberFilter: filter.pendingQuoteNumberFilter ?? '',
      pendingAccountNumber: filter.account?.id,
      pendingCatalogNumberFilter: filter.pendingCatalogNumberFilter ?? '',
      pendingDateRequestedStart: requestDay(filter.pendingDateRequestedStart),
      pendingDateRequestedEnd: requestDay(filter.pendingDateRequestedEnd),
      pendingJobNameFilter: filter.pendingJobNameFilter ?? '',
    });
    return rowsOf(reply).map(quoteRequestListItem);
  }

  getQuoteRequestDetail(quoteRequestId: string): Promise<QuoteRequestReply> {
    return this.post('/Mobile/QuoteRequestDetails', { quoteRequestId });
  }

  // A new request

  /** Creates a draft with the items of a cart or a list, or an empty one. */
  startQuoteRequest(cartId?: string): Promise<{ quoteRequestId: string; items?: IncludedQuoteItem[] }> {
    const { showColumn3Prices, leadTime } = this.generalData.cartContext();
    return this.post('/Mobile/StartQuoteRequest', { cartId, ...this.context(), showColumn3Prices, leadTime });
  }

  /** For those who show the items: what is typed after that is not meant as a further try. */
  async reviewItems(quoteRequestId: string): Promise<IncludedQuoteItem[]> {
    await this.changes.review(this.itemsOf(quoteRequestId).about);
    return this.retrieveQuoteRequest(quoteRequestId);
  }

  async retrieveQuoteRequest(quoteRequestId: string): Promise<IncludedQuoteItem[]> {
    const body = { quoteRequestId, ...this.context() };
    const { items } = await this.post<{ items?: IncludedQuoteItem[] }>('/Mobile/RetrieveQuoteRequest', body);
    return items ?? [];
  }

  /**
   * Adds all rows, or none if one of them is wrong: then the rows come back with their problems. `added` has the rows
   * that are in the request now. They are those of an earlier try if that has worked without an answer.
   */
  async addLinesToQuoteRequest(
    quoteId: string,
    rows: readonly QuoteItemRow[],
  ): Promise<{ success: boolean; lines: QuoteItemRow[]; added: QuoteItemRow[] }> {
    const { cartId, websiteId, locationId, accountId, isCpnEnabled, showColumn3Prices } =
      this.generalData.cartContext();
    const body = {
      quoteId,
      lineStr: JSON.stringify(rows),
      cartId,
      siteId: websiteId,
      location: locationId,
      accountId,
      isCpnEnabled,
      showColumn3Prices,
    };
    const added: QuoteItemRow[] = JSON.parse(body.lineStr);
    const count = async () => (await this.retrieveQuoteRequest(quoteId)).length;
    return this.changes.once({
      ...this.itemsOf(quoteId),
      content: 'add',
      what: 'items were added to your request',
      before: count,
      send: async () => {
        type Reply = { success: boolean; lines?: Partial<QuoteItemRow>[] };
        const { success, lines } = await this.post<Reply>('/Mobile/QuoteRequestAddLines', body);
        return { success, lines: (lines ?? []).map(returnedRow), added };
      },
      find: async (before) => ((await count()) > before ? { success: true, lines: [], added } : undefined),
    });
  }

  /** Whether the items may have changed by something whose reply was lost. */
  mayHaveOtherItems(quoteRequestId: string): boolean {
    return this.changes.isInDoubt(this.itemsOf(quoteRequestId).about);
  }

  async removeItemFromQuoteRequest(quoteRequestItemId: string, quoteRequestId: string): Promise<void> {
    await this.changes.set<unknown>({
      ...this.itemsOf(quoteRequestId),
      content: ['remove', quoteRequestItemId],
      send: () => this.post('/Mobile/QuoteRequestRemoveItem', { quoteRequestItemId }),
      find: async () => {
        const items = await this.retrieveQuoteRequest(quoteRequestId);
        return items.every((item) => item.quoteRequestLine.Id !== quoteRequestItemId) || undefined;
      },
      canBeDoneByOthers: true,
    });
  }

  private itemsOf(quoteRequestId: string) {
    return {
      about: `quote request ${quoteRequestId}`,
      late: () => this.events.publish('quoteRequest:itemsChanged', quoteRequestId),
    };
  }

  /**
   * With `fromCart`, that cart becomes part of the request, and the user gets a new active cart: one that was submitted
   * meanwhile is not asked for again. `answers` has what the request was submitted with: an earlier try may have worked
   * without an answer.
   */
  submitQuoteRequest(
    quoteRequestId: string,
    answers: QuoteRequestAnswers,
    fromCart?: string,
  ): Promise<SubmitReply & { answers: QuoteRequestAnswers }> {
    const body = {
      quoteRequestId,
      name: answers.name,
      email: answers.email,
      phone: answers.phone,
      fax: answers.fax,
      additionalEmails: answers.additionalEmails,
      jobName: answers.jobName,
      orderRequiredByDate: dayText(answers.orderRequiredByDate),
      quoteExpectedDate: dayText(answers.quoteExpectedDate),
      notes: answers.notes,
      ...this.context(),
      showPrices: this.generalData.getPermissions().showPrices,
      fromCart: fromCart && true,
    };
    const showSubmitted = () => {
      if (fromCart) void this.cart.reload();
      this.events.publish('quoteRequest:submitted');
    };
    const submit = async () => {
      try {
        return await this.changes.once({
          about: this.itemsOf(quoteRequestId).about,
          content: 'submit',
          what: 'your quote request was sent',
          before: async () => {
            if (!fromCart) return;
            await this.cart.find(false);
            if (this.cart.id !== fromCart) throw new ExplainedFailure(CART_SUBMITTED);
          },
          send: async () => ({ ...(await this.post<SubmitReply>('/Mobile/SubmitQuoteRequest', body)), answers }),
          find: async () => {
            const reply = await this.findSubmitted(quoteRequestId);
            return reply && { ...reply, answers };
          },
          late: ({ quoteRequestNumber: number }) => {
            showSubmitted();
            const name = `quote request ${number ?? ''}`.trim();
            void this.messages.alert({ message: `Thank you, we have received your ${name}.` });
          },
        });
      } finally {
        showSubmitted();
      }
    };
    return fromCart ? this.cart.end(submit) : submit();
  }

  /** Looks for the request in the newest page of the list, which has only submitted ones. */
  private async findSubmitted(id: string): Promise<SubmitReply | undefined> {
    const request = (await this.getQuoteRequestList(1, { sortDir: 'DESC' })).find((each) => each.id === id);
    return request && { success: true, quoteRequestNumber: request.referenceId };
  }

  async getJobsForQuoteRequest(): Promise<JobRecord[]> {
    return (await this.backend.apex<JobRecord[] | null>('GET', '/Mobile/QuoteRequest/Jobs')) ?? [];
  }

  private context() {
    const { websiteId, profitCenterId, locationId, accountId, isCpnEnabled } = this.generalData.cartContext();
    return { websiteId, profitCenterId, locationId, accountId, isCpnEnabled };
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}

/** These lists come as texts. */
const rowsOf = (reply: string) => JsonUtil.parseJson<SObject[] | null>(reply) ?? [];
