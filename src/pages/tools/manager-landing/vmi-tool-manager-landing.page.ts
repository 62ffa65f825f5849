import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { MenuComponent } from '../../../components/menu/menu.component';
import type { MenuButtonConfig } from '../../../components/menu/menu.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { KeptList, WayOn } from '../../stock-work/way-on';
import { VmiWorkStore } from '../../stock-work/work-store';

/** What can be done with the tools that an account's crews share. */
@Component({
  selector: 'page-vmi-tool-manager-landing',
  imports: [BrowsingOfflineComponent, HeaderNavComponent, IonContent, MenuComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav><browsing-offline /></header-nav>
    <ion-content>
      <page-header headerText="VMI Tool Manager" />
      <vmi-menu [buttons]="buttons()" />
    </ion-content>
  `,
})
export class VmiToolManagerLandingPage {
  readonly account = input.required<AccountSummary>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();
  private readonly work = inject(VmiWorkStore);

  protected readonly buttons = computed<MenuButtonConfig[]>(() => {
    const account = this.account();
    const failed = this.work.toolTransactions('failed').length;
    return [
      {
        label: 'Tool Catalogs',
        icon: 'zuv-list',
        destination: () => this.stack.open('VmiToolCatalogListPage', { account }),
      },
      {
        label: 'Tool Checkout / Check-in',
        icon: 'zuv-tool',
        isOfflineEnabled: true,
        destination: () => this.follow(this.stack.open('VmiToolCheckInOutLandingPage', { account, mode: 'tool' })),
      },
      {
        label: 'Maintenance Checkout / Check-in',
        icon: 'zuv-maintenance',
        isOfflineEnabled: true,
        destination: () =>
          this.follow(this.stack.open('VmiToolCheckInOutLandingPage', { account, mode: 'maintenance' })),
      },
      {
        label: 'Reports',
        icon: 'zuv-chart-bar',
        destination: () => this.stack.open('VmiToolManagerReportsLandingPage', { account }),
      },
      {
        label: 'Offline Tool Transactions',
        icon: 'zuv-offline',
        isOfflineEnabled: true,
        destination: () => this.show('offlineTools'),
      },
      {
        label: failed ? `Failed Tool Transactions (${failed})` : 'Failed Tool Transactions',
        icon: 'zuv-alert',
        isOfflineEnabled: true,
        destination: () => this.show('failedTools'),
      },
    ];
  });

  ionViewWillEnter(): void {
    void this.work.load().catch(logFault);
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Manager Landing');
  }

  private show(list: KeptList): Promise<void> {
    return this.follow(this.stack.open('VmiOfflineOrdersPage', { list }));
  }

  /** A transaction that is done can lead on to a list. */
  private async follow(page: Promise<WayOn | undefined>): Promise<void> {
    const wayOn = await page;
    if (wayOn && wayOn !== 'vmi') await this.show(wayOn);
  }
}
