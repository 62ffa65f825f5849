/*
 * Shows an order that failed, with its products, and leaves resubmitting and deleting to the
 * nested actions component. The actions receive the store's current record, while the rest of the
 * page shows the order it was opened with. The account found by the order's number decides whether
 * editing and resubmitting are offered. Each time the page is entered it closes itself if the
 * order has left the failed ones.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { LabelInfoItemComponent } from '../../../components/rows/label-info-item.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { KeptOrder } from '../../stock-work/work-records';
import { VmiWorkStore } from '../../stock-work/work-store';
import { OrderInProgress } from '../order-in-progress';
import { OrderDetailsComponent } from '../verification/order-details.component';
import { VmiAccounts } from '../vmi-accounts';
import { FailedWorkActionsComponent } from './failed-work-actions.component';
import type { FailedWorkOutcome } from './failed-work-actions.component';

/** An order that the organisation did not take. */
@Component({
  selector: 'page-vmi-failed-order-details',
  imports: [
    BrowsingOfflineComponent,
    FailedWorkActionsComponent,
    HeaderNavComponent,
    IonContent,
    LabelInfoItemComponent,
    OrderDetailsComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let order = this.order();
    <header-nav><browsing-offline /></header-nav>
    <ion-content>
      <page-header [headerText]="'Purchase Order: ' + order.formData.poNumber" subheaderText="Failed Order" />
      <failed-work-actions [work]="work.current(order)" [canSubmit]="!!account()" (edit)="editFailedOrder()" />
      <vmi-order-details [products]="order.products" [account]="account()">
        <label-info-item more label="PO Number" [value]="order.formData.poNumber" />
      </vmi-order-details>
    </ion-content>
  `,
})
export class VmiFailedOrderDetailsPage {
  /**
   * Exists for the type checker only: it names the outcome the page closes with and creates no
   * property at run time.
   */
  declare readonly closesWith: FailedWorkOutcome;
  readonly order = input.required<KeptOrder>();

  private readonly accounts = inject(VmiAccounts);
  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack<FailedWorkOutcome>();
  protected readonly work = inject(VmiWorkStore);

  /**
   * When no account matches, canSubmit becomes false and Delete is the only action left.
   */
  protected readonly account = computed(() => this.accounts.withNumber(this.order().accountNumber));
  /**
   * Built on first reading and then reused until a signal it read changes, so pressing Edit twice
   * hands over the same object. Without an account it is undefined.
   */
  private readonly inProgress = computed(() => {
    const order = this.order();
    const account = this.account();
    return account && new OrderInProgress(order.type, account, this.accounts.permissionsOf(account), order);
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Failed Order Details');
    // Edited and kept as a draft, it is a failed order no longer.
    const { id } = this.order();
    // Runs on first entry and again on return from editing. The comparison is by id, because the
    // stored record need not be the object this page was given.
    if (!this.work.orders('failed').some((order) => order.id === id)) void this.stack.close();
  }

  protected editFailedOrder(): void {
    // The assertion leans on the template: the edit button shows only while there is an account,
    // which is also when inProgress has a value.
    void this.stack.open('VmiTransactionAccountInfoPage', { order: this.inProgress()! });
  }
}
