import { Injectable, inject } from '@angular/core';
import type { Account } from '../../models/general-data';
import type { VmiAccount } from '../../models/vmi-account';
import { ExplainedFailure, logFault } from '../../services/backend-error';
import { Changes, OutcomeUnknown } from '../../services/changes';
import type { Change } from '../../services/changes';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';
import { isReplyLost } from '../../services/lost-reply';
import { VmiCache } from '../../services/vmi-cache';
import type { VmiTransactionSettings } from '../../services/vmi-cache';
import { retire } from '../stock-work/draft-order';
import { VmiDrafts } from '../stock-work/drafts';
import { isOrder } from '../stock-work/work-records';
import type {
  DraftFlow,
  ParsedVmiOrder,
  ToolTransactionContent,
  TransactionTool,
  VmiOrderContent,
  VmiWork,
} from '../stock-work/work-records';
import { WorkRequests, mustWait } from '../stock-work/work-requests';
import { VmiRequests } from './vmi-requests';
import { VmiWorkStore, whileOnScreen } from '../stock-work/work-store';

/** What became of an order: the organisation has it, or it waits on the device for a connection. */
export type Submission = 'sent' | 'queued';

/** What it continues is done with: another window, or another device, was quicker. */
export class DoneElsewhere extends ExplainedFailure {
  constructor() {
    super('This was submitted or deleted meanwhile, perhaps in another window.');
  }
}

/** So few at once that the user's own requests get through between them. */
const SETTINGS_AT_ONCE = 3;

/** Where the pages for managed stock read and send their work, with a connection or without. */
@Injectable({ providedIn: 'root' })
export class DataAbstractionService {
  private readonly cache = inject(VmiCache);
  private readonly changes = inject(Changes);
  private readonly drafts = inject(VmiDrafts);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(VmiRequests);
  private readonly work = inject(WorkRequests);
  private readonly store = inject(VmiWorkStore);

  // Accounts

  /** What the customer may do with the account's stock now; without a connection, what was known last. */
  async getVmiPermissions(account: Account): Promise<VmiAccount | undefined> {
    const { PC_Location_Number__c: location = '', PC_Account_Number__c: number = '', Customer__r: customer } = account;
    if (this.work.isReady()) return this.requests.getVmiPermissions(location, customer?.ZUV_Customer_ID__c, number);
    const isSame = ({ LocationNumber, ZUVWEBCustomerId, AccountNumber }: VmiAccount) =>
      AccountNumber === number &&
      LocationNumber === location &&
      String(ZUVWEBCustomerId) === String(customer?.ZUV_Customer_ID__c);
    return this.generalData.getVmiAccountsFull()?.find(isSame);
  }

  /** The account's default values; nothing where it has none. */
  async retrieveVmiTransactionSettings(accountId: string): Promise<VmiTransactionSettings | null> {
    if (this.work.isReady()) return this.requests.retrieveVmiTransactionSettings(accountId);
    const cached = await this.cache.retrieveVmiTransactionSettings();
    return cached.find(({ pcAccountId }) => pcAccountId === accountId) ?? null;
  }

  async saveVmiTransactionSettings(settings: VmiTransactionSettings): Promise<void> {
    await this.requests.saveVmiTransactionSettings(settings);
    await this.cache.keepVmiTransactionSettings(settings).catch(logFault);
  }

  /** Renews what working without a connection needs. */
  async prepareForOffline(): Promise<void> {
    await this.cacheVmiTransactionSettings().catch(logFault);
    await this.retrieveVmiDraftOrders();
  }

  /** The default values of every account, or none of them. */
  private async cacheVmiTransactionSettings(): Promise<void> {
    const accounts = this.generalData.getPermissibleVmiAccounts();
    const found: (VmiTransactionSettings | null)[] = [];
    let next = 0;
    const readOneByOne = async () => {
      for (let at; (at = next++) < accounts.length;)
        found[at] = await this.requests.retrieveVmiTransactionSettings(accounts[at].Id);
    };
    await Promise.all(Array.from({ length: SETTINGS_AT_ONCE }, readOneByOne));
    if (accounts.length) await this.cache.saveVmiTransactionSettings(found.filter((settings) => settings !== null));
  }

  // Orders

  /**
   * Sends an order, or queues it without a connection. The draft or failed order that it continues is done with then.
   * Fails with `DoneElsewhere` if that is so already, and with `OutcomeUnknown` if the answer was lost: the order may
   * have arrived, and is among the failed ones.
   */
  async submitOrder(order: VmiOrderContent, continued?: string): Promise<Submission> {
    const customerId = await this.findCustomerId();
    if (customerId === undefined) {
      await this.queue(order, continued);
      return 'queued';
    }
    const localOrderId = crypto.randomUUID();
    await whileOnScreen(localOrderId, async () => {
      // The application may be closed before the answer comes. A device that can store nothing can order all the same.
      const takeBack = await this.keep(order, { state: 'sending' }, continued, localOrderId).catch(orAnyway);
      try {
        await orUnknown(this.work.submitOrder(order, customerId));
      } catch (error) {
        if (error instanceof OutcomeUnknown)
          await this.store.edit(localOrderId, { state: 'failed', mayHaveArrived: true }).catch(logFault);
        else await takeBack?.({ withContinued: true });
        throw error;
      }
      await takeBack?.().catch(logFault);
    });
    if (continued) this.drafts.synchroniseLater();
    return 'sent';
  }

  /**
   * Sends tools that are taken or returned, and gives those that were refused; without a connection they are queued.
   * `lookUp` finds out the same of a request whose answer was lost. The failed transaction that it continues is done with
   * unless all were refused.
   */
  async submitTools<Before>(
    transaction: ToolTransactionContent,
    lookUp: Pick<Change<TransactionTool[], Before>, 'before' | 'find'>,
    continued?: string,
  ): Promise<TransactionTool[] | 'queued'> {
    if ((await this.findCustomerId()) === undefined) {
      await this.queue(transaction, continued);
      return 'queued';
    }
    await this.checkOpen(continued);
    const refused = await this.changes.make({
      about: `tools of ${transaction.accountId}`,
      content: { ...transaction, tools: transaction.tools.map((tool) => ({ ...tool, toolImage: undefined })) },
      send: () => this.work.submitTools(transaction),
      ...lookUp,
    });
    if (refused.length < transaction.tools.length) await this.retire(continued);
    return refused;
  }

  /** Needs a connection. Fails as `submitOrder` does. */
  async requestVmiQuote(order: VmiOrderContent, continued?: string): Promise<void> {
    const customerId = await this.work.findCustomerId();
    await this.checkOpen(continued);
    await orUnknown(this.work.requestVmiQuote(order, customerId));
    await this.retire(continued);
  }

  /** Sends a failed order or tool transaction as it is. Needs a connection, and fails as `submitOrder` does. */
  async resubmit(failed: VmiWork): Promise<void> {
    // Another window that shows it waits, and finds it gone.
    await whileOnScreen(failed.localOrderId, () => this.sendAgain(failed));
  }

  private async sendAgain(failed: VmiWork): Promise<void> {
    const customerId = await this.work.findCustomerId();
    const { localOrderId } = failed;
    // The application may be closed before the answer comes.
    await this.store.change((work) =>
      work.set(localOrderId, { ...findOpen(work, localOrderId)!, mayHaveArrived: true }),
    );
    let refused;
    try {
      refused = await orUnknown(this.work.submit(failed, customerId));
    } catch (error) {
      if (!(error instanceof OutcomeUnknown))
        await this.store.edit(localOrderId, { mayHaveArrived: failed.mayHaveArrived });
      throw error;
    }
    if (refused.length) {
      await this.store.edit(localOrderId, { mayHaveArrived: false, tools: refused });
      throw new Error('Some tools were refused');
    }
    await this.store.remove(localOrderId);
  }

  private async checkOpen(continued?: string): Promise<void> {
    await this.store.change((work) => findOpen(work, continued)).catch(orAnyway);
  }

  /** Undefined without a connection: then nothing has been sent yet. */
  private async findCustomerId(): Promise<unknown> {
    if (!this.work.isReady()) return undefined;
    return this.work.findCustomerId().catch((error) => {
      if (!mustWait(error)) throw error;
    });
  }

  private async queue(content: VmiOrderContent | ToolTransactionContent, continued?: string): Promise<void> {
    await this.keep(content, { state: 'queued' }, continued);
    // The connection may have returned before it was there to be sent.
    if (this.work.isReady()) this.events.publish('submitOfflineVmiOrders');
  }

  /** Puts work on the device, in place of what it continues. Returns what takes it away again. */
  private async keep(
    content: VmiOrderContent | ToolTransactionContent,
    state: Pick<VmiWork, 'state' | 'mayHaveArrived'>,
    continued?: string,
    localOrderId: string = crypto.randomUUID(),
  ) {
    const userId = this.generalData.getUser().Id;
    const localOrderDate = new Date().toISOString();
    const earlier = await this.store.change((work) => {
      const earlier = findOpen(work, continued);
      if (earlier) retire(work, earlier.localOrderId);
      work.set(localOrderId, { ...content, localOrderId, userId, localOrderDate, ...state });
      return earlier;
    });
    return ({ withContinued = false } = {}) =>
      this.store.change((work) => {
        work.delete(localOrderId);
        if (!withContinued || !earlier) return;
        // Its copy may have been deleted meanwhile: then it gets a new one.
        const isDraft = isOrder(earlier) && earlier.state === 'draft';
        work.set(earlier.localOrderId, isDraft ? { ...earlier, unsentSave: crypto.randomUUID() } : earlier);
      });
  }

  /** The order is placed: whatever happens to what it was made from must not look like a failure. */
  private async retire(continued?: string): Promise<void> {
    if (!continued) return;
    await this.store.change((work) => retire(work, continued)).catch(logFault);
    this.drafts.synchroniseLater();
  }

  // Drafts

  /**
   * Keeps an order as a draft, in place of the draft or failed order that it continues. Fails if the organisation
   * refuses it.
   */
  saveDraftOrder(order: VmiOrderContent, draftFlow: DraftFlow, continued?: string): Promise<ParsedVmiOrder> {
    return this.drafts.save(order, draftFlow, continued);
  }

  /** Brings the drafts on the device in line with the organisation's, and what it lacks to the organisation. */
  async retrieveVmiDraftOrders(): Promise<void> {
    if (!this.work.isReady()) return;
    await this.drafts.retrieve();
    this.drafts.synchroniseLater();
  }

  /** Fails, and keeps the draft, while its copy in the organisation can't be deleted. */
  deleteDraftOrder(localOrderId: string): Promise<void> {
    return this.drafts.delete(localOrderId);
  }
}

/** What an order continues, if anything. Ordering it twice must not happen by mistake. */
function findOpen(work: Map<string, VmiWork>, localOrderId?: string): VmiWork | undefined {
  if (!localOrderId) return undefined;
  const found = work.get(localOrderId);
  if (!found || found.state === 'retired') throw new DoneElsewhere();
  return found;
}

/** A device that can store nothing can order all the same. */
function orAnyway(error: unknown): undefined {
  if (error instanceof DoneElsewhere) throw error;
  return logFault(error);
}

/** Nothing tells whether an order has arrived: it may take some time to appear among the others. */
function orUnknown<Reply>(reply: Promise<Reply>): Promise<Reply> {
  return reply.catch((cause) => {
    throw isReplyLost(cause) ? new OutcomeUnknown({ cause }) : cause;
  });
}
