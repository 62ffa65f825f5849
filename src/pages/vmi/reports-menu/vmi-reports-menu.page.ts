/*
 * Offers the four stock reports as a menu and opens the one that is chosen. The buttons share a
 * single report page and differ only in the name they pass to it, while the account and its
 * permissions are handed on as this page received them.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { MenuComponent } from '../../../components/menu/menu.component';
import type { MenuButtonConfig } from '../../../components/menu/menu.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { VmiAccount } from '../../../models/vmi-account';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { ReportName } from '../report/vmi-report.page';

/** The reports on an account's managed stock. */
@Component({
  selector: 'page-vmi-reports-menu',
  imports: [HeaderNavComponent, IonContent, MenuComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav />
    <ion-content>
      <page-header headerText="Vendor Managed Inventory" />
      <vmi-menu [buttons]="buttons" />
    </ion-content>
  `,
})
export class VmiReportsMenuPage {
  readonly account = input.required<AccountSummary>();
  /**
   * Optional, and passed on even when undefined; the report page accepts that.
   */
  readonly vmiAccount = input<VmiAccount>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();

  /**
   * The destinations are functions, so the inputs are read when a button is pressed. Reading the
   * account while this field is set up would fail, because a required input has no value yet.
   */
  protected readonly buttons: MenuButtonConfig[] = [
    { label: 'Scan In/Out', icon: 'zuv-stock-moves', destination: () => this.show('scans') },
    { label: 'Transaction History', icon: 'zuv-history', destination: () => this.show('transactions') },
    { label: 'Inventory History', icon: 'zuv-vmi', destination: () => this.show('inventory') },
    { label: 'Product Usage', icon: 'zuv-usage', destination: () => this.show('usage') },
  ];

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Reports Menu');
  }

  /**
   * The parameter type admits only the keys of the report table, so a misspelt name does not
   * compile.
   */
  private show(report: ReportName): void {
    // The properties have to bear the names of the report page's inputs. The result is not
    // awaited, as nothing here depends on it.
    void this.stack.open('VmiReportPage', { report, account: this.account(), vmiAccount: this.vmiAccount() });
  }
}
