/*
 * Builds a menu of the order kinds that the VMI account permits and opens the account info page
 * for the chosen one. `orderTypesFor` does the filtering, and the order object made at the tap is
 * what the later pages work on.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { MenuComponent } from '../../../components/menu/menu.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { VmiAccount } from '../../../models/vmi-account';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { WayOn } from '../../stock-work/way-on';
import { OrderInProgress, orderKinds, orderTypesFor } from '../order-in-progress';

/** The kinds of orders that the account allows. */
@Component({
  selector: 'page-vmi-place-order-menu',
  imports: [BrowsingOfflineComponent, HeaderNavComponent, IonContent, MenuComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav><browsing-offline /></header-nav>
    <ion-content>
      <page-header headerText="Vendor Managed Inventory" />
      <vmi-menu [buttons]="kinds()" />
    </ion-content>
  `,
})
export class VmiPlaceOrderMenuPage {
  /**
   * For the type checker only; no such field exists at run time.
   */
  declare readonly closesWith: WayOn;
  readonly account = input.required<AccountSummary>();
  readonly vmiAccount = input.required<VmiAccount>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();

  /**
   * Follows the order of the keys in `orderKinds`. An account that allows only replenishment and
   * cycle counts gets these two buttons in that order; one that allows nothing gets an empty menu.
   */
  protected readonly kinds = computed(() =>
    orderTypesFor(this.vmiAccount()).map((type) => ({
      label: orderKinds[type].label,
      icon: orderKinds[type].icon,
      isOfflineEnabled: true,
      // Makes a new order at each tap, so choosing the same kind again starts without form data or
      // a draft.
      destination: () =>
        this.stack.openModal('VmiTransactionAccountInfoPage', {
          order: new OrderInProgress(type, this.account(), this.vmiAccount()),
        }),
    })),
  );

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Place Order Menu');
  }
}
