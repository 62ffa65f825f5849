/*
 * Lists one kind of VMI work kept on the device, chosen by the `list` input, grouped under the
 * titles of the order and tool transaction kinds. Entering the page reads the work store; for
 * drafts it then asks for those saved elsewhere, and a failure there leaves the stored rows in
 * place. Everything shown is derived: `list` picks the states, the states pick the orders or
 * transactions, and these become rows. Each row carries its own handlers, or false where the
 * action isn't offered.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { logFault } from '../../../services/backend-error';
import { DeviceUtil } from '../../../services/device-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { VmiDrafts } from '../../stock-work/drafts';
import { toolTransactionKinds } from '../../stock-work/tool-transaction-kinds';
import type { KeptList, WayOn } from '../../stock-work/way-on';
import type { DraftFlow, KeptOrder, KeptTransaction, VmiOrderType, VmiWork } from '../../stock-work/work-records';
import type { WorkState } from '../../stock-work/work-states';
import { VmiWorkStore } from '../../stock-work/work-store';
import { OrderInProgress } from '../order-in-progress';
import { VmiAccounts, accountText } from '../vmi-accounts';

/** What the lists hold, and what the page says of each. */
const lists = {
  offlineOrders: {
    states: ['queued', 'sending'],
    header: 'Offline Orders',
    hint: 'Once an internet connection is available, offline orders will be submitted automatically.',
    none: 'You currently have no offline orders.',
  },
  offlineTools: {
    states: ['queued', 'sending'],
    header: 'Offline Tool Transactions',
    hint: 'Once an internet connection is available, offline tool transactions will be submitted automatically.',
    none: 'You currently have no offline tool transactions.',
  },
  failedOrders: {
    states: ['failed'],
    header: 'Failed Orders',
    hint: 'The following orders were unable to be processed due to errors.',
    none: 'You currently have no failed orders.',
  },
  failedTools: {
    states: ['failed'],
    header: 'Failed Tool Transactions',
    hint: 'The following tool transactions were unable to be processed due to errors.',
    none: 'You currently have no failed tool transactions.',
  },
  drafts: {
    states: ['draft'],
    header: 'Draft Orders',
    hint: 'The following orders have been saved as drafts.',
    none: 'You currently have no draft orders.',
  },
} satisfies Record<KeptList, { states: WorkState[]; header: string; hint: string; none: string }>;

/**
 * The order of the keys is the order of the sections on the page, and the `Record` type makes a
 * new order type without a title fail to compile.
 */
const orderSections: Record<VmiOrderType, string> = {
  replenishment: 'Replenishment',
  scaninout: 'Scan In / Scan Out',
  cyclecount: 'Cycle Count',
};

/**
 * The same icons as for the two choices in `VmiOrderMethodSelectPage`.
 */
const flowIcons: Record<DraftFlow, string> = { Scan: 'zuv-barcode', Browse: 'zuv-list' };

/**
 * The first flag that is set wins: work that may have arrived and was also changed elsewhere reads
 * only "May have arrived". Without any flag the result is falsy, which `Row.doubt` allows.
 */
const doubtOf = ({ mayHaveArrived, isDoneElsewhere, isChangedElsewhere }: VmiWork) =>
  (mayHaveArrived && 'May have arrived') ||
  (isDoneElsewhere && 'Submitted or deleted elsewhere') ||
  (isChangedElsewhere && 'Also changed elsewhere');

/**
 * The common shape for orders and tool transactions. The `false` in the optional types lets a row
 * be written with `condition && value`.
 */
interface Row {
  id: string;
  /**
   * Set for orders only.
   */
  name?: string;
  account: string;
  count: number;
  icon?: string | false;
  /** Why it may be done with already. */
  doubt?: string | false;
  /**
   * True for a draft of the Browse flow while offline, one of the cases in which `wayTo` gives no
   * way to open it.
   */
  needsCatalog?: boolean;
  open: false | (() => unknown);
  /**
   * Offered for drafts only, and only while online.
   */
  remove?: false | (() => unknown);
}

/** The user's work that is kept on the device: what waits for a connection, what has failed, or the drafts. */
@Component({
  selector: 'page-vmi-offline-orders',
  imports: [
    BrowsingOfflineComponent,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    LoadFailedComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './vmi-offline-orders.page.html',
  styleUrl: './vmi-offline-orders.page.scss',
})
export class VmiOfflineOrdersPage {
  /**
   * Type information only: `declare` creates no field at run time.
   */
  declare readonly closesWith: WayOn;
  readonly list = input.required<KeptList>();

  private readonly accounts = inject(VmiAccounts);
  private readonly drafts = inject(VmiDrafts);
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();
  private readonly work = inject(VmiWorkStore);

  protected readonly isOnline = this.device.isOnline;
  protected readonly isLoaded = this.work.isLoaded;
  /**
   * Set when the work store itself can't be read.
   */
  protected readonly failure = signal<unknown>(undefined);

  /** Drafts may have been saved on other devices: without the organisation's answer this isn't all. */
  protected readonly hasCopies = signal(false);
  /**
   * Kept apart from `failure`, because the store has been read by then and its drafts are still in
   * `sections`.
   */
  protected readonly copiesFailure = signal<unknown>(undefined);

  protected readonly texts = computed(() => lists[this.list()]);
  /**
   * Relies on the spelling of the keys in `lists`: a new list of tool transactions has to end in
   * "Tools", or it is read as one of orders.
   */
  private readonly isOfTools = computed(() => this.list().endsWith('Tools'));
  /**
   * Either this or `transactions` is always empty, so the code below can join the two without
   * asking which list is shown.
   */
  private readonly orders = computed(() => (this.isOfTools() ? [] : this.work.orders(...this.texts().states)));
  private readonly transactions = computed(() =>
    this.isOfTools() ? this.work.toolTransactions(...this.texts().states) : [],
  );
  /**
   * Kinds without rows drop out. With one replenishment and two cycle counts queued, this gives
   * "Replenishment" with one row, then "Cycle Count" with two, and no tool sections.
   */
  protected readonly sections = computed(() =>
    [
      ...Object.entries(orderSections).map(([type, title]) => ({
        title,
        rows: this.orders()
          .filter((order) => order.type === type)
          .map((order) => this.orderRow(order)),
      })),
      ...Object.entries(toolTransactionKinds).map(([type, { name: title }]) => ({
        title,
        rows: this.transactions()
          .filter((transaction) => transaction.type === type)
          .map((transaction) => this.transactionRow(transaction)),
      })),
    ].filter(({ rows }) => rows.length),
  );
  protected readonly count = computed(() => this.orders().length + this.transactions().length);
  /** "0 items" is nothing to say of drafts that may be elsewhere. */
  protected readonly isCounted = computed(() => this.isLoaded() && (this.count() > 0 || this.hasCopies()));
  protected readonly countText = computed(() => `(${this.count()} ${this.count() === 1 ? 'item' : 'items'})`);

  /**
   * Ionic calls this on each entry, also on the way back from a page opened on top, so the list is
   * read again after something was done there.
   */
  ionViewWillEnter(): void {
    void this.load();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', `VMI ${this.texts().header}`);
  }

  /**
   * Errors end in the two failure signals, so callers may drop the promise. When the store fails,
   * the drafts from elsewhere aren't asked for.
   */
  protected async load(): Promise<void> {
    this.failure.set(undefined);
    try {
      await this.work.load();
    } catch (error) {
      logFault(error);
      this.failure.set(error);
      return;
    }
    // The other lists have nothing to wait for, so they count as complete at once and may say "(0
    // items)".
    if (this.list() === 'drafts') await this.loadCopies();
    else this.hasCopies.set(true);
  }

  /**
   * Both signals are reset first, so a repeated call shows no old failure, and an empty list isn't
   * counted until the answer is there.
   */
  protected async loadCopies(): Promise<void> {
    this.hasCopies.set(false);
    this.copiesFailure.set(undefined);
    try {
      // The result isn't used here: the rows come from the work store alone, through `orders`.
      await this.drafts.retrieve();
      this.hasCopies.set(true);
    } catch (error) {
      logFault(error);
      this.copiesFailure.set(error);
    }
  }

  // The rows

  private orderRow(order: KeptOrder): Row {
    // What a row offers is decided here, when it is built, and not at the tap.
    const { state, draftFlow } = order;
    const isDraft = state === 'draft';
    const needsCatalog = isDraft && draftFlow === 'Browse' && !this.isOnline();
    return {
      id: order.id,
      name: `PO: ${order.formData.poNumber}`,
      account: accountText(this.accounts.withNumber(order.accountNumber)),
      count: order.products.length,
      icon: isDraft && draftFlow && flowIcons[draftFlow],
      doubt: doubtOf(order),
      needsCatalog,
      open: this.wayTo(order),
      remove: isDraft && this.isOnline() && (() => this.deleteOrder(order)),
    };
  }

  /**
   * Transactions know their account by id, orders by number. Only a failed one can be opened, and
   * none can be removed here.
   */
  private transactionRow(transaction: KeptTransaction): Row {
    return {
      id: transaction.id,
      account: accountText(this.accounts.withId(transaction.accountId)),
      count: transaction.tools.length,
      doubt: doubtOf(transaction),
      open: transaction.state === 'failed' && (() => this.openTransactionDetail(transaction)),
    };
  }

  /** Where a tap on the order leads, if anywhere. */
  private wayTo(order: KeptOrder): Row['open'] {
    if (order.state === 'failed') return () => this.openFailedOrder(order);
    // What is queued or being sent can't be opened.
    if (order.state !== 'draft') return false;
    const account = this.accounts.withNumber(order.accountNumber);
    // A draft without a flow goes to the scan page too, as only "Browse" is asked for.
    const page = order.draftFlow === 'Browse' ? 'VmiPlaceOrderPage' : 'VmiPlaceOrderScanPage';
    const needsConnection = order.draftFlow === 'Browse';
    // An unknown account closes the way in both flows, a missing connection only in the Browse
    // flow.
    if (!account || (needsConnection && !this.isOnline())) return false;
    // Built at the tap, so each opening starts with a new object that isn't marked as submitted.
    // Passing the order as `kept` is what lets a later save go on with this draft.
    const inProgress = () => new OrderInProgress(order.type, account, this.accounts.permissionsOf(account), order);
    return () => this.stack.open(page, { order: inProgress() });
  }

  private async openFailedOrder(order: KeptOrder): Promise<void> {
    // The outcome is put into the sentence as it is, so it has to read well after "was". Without
    // one there is nothing to tell.
    const outcome = await this.stack.open('VmiFailedOrderDetailsPage', { order });
    if (outcome) this.confirm(`Order with PO ${order.formData.poNumber} was ${outcome}.`);
  }

  /**
   * Works like `openFailedOrder`, but names the transaction by kind and account, as it has no PO
   * number to show.
   */
  private async openTransactionDetail(transaction: KeptTransaction): Promise<void> {
    const outcome = await this.stack.open('VmiFailedTransactionDetailsPage', { transaction });
    const kind = toolTransactionKinds[transaction.type].name;
    const account = accountText(this.accounts.withId(transaction.accountId));
    if (outcome) this.confirm(`${kind} for ${account} was ${outcome}.`);
  }

  /**
   * Asks first, and a "no" ends it without a message. The toast comes only after the deletion went
   * through; a failure ends in an alert instead.
   */
  private async deleteOrder({ id, formData }: KeptOrder): Promise<void> {
    if (!(await this.messages.confirm({ header: 'Delete Draft Order?' }))) return;
    try {
      await this.messages.whileLoading('Deleting draft order…', () => this.drafts.delete(id));
    } catch {
      await this.messages.alert({ message: 'The draft order could not be deleted. Please try again.' });
      return;
    }
    this.confirm(`${formData.poNumber} has been deleted.`);
  }

  /**
   * Not awaited, so the callers are done while the toast still stands for its five seconds.
   */
  private confirm(message: string): void {
    void this.messages.toast({ message, duration: 5000, buttons: ['OK'] });
  }
}
