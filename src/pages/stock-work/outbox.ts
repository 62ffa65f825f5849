import { Injectable, inject } from '@angular/core';
import { isReplyLost, logFault } from '../../services/backend-error';
import { DeviceLocks } from '../../services/kept/device-locks';
import { Messages } from '../../services/messages';
import { Modals } from '../../services/navigation/modals';
import { LATEST_ARRIVAL, settlingTime } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { retire } from './draft-order';
import { VmiDrafts } from './drafts';
import { tracesOf } from './tool-outcome';
import type { Trace } from './tool-outcome';
import { ToolRegister } from './tool-register';
import { isOrder } from './work-records';
import type { TransactionTool, VmiWork, WorkContent } from './work-records';
import { WorkRequests, mustWait, wasTurnedAway } from './work-requests';
import { DoneElsewhere, VmiWorkStore, findOpen } from './work-store';

/**
 * What has become of work:
 * - sent: the organisation has it, but for the tools that it refused. Those are among the failed until the user has been
 *   told and `takeBack` is called.
 * - waits: it is kept, and goes by itself once it can. In doubt, it is first looked into whether it has arrived.
 * - refused: the organisation said no, to single tools or to all of it. Once the user has been told, `takeBack` puts
 *   everything back as it was before; until then it is among the failed, should the application be closed.
 * - unknown: no answer came, so it may have arrived. It is among the failed.
 */
export type Outcome =
  | { is: 'sent'; refused: TransactionTool[]; takeBack?: () => Promise<void> }
  | { is: 'waits'; isInDoubt?: boolean }
  | { is: 'refused'; refused: TransactionTool[]; error?: unknown; takeBack?: () => Promise<void> }
  | { is: 'unknown' };

/** Until the next try, where the device believes in a connection but no answer comes, or another window is at work. */
const RETRY_PAUSE = 60_000;

/**
 * Brings the user's work on managed stock and tools to the organisation, once: it is kept on the device before it is
 * sent, and stays there until its outcome is known.
 */
@Injectable({ providedIn: 'root' })
export class Outbox {
  private readonly drafts = inject(VmiDrafts);
  private readonly generalData = inject(GeneralDataService);
  private readonly locks = inject(DeviceLocks);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly register = inject(ToolRegister);
  private readonly requests = inject(WorkRequests);
  private readonly store = inject(VmiWorkStore);

  /**
   * Sends what the user has just entered, in place of the draft or failed work that it continues. Fails with
   * `DoneElsewhere` if that is done with already.
   */
  async submit(content: WorkContent, continued?: string): Promise<Outcome> {
    const work = {
      ...content,
      localOrderId: crypto.randomUUID(),
      userId: this.generalData.getUser().Id,
      localOrderDate: new Date().toISOString(),
      state: 'queued',
    } as VmiWork;
    const outcome = await this.alone(work.localOrderId, async (): Promise<Outcome> => {
      const kept = await this.keep(work, continued).catch(orAnyway);
      const outcome = await this.send(kept ?? work).catch(async (error) => {
        if (kept) await this.store.change((all) => about(kept).forEach((id) => all.delete(id)), { of: about(kept) });
        throw error;
      });
      if (!kept) return outcome.is === 'waits' ? { is: 'refused', refused: [] } : outcome;
      await this.settle(kept, outcome, { isNew: true }).catch(logFault);
      const isRefused = outcome.is === 'refused' || (outcome.is === 'sent' && outcome.refused.length);
      return isRefused ? { ...outcome, takeBack: this.whileOnScreen(kept) } : outcome;
    });
    this.goOnLater(outcome);
    return outcome;
  }

  /** Sends failed work as it is. */
  async resubmit({ localOrderId }: VmiWork): Promise<Outcome> {
    const outcome = await this.alone(localOrderId, async () => {
      const work = await this.store.get(localOrderId);
      if (work?.state !== 'failed') throw new DoneElsewhere();
      const outcome = await this.send(work);
      await this.settle(work, outcome, { isWatched: true }).catch(logFault);
      return outcome;
    });
    this.goOnLater(outcome);
    return outcome;
  }

  private goOnLater({ is }: Outcome): void {
    // The connection may have returned before it was there to be sent.
    if (is === 'waits' && this.requests.isReady()) this.sendAll().catch(logFault);
    if (is === 'sent' || is === 'unknown') this.drafts.synchroniseLater();
  }

  // What waits

  private running?: Promise<void>;
  private isWanted = false;
  private retry?: ReturnType<typeof setTimeout>;

  /** Call it whenever something may be sent. One window sends at a time; a call meanwhile means once more. */
  sendAll(): Promise<void> {
    this.isWanted = true;
    return (this.running ??= this.runWhileWanted());
  }

  private async runWhileWanted(): Promise<void> {
    try {
      while (this.isWanted) {
        this.isWanted = false;
        await this.locks.hold('vmi-queue', () => this.run());
      }
    } finally {
      this.running = undefined;
    }
  }

  private async run(): Promise<void> {
    clearTimeout(this.retry);
    await this.store.load();
    let isAnswered = true;
    try {
      for (const { localOrderId } of this.store.list('sending')) isAnswered &&= await this.resume(localOrderId);
      for (let next; isAnswered && this.requests.isReady() && (next = this.store.oldest('queued'));)
        isAnswered = await this.sendQueued(next.localOrderId);
    } finally {
      await this.tellOfFailures();
    }
    if (!this.requests.isReady()) return;
    if (isAnswered) await this.drafts.synchronise();
    // Another window may be closed before it has found out, or told, what became of its work.
    const isWithOthers = this.store.list('sending', 'failed').some((work) => work.state === 'sending' || work.isUntold);
    if (!isAnswered || isWithOthers) this.retry = setTimeout(() => this.sendAll().catch(logFault), RETRY_PAUSE);
  }

  /** False if it goes on waiting. */
  private sendQueued(localOrderId: string): Promise<boolean> {
    return this.alone(localOrderId, async () => {
      const work = await this.store.get(localOrderId);
      if (work?.state !== 'queued') return true;
      let outcome: Outcome;
      try {
        outcome = await this.send(isOrder(work) ? work : { ...work, toolCatalogId: null });
      } catch (error) {
        if (!(error instanceof DoneElsewhere)) throw error;
        await this.store.change((all) => fail(all, work, { isDoneElsewhere: true, isUntold: true }), {
          of: about(work),
        });
        return true;
      }
      await this.settle(work, outcome);
      return outcome.is !== 'waits';
    });
  }

  /** Goes on with what was on its way when the application was closed, unless another window still sends it. */
  private async resume(localOrderId: string): Promise<boolean> {
    const isDone = await this.locks.tryToHold(lockOf(localOrderId), async () => {
      const work = await this.store.get(localOrderId);
      if (work?.state !== 'sending') return true;
      const outcome = await this.findOut(work);
      await this.settle(work, outcome);
      return outcome.is !== 'waits' || !outcome.isInDoubt;
    });
    return isDone ?? true;
  }

  private async tellOfFailures(): Promise<void> {
    const untold: VmiWork[] = [];
    for (const work of this.store.list('failed').filter(({ isUntold }) => isUntold)) {
      const isOnScreen = !(await this.locks.tryToHold(lockOf(work.localOrderId), () => Promise.resolve(true)));
      if (!isOnScreen) untold.push(work);
    }
    if (!untold.length) return;
    const orders = untold.filter(isOrder).length;
    const tools = untold.length - orders;
    if (orders)
      await this.tell(orders, orders > 1 ? 'VMI Orders have errors.' : 'VMI Order has errors.', 'failedOrders');
    if (tools)
      await this.tell(
        tools,
        tools > 1 ? 'Tool Transactions have errors.' : 'Tool Transaction has errors.',
        'failedTools',
      );
    const markTold = (all: Map<string, VmiWork>) => {
      for (const { localOrderId } of untold) {
        const work = all.get(localOrderId);
        // The user may have sent or saved it again meanwhile.
        if (work?.state === 'failed') fail(all, work, { isUntold: undefined, mayHaveArrived: work.mayHaveArrived });
      }
    };
    await this.store.change(markTold, { of: untold.flatMap(about) });
  }

  private async tell(count: number, problem: string, list: 'failedOrders' | 'failedTools'): Promise<void> {
    const view = () => void this.modals.open('VmiOfflineOrdersPage', { list });
    await this.messages.toast({
      message: `${count} ${problem}`,
      duration: 5000,
      buttons: [{ text: 'View', handler: view }],
      cssClass: 'no-connection-toast',
    });
  }

  // One piece of work

  /** Another window that shows the same waits, and finds it done. */
  private alone<Result>(localOrderId: string, work: () => Promise<Result>): Promise<Result> {
    return this.locks.hold(lockOf(localOrderId), work);
  }

  /** Changes nothing that is kept but the mark that it is on its way. */
  private async send(work: VmiWork): Promise<Outcome> {
    if (!this.requests.isReadyFor(work)) return { is: 'waits' };
    let customerId: unknown;
    try {
      customerId = await this.requests.findCustomerId();
      await this.checkCopy(work);
    } catch (error) {
      if (error instanceof DoneElsewhere) throw error;
      return mustWait(error) ? { is: 'waits' } : refusal(error);
    }
    // The application may be closed before the answer comes.
    const sentAt = Date.now();
    await this.store.edit(work.localOrderId, { state: 'sending', sentAt }).catch(logFault);
    // During a logout nothing is stored any more, and another user may have signed in: then nothing may be sent either.
    const kept = await this.store.get(work.localOrderId).catch(logFault);
    if ((kept && kept.state !== 'sending') || !this.requests.isReadyFor(work)) return { is: 'waits' };
    try {
      const refused = await this.requests.submit(work, customerId);
      const isNothingTaken = !isOrder(work) && refused.length === work.tools.length;
      return { is: isNothingTaken ? 'refused' : 'sent', refused };
    } catch (error) {
      if (wasTurnedAway(error)) return { is: 'waits' };
      if (!isReplyLost(error)) return refusal(error);
      return this.findOut({ ...work, sentAt });
    }
  }

  /** A draft that was submitted on another device has no copy any more. */
  private async checkCopy(work: VmiWork): Promise<void> {
    const draft = work.replaces && (await this.store.get(work.replaces.localOrderId));
    if (!draft || !isOrder(draft) || !draft.salesforceId) return;
    const copies = await this.requests.getDraftOrders();
    this.requests.requireLogin(work);
    if (!copies.some(({ id }) => id === draft.salesforceId)) throw new DoneElsewhere();
  }

  /**
   * What became of work whose answer was lost. Of an order nobody can tell, but when the user looks for it, it must not
   * be on its way any more. Tools show whether it was this transaction that moved them.
   */
  private async findOut(work: VmiWork): Promise<Outcome> {
    const lostAt = performance.now();
    if (isOrder(work)) {
      await new Promise((arrived) => setTimeout(arrived, LATEST_ARRIVAL));
      return { is: 'unknown' };
    }
    const { FirstName, LastName } = this.generalData.getUser();
    let hasArrived = false;
    for (;;) {
      await settlingTime();
      if (!this.requests.isReadyFor(work)) return { is: 'waits', isInDoubt: true };
      const isCertain = performance.now() >= lostAt + LATEST_ARRIVAL;
      let traces: Trace[] | undefined;
      try {
        traces = await tracesOf(this.register, work, `${FirstName ?? ''} ${LastName ?? ''}`);
      } catch (error) {
        logFault(error);
        // Who may not look any more never finds out, and all later work would wait for it.
        if (!mustWait(error) && this.requests.isReadyFor(work)) return { is: 'unknown' };
      }
      // What another user's login sees tells nothing.
      if (!traces || !this.requests.isReadyFor(work)) {
        if (isCertain) return { is: 'waits', isInDoubt: true };
        continue;
      }
      // Tools are looked up one by one: it may have arrived between two of them, so what was not moved is looked at again.
      if (!hasArrived && traces.includes('moved')) {
        hasArrived = true;
        if (traces.some((trace) => trace !== 'moved')) continue;
      }
      if (traces.includes('unclear') && (hasArrived || isCertain)) return { is: 'unknown' };
      const refused = work.tools
        .map((tool, at) => ({ tool, trace: traces[at] }))
        .filter(({ trace }) => trace !== 'moved')
        .map(({ tool, trace }) => (typeof trace === 'object' ? { ...tool, ...trace } : tool));
      if (refused.length < work.tools.length) return { is: 'sent', refused };
      if (!isCertain) continue;
      const isUntouched = traces.every((trace) => trace === 'untouched');
      return isUntouched ? { is: 'waits' } : { is: 'refused', refused };
    }
  }

  // How its outcome is kept

  /** Puts work on the device, in place of what it continues. */
  private keep(work: VmiWork, continued?: string): Promise<VmiWork> {
    const replace = (all: Map<string, VmiWork>) => {
      const earlier = continued ? findOpen(all, continued) : undefined;
      if (earlier) all.set(earlier.localOrderId, { ...earlier, state: 'replaced' });
      const replaces = earlier && { localOrderId: earlier.localOrderId, state: earlier.state };
      const kept = { ...work, replaces };
      all.set(work.localOrderId, kept);
      return kept;
    };
    return this.store.change(replace, { of: [work.localOrderId, ...(continued ? [continued] : [])] });
  }

  /** Nobody else tells of the refusal, or sends it, before this window takes it back or is closed. */
  private whileOnScreen(work: VmiWork): () => Promise<void> {
    let letGo: () => void;
    const isRead = new Promise<void>((resolve) => (letGo = resolve));
    this.alone(work.localOrderId, () => isRead).catch(logFault);
    return () => this.takeBack(work).finally(letGo);
  }

  private async takeBack({ localOrderId, replaces }: VmiWork): Promise<void> {
    const putBack = (all: Map<string, VmiWork>) => {
      all.delete(localOrderId);
      const earlier = replaces && all.get(replaces.localOrderId);
      if (earlier?.state === 'replaced') all.set(earlier.localOrderId, { ...earlier, state: replaces!.state });
    };
    await this.store.change(putBack, { of: about({ localOrderId, replaces }) }).catch(logFault);
  }

  /** `isNew` work is still on the user's screen, and other work `isWatched` while it is sent again. */
  private async settle(work: VmiWork, outcome: Outcome, { isNew = false, isWatched = false } = {}): Promise<void> {
    const isUntold = !isNew && !isWatched;
    const settled = (all: Map<string, VmiWork>) => {
      if (!all.has(work.localOrderId)) return;
      if (outcome.is === 'unknown') fail(all, work, { mayHaveArrived: true, isUntold });
      else if (outcome.is === 'waits') {
        if (!outcome.isInDoubt) all.set(work.localOrderId, { ...work, state: 'queued', mayHaveArrived: undefined });
      } else if (outcome.is === 'refused' && isNew)
        all.set(work.localOrderId, { ...work, state: 'failed', isUntold: true });
      else if (outcome.is === 'refused' || outcome.refused.length)
        fail(all, work, { isUntold: !isWatched, ...(outcome.refused.length && { tools: outcome.refused }) });
      else {
        all.delete(work.localOrderId);
        if (work.replaces) retire(all, work.replaces.localOrderId);
      }
    };
    await this.store.change(settled, { of: about(work), isFinal: true });
  }
}

const lockOf = (localOrderId: string) => `vmi-work ${localOrderId}`;

/** The records that its outcome changes. */
const about = ({ localOrderId, replaces }: Pick<VmiWork, 'localOrderId' | 'replaces'>) => [
  localOrderId,
  ...(replaces ? [replaces.localOrderId] : []),
];

function refusal(error: unknown): Outcome {
  logFault(error);
  return { is: 'refused', refused: [], error };
}

/** What it was made from is done with: the user mends this one. */
function fail(
  all: Map<string, VmiWork>,
  work: VmiWork,
  changes: Partial<VmiWork> & { tools?: TransactionTool[] },
): void {
  const failed = { ...work, state: 'failed', replaces: undefined, mayHaveArrived: false, ...changes } as VmiWork;
  all.set(work.localOrderId, failed);
  if (work.replaces) retire(all, work.replaces.localOrderId);
}

/** A device that can store nothing can order all the same. */
function orAnyway(error: unknown): undefined {
  if (error instanceof DoneElsewhere) throw error;
  return logFault(error);
}
