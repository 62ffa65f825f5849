import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { injectPageStack } from '../../../services/page-stack';
import { MenuComponent } from '../menu.component';
import type { MenuButtonConfig } from '../menu.component';
import type { OrderInProgress } from '../order-in-progress';
import type { DraftFlow } from '../vmi-records';

/** Asks how the user wants to pick the products. */
@Component({
  selector: 'page-vmi-order-method-select',
  imports: [BrowsingOfflineComponent, HeaderNavComponent, IonContent, MenuComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart [headerText]="order().kind.title"><browsing-offline /></header-nav>
    <ion-content>
      <h1>How would you like to add products to your VMI order?</h1>
      <vmi-menu [buttons]="choices()" />
    </ion-content>
  `,
  styles: `
    h1 {
      margin: 0;
      padding: 24px 16px;
      border-bottom: 1px solid var(--zuv-line);
      font-size: 22px;
      font-weight: 700;
      line-height: 1.3;
      text-wrap: balance;
    }
  `,
})
export class VmiOrderMethodSelectPage {
  readonly order = input.required<OrderInProgress>();

  private readonly stack = injectPageStack();

  protected readonly choices = computed(() => {
    const scan: MenuButtonConfig = {
      icon: 'zuv-barcode',
      label: 'Scan Product Barcodes',
      description: 'Scan the barcodes of products to add to your order.',
      isOfflineEnabled: true,
      destination: () => this.open('VmiPlaceOrderScanPage', 'Scan'),
    };
    const browse: MenuButtonConfig = {
      icon: 'zuv-list',
      label: 'Browse Product Catalog',
      description: 'Search your VMI catalog to add products to your order.',
      destination: () => this.open('VmiPlaceOrderPage', 'Browse'),
    };
    return [scan, browse];
  });

  /** A draft is continued in the way in which it was begun; the other way begins a new order, and the draft stays. */
  private open(page: 'VmiPlaceOrderScanPage' | 'VmiPlaceOrderPage', flow: DraftFlow): void {
    const order = this.order();
    if (order.kept()?.draftFlow !== flow) order.kept.set(undefined);
    void this.stack.open(page, { order });
  }
}
