import { Injectable, inject } from '@angular/core';
import { logFault } from '../../services/backend-error';
import { isReplyLost } from '../../services/lost-reply';
import { Messages } from '../../services/messages';
import { Modals } from '../../services/modals';
import type { VmiTransactionSettings } from '../../services/vmi-cache';
import { DataAbstractionService } from './data-abstraction.service';
import { VmiDrafts } from '../stock-work/drafts';
import { isOrder } from '../stock-work/work-records';
import type { TransactionTool, VmiAccountFormData, VmiOrderType, VmiWork, WorkState } from '../stock-work/work-records';
import { WorkRequests, mustWait } from '../stock-work/work-requests';
import { VmiWorkStore } from '../stock-work/work-store';

/** The values of the form before an order that most orders share. */
export type SessionSettings = Pick<VmiAccountFormData, 'jobNumber' | 'poNumber' | 'employeeNumber' | 'notes'>;

/** Until the next try, where the device believes in a connection but no answer comes. */
const RETRY_PAUSE = 60_000;

/** Sends the work that waits on the device, and remembers what the user has entered until the application ends. */
@Injectable({ providedIn: 'root' })
export class VmiService {
  private readonly data = inject(DataAbstractionService);
  private readonly drafts = inject(VmiDrafts);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly requests = inject(WorkRequests);
  private readonly store = inject(VmiWorkStore);

  // The form before an order

  private readonly remembered = new Map<VmiOrderType, SessionSettings>();

  /** The values remembered for this kind of order, else the account's own; nothing without either. */
  async getTransactionSettingsForSession(type: VmiOrderType, accountId: string): Promise<SessionSettings | undefined> {
    const remembered = this.remembered.get(type);
    if (remembered) return remembered;
    const settings = await this.data.retrieveVmiTransactionSettings(accountId);
    if (!settings) return undefined;
    const { jobName, poNumber, employeeNumber, notes } = settings;
    return {
      jobNumber: jobName ?? '',
      poNumber: poNumber ?? '',
      employeeNumber: employeeNumber ?? '',
      notes: notes ?? '',
    };
  }

  /** For all accounts. */
  saveTransactionSettingsForSession(type: VmiOrderType, formData: VmiAccountFormData): void {
    const { jobNumber, poNumber, employeeNumber, notes } = formData;
    this.remembered.set(type, { jobNumber, poNumber, employeeNumber, notes });
  }

  /** The account's own values, for the next form of every kind: it no longer begins with what was entered last. */
  async saveDefaultSettings(settings: VmiTransactionSettings): Promise<void> {
    await this.data.saveVmiTransactionSettings(settings);
    this.remembered.clear();
  }

  // What waits on the device

  private isRunning = false;
  private isWanted = false;
  private retry?: ReturnType<typeof setTimeout>;

  /** Call it whenever something may be sent. One window sends at a time; a call meanwhile means once more. */
  async submitOfflineOrders(): Promise<void> {
    this.isWanted = true;
    if (this.isRunning) return;
    this.isRunning = true;
    try {
      while (this.isWanted) {
        this.isWanted = false;
        await navigator.locks.request('vmi-queue', () => this.run());
      }
    } finally {
      this.isRunning = false;
    }
  }

  private async run(): Promise<void> {
    clearTimeout(this.retry);
    if (!this.requests.isReady()) return;
    const failed = await this.store.findInterrupted();
    let isAnswered = true;
    try {
      for (let work; isAnswered && (work = await this.next());) {
        const outcome = await this.send(work);
        if (outcome === 'failed') failed.push(work);
        isAnswered = outcome !== 'waits';
      }
    } finally {
      this.tellOfFailures(failed);
    }
    if (isAnswered) await this.drafts.synchronise();
    else if (this.requests.isReady()) this.retry = setTimeout(() => void this.submitOfflineOrders(), RETRY_PAUSE);
  }

  /** The oldest that waits. */
  private async next(): Promise<VmiWork | undefined> {
    if (!this.requests.isReady()) return undefined;
    return this.store.change((work) =>
      [...work.values()]
        .filter(({ state }) => state === 'queued')
        .sort((a, b) => a.localOrderDate.localeCompare(b.localOrderDate))
        .at(0),
    );
  }

  private async send(work: VmiWork): Promise<'sent' | 'failed' | 'waits'> {
    const { localOrderId } = work;
    const changeTo = (state: WorkState, mayHaveArrived?: boolean) =>
      this.store.edit(localOrderId, { state, mayHaveArrived });
    let customerId: unknown;
    try {
      customerId = await this.requests.findCustomerId();
    } catch (error) {
      if (mustWait(error)) return 'waits';
      logFault(error);
      await changeTo('failed');
      return 'failed';
    }
    await changeTo('sending');
    // During a logout nothing is stored any more: then nothing may be sent either.
    if ((await this.store.get(localOrderId))?.state !== 'sending') return 'waits';
    let refused: TransactionTool[];
    try {
      refused = await this.requests.submit(work, customerId);
    } catch (error) {
      const isLost = isReplyLost(error);
      const waits = !isLost && mustWait(error);
      await changeTo(waits ? 'queued' : 'failed', isLost);
      return waits ? 'waits' : 'failed';
    }
    if (refused.length) await this.store.edit(localOrderId, { state: 'failed', tools: refused });
    else await this.store.remove(localOrderId);
    return refused.length ? 'failed' : 'sent';
  }

  private tellOfFailures(failed: VmiWork[]): void {
    const orders = failed.filter(isOrder).length;
    const tools = failed.length - orders;
    if (orders) this.tell(orders, orders > 1 ? 'VMI Orders have errors.' : 'VMI Order has errors.', 'failedOrders');
    if (tools)
      this.tell(tools, tools > 1 ? 'Tool Transactions have errors.' : 'Tool Transaction has errors.', 'failedTools');
  }

  private tell(count: number, problem: string, list: 'failedOrders' | 'failedTools'): void {
    const view = () => void this.modals.open('VmiOfflineOrdersPage', { list });
    void this.messages.toast({
      message: `${count} ${problem}`,
      duration: 5000,
      buttons: [{ text: 'View', handler: view }],
      cssClass: 'no-connection-toast',
    });
  }
}
