import { inject, signal } from '@angular/core';
import { DeviceUtil } from '../../services/device-util';
import { Messages } from '../../services/messages';
import { injectPageStack } from '../../services/navigation/page-stack';
import { doubtAbout } from '../stock-work/doubts';
import { VmiDrafts } from '../stock-work/drafts';
import type { DraftFlow, VmiOrderLine } from '../stock-work/work-records';
import { DoneElsewhere } from '../stock-work/work-store';
import type { OrderInProgress } from './order-in-progress';

/**
 * Keeps the order of a page as a draft, and asks about that before the page is left. Create it while the page is
 * created.
 */
export class OrderKeeping {
  private readonly drafts = inject(VmiDrafts);
  private readonly device = inject(DeviceUtil);
  private readonly messages = inject(Messages);

  /** Something has changed since the last save. The page sets it. */
  readonly isDirty = signal(false);
  readonly isSaved = signal(false);

  constructor(
    private readonly order: () => OrderInProgress,
    private readonly lines: () => readonly VmiOrderLine[],
    private readonly flow: DraftFlow,
    /** False when something typed can't be kept; the user has been told. */
    private readonly isReady: () => Promise<boolean> = () => Promise.resolve(true),
  ) {
    injectPageStack().askBeforeLeaving(
      () => this.isUnsaved(),
      () => this.offerToSave(),
    );
  }

  /** False when it could not be saved; the user has been told. */
  async save(): Promise<boolean> {
    if (!(await this.isReady())) return false;
    const order = this.order();
    const { kept } = order;
    const before = kept();
    try {
      const draft = await this.messages.whileLoading('Saving order…', () =>
        this.drafts.save(order.content(this.lines()), this.flow, before),
      );
      kept.set(draft);
      this.isSaved.set(true);
      this.isDirty.set(false);
    } catch (error) {
      const isDone = error instanceof DoneElsewhere;
      if (isDone) kept.set(undefined); // from here on it is an order of its own
      const message = isDone
        ? `${error.message} If you want to keep it as another draft, save it again.`
        : 'Your order could not be saved. Please try again.';
      await this.messages.alert({ message });
      return false;
    }
    const isUpdate = before?.id === kept()!.id;
    const message = isUpdate ? 'Draft Order has been updated.' : 'Order has been saved as a Draft Order.';
    const doubt = doubtAbout(kept()!);
    const isTold = before && doubtAbout(before) === doubt;
    if (doubt && !isTold) await this.messages.alert({ header: message, message: doubt });
    else void this.messages.toast({ message, buttons: ['OK'] });
    return true;
  }

  private isUnsaved(): boolean {
    const isSaved = !this.isDirty() && (this.isSaved() || !this.device.isOnline());
    return !isSaved && !this.order().isSubmitted;
  }

  private async offerToSave(): Promise<boolean> {
    const alert = await this.messages.alert({
      header: 'Save Order?',
      message: 'Would you like to save your changes to this order?',
      buttons: [
        { text: 'No', role: 'leave' },
        { text: 'Save Draft', role: 'save' },
      ],
    });
    const { role } = await alert.onDidDismiss();
    return role === 'leave' || (role === 'save' && this.save());
  }
}
