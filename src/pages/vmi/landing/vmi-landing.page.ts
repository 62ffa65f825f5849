/*
 * Builds the menu for one account's managed stock and opens the page behind each entry. The counts
 * in the labels come from the work store, which is loaded anew on each entry, followed by the
 * drafts. Some pages close with a way on, and follow() turns that into the opening of the next
 * list, which can itself lead further.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { MenuComponent } from '../../../components/menu/menu.component';
import type { MenuButtonConfig } from '../../../components/menu/menu.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { VmiAccount } from '../../../models/vmi-account';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { VmiDrafts } from '../../stock-work/drafts';
import type { KeptList, WayOn } from '../../stock-work/way-on';
import { VmiWorkStore } from '../../stock-work/work-store';
import { orderTypesFor } from '../order-in-progress';

/** What can be done with an account's managed stock, and what of it still waits. */
@Component({
  selector: 'page-vmi-landing',
  imports: [BrowsingOfflineComponent, HeaderNavComponent, IonContent, MenuComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav><browsing-offline /></header-nav>
    <ion-content>
      <page-header headerText="Vendor Managed Inventory" />
      <vmi-menu [buttons]="buttons()" />
    </ion-content>
  `,
})
export class VmiLandingPage {
  readonly account = input.required<AccountSummary>();
  /**
   * May be absent. The catalogue and reports pages receive it as it is, undefined included.
   */
  readonly vmiAccount = input<VmiAccount>();

  private readonly drafts = inject(VmiDrafts);
  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();
  private readonly work = inject(VmiWorkStore);

  protected readonly buttons = computed<MenuButtonConfig[]>(() => {
    const vmiAccount = this.vmiAccount();
    // Adds the number only when there is something to count: three drafts give 'Draft Orders (3)',
    // none gives plain 'Draft Orders'.
    const counted = (label: string, { length }: readonly unknown[]) => (length ? `${label} (${length})` : label);
    // Kept apart from the list because it is included only if orderTypesFor() yields at least one
    // type for this account.
    const order: MenuButtonConfig = {
      label: 'Place New Order',
      icon: 'zuv-place-order',
      isOfflineEnabled: true,
      // The assertion on vmiAccount relies on that same condition, since without an order type the
      // entry is not in the menu.
      destination: () =>
        this.follow(this.stack.open('VmiPlaceOrderMenuPage', { account: this.account(), vmiAccount: vmiAccount! })),
    };
    return [
      {
        label: 'VMI Product Catalog',
        icon: 'zuv-list',
        destination: () => this.stack.open('VmiProductCatalogPage', { account: this.account(), vmiAccount }),
      },
      ...(orderTypesFor(vmiAccount).length ? [order] : []),
      {
        label: counted('Draft Orders', this.work.orders('draft')),
        icon: 'zuv-edit',
        isOfflineEnabled: true,
        // Goes through show(), so that whatever the list closes with is followed as well.
        destination: () => this.show('drafts'),
      },
      {
        label: 'VMI Order History (Replenishment)',
        icon: 'zuv-history',
        // Opened directly, without follow(), so a value this page closes with is not acted on.
        destination: () => this.stack.open('OrderListPage', { vmiLock: true }),
      },
      {
        label: 'Reports',
        icon: 'zuv-chart-bar',
        destination: () => this.stack.open('VmiReportsMenuPage', { account: this.account(), vmiAccount }),
      },
      {
        label: 'VMI Default Settings',
        icon: 'zuv-settings',
        destination: () => this.stack.open('VmiDefaultSettingsPage', { account: this.account() }),
      },
      {
        label: counted('Offline Orders', this.work.orders('queued', 'sending')),
        icon: 'zuv-offline',
        isOfflineEnabled: true,
        destination: () => this.show('offlineOrders'),
      },
      {
        label: counted('Failed Orders', this.work.orders('failed')),
        icon: 'zuv-alert',
        isOfflineEnabled: true,
        destination: () => this.show('failedOrders'),
      },
    ];
  });

  /** What the device knows shows at once; the drafts follow when the organisation has answered. */
  ionViewWillEnter(): void {
    // The drafts are retrieved only after the store has loaded, so a failed load skips them. One
    // catch serves both steps: a failure is logged and the menu stays usable. Nothing waits for
    // the chain, so entering the page is not held up.
    this.work
      .load()
      .then(() => this.drafts.retrieve())
      .catch(logFault);
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Landing');
  }

  /**
   * Calls follow(), which may call this again, so lists can succeed one another until one closes
   * with nothing or with 'vmi'.
   */
  private show(list: KeptList): Promise<void> {
    return this.follow(this.stack.open('VmiOfflineOrdersPage', { list }));
  }

  /** An order that is done can lead on to a list. */
  private async follow(page: Promise<WayOn | undefined>): Promise<void> {
    const wayOn = await page;
    // 'vmi' needs no further page, as this menu is what remains when the other closes. If placing
    // an order ends with 'drafts', the list of drafts opens next.
    if (wayOn && wayOn !== 'vmi') await this.show(wayOn);
  }
}
