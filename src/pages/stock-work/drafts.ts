import { Injectable, inject } from '@angular/core';
import { StringUtil } from '../../models/string-util';
import { isReplyLost, logFault } from '../../services/backend-error';
import { DeviceLocks } from '../../services/kept/device-locks';
import { LATEST_ARRIVAL } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { contentOf, createDraftOrder, takeInCopies } from './draft-order';
import { isOrder } from './work-records';
import type { DraftFlow, ParsedVmiOrder, VmiOrderContent, VmiWork } from './work-records';
import { WorkRequests, wasTurnedAway } from './work-requests';
import { VmiWorkStore, findOpen } from './work-store';

/** Keeps drafts on the device, and a copy of each in the organisation for the user's other devices. */
@Injectable({ providedIn: 'root' })
export class VmiDrafts {
  private readonly generalData = inject(GeneralDataService);
  private readonly locks = inject(DeviceLocks);
  private readonly requests = inject(WorkRequests);
  private readonly store = inject(VmiWorkStore);

  /**
   * In place of what it continues. Fails, and keeps that, if the organisation refuses it; without its answer the draft
   * is on the device alone until there is a connection. Fails with `DoneElsewhere` if what it continues is done with.
   */
  async save(order: VmiOrderContent, draftFlow: DraftFlow, continued?: string): Promise<ParsedVmiOrder> {
    const localOrderId = continued ?? crypto.randomUUID();
    const unsentSave = crypto.randomUUID();
    const { earlier, isInDoubt } = await this.store.change((work) => {
      const earlier = continued ? findOpen(work, continued) : undefined;
      const { salesforceId, sentAs } = orderIn(work, localOrderId) ?? {};
      work.set(localOrderId, {
        ...order,
        ...{ localOrderId, draftFlow, salesforceId, sentAs, unsentSave },
        userId: this.userId,
        state: 'draft',
        localOrderDate: new Date().toISOString(),
      });
      return { earlier, isInDoubt: !!sentAs && !salesforceId };
    });
    // Whether there is a copy takes time to find out: the draft is safe meanwhile.
    if (isInDoubt) this.synchroniseLater();
    else if (this.requests.isReady()) {
      await this.inTurn(() => this.sendCopy(localOrderId)).catch(async (error) => {
        if (isUnanswered(error)) return this.synchroniseLater();
        await this.store.change((work) => {
          if (orderIn(work, localOrderId)?.unsentSave !== unsentSave) return; // saved again meanwhile
          if (earlier) work.set(localOrderId, earlier);
          else work.delete(localOrderId);
        });
        throw error;
      });
    }
    return (await this.find(localOrderId))!;
  }

  /** Takes in what the user has done with drafts on other devices, and sends what the organisation lacks. */
  async retrieve(): Promise<void> {
    if (!this.requests.isReady()) return;
    await this.inTurn(() => this.readCopies());
    this.synchroniseLater();
  }

  /** Sends what the organisation doesn't have yet. Gives up at the first request without an answer. */
  async synchronise(): Promise<void> {
    await this.store.load();
    for (const { localOrderId, state, unsentSave } of this.store.orders('draft', 'retired')) {
      if (state === 'draft' && !unsentSave) continue;
      const send = () => (state === 'draft' ? this.sendCopy(localOrderId) : this.deleteWithCopy(localOrderId));
      if (!this.requests.isReady()) return;
      try {
        await this.inTurn(send);
      } catch (error) {
        if (isUnanswered(error)) return;
        logFault(error);
      }
    }
  }

  synchroniseLater(): void {
    this.synchronise().catch(logFault);
  }

  /** Fails, and keeps the draft, while its copy can't be deleted. */
  delete(localOrderId: string): Promise<void> {
    return this.inTurn(() => this.deleteWithCopy(localOrderId));
  }

  /** Requests about drafts go one at a time, in all windows: each begins with what the last one has left. */
  private async inTurn(work: () => Promise<void>): Promise<void> {
    await this.locks.hold('vmi-drafts', work);
  }

  private async readCopies(): Promise<void> {
    const { userId } = this;
    const copies = await this.requests.getDraftOrders();
    this.requests.requireLogin({ userId });
    await this.store.change((work) => takeInCopies(work, copies, userId));
  }

  private async sendCopy(localOrderId: string): Promise<void> {
    await this.settle(localOrderId);
    const draft = await this.find(localOrderId);
    if (draft?.state !== 'draft' || !draft.unsentSave) return;
    const sentNow = () => ({ sentAs: { content: contentOf(draft), at: Date.now() } });
    if (!draft.salesforceId) await this.edit(localOrderId, sentNow);
    this.requests.requireLogin(draft);
    try {
      const salesforceId = await this.requests.saveDraftOrder(createDraftOrder(draft, this.placeOf(draft)));
      await this.edit(localOrderId, ({ unsentSave }) => ({
        salesforceId,
        sentAs: undefined,
        unsentSave: unsentSave === draft.unsentSave ? undefined : unsentSave,
      }));
    } catch (error) {
      if (isReplyLost(error)) {
        if (!draft.salesforceId) await this.edit(localOrderId, sentNow);
        throw error;
      }
      await this.edit(localOrderId, () => ({ sentAs: undefined }));
      // Its copy may have been deleted on another device: then it gets a new one.
      if (draft.salesforceId) await this.readCopies();
      if (!draft.salesforceId || (await this.find(localOrderId))?.salesforceId) throw error;
      await this.sendCopy(localOrderId);
    }
  }

  private async deleteWithCopy(localOrderId: string): Promise<void> {
    await this.settle(localOrderId);
    const draft = await this.find(localOrderId);
    if (!draft) return;
    this.requests.requireLogin(draft);
    const id = draft.salesforceId;
    if (id) {
      await this.requests.deleteDraftOrder(id).catch(async (error) => {
        if (isReplyLost(error) || (await this.requests.getDraftOrders()).some((copy) => copy.id === id)) throw error;
      });
    }
    await this.store.remove(localOrderId);
  }

  /** Finds out whether there is a copy after all, where the answer to the first one was lost. */
  private async settle(localOrderId: string): Promise<void> {
    const order = await this.find(localOrderId);
    if (!order?.sentAs || order.salesforceId) return;
    // The device's clock may have been set back since.
    const left = Math.min(order.sentAs.at + LATEST_ARRIVAL - Date.now(), LATEST_ARRIVAL);
    await new Promise((arrived) => setTimeout(arrived, left));
    this.requests.requireLogin(order);
    await this.readCopies();
    await this.edit(localOrderId, () => ({ sentAs: undefined }));
  }

  private placeOf({ accountNumber }: ParsedVmiOrder) {
    const accounts = this.generalData.getPermissibleVmiAccounts();
    const account = accounts.find((each) => StringUtil.lowercaseEquals(each.PC_Account_Number__c, accountNumber));
    return {
      locationNumber: this.generalData.getActiveProfitCenter().PC_Location_Number__c,
      customerId: account?.Customer__r?.ZUV_Customer_ID__c,
    };
  }

  private async find(localOrderId: string): Promise<ParsedVmiOrder | undefined> {
    const found = await this.store.get(localOrderId);
    return found && isOrder(found) ? found : undefined;
  }

  /** What is gone meanwhile stays gone. */
  private async edit(localOrderId: string, changes: (order: ParsedVmiOrder) => Partial<ParsedVmiOrder>): Promise<void> {
    await this.store.change(
      (work) => {
        const order = orderIn(work, localOrderId);
        if (order) work.set(localOrderId, { ...order, ...changes(order) });
      },
      { of: [localOrderId] },
    );
  }

  private get userId(): string {
    return this.generalData.getUser().Id;
  }
}

const isUnanswered = (error: unknown) => isReplyLost(error) || wasTurnedAway(error);

function orderIn(work: Map<string, VmiWork>, localOrderId: string): ParsedVmiOrder | undefined {
  const found = work.get(localOrderId);
  return found && isOrder(found) ? found : undefined;
}
