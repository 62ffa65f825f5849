import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { MenuComponent } from '../../../components/menu/menu.component';
import type { MenuButtonConfig } from '../../../components/menu/menu.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { toolTransactionKinds } from '../../stock-work/tool-transaction-kinds';
import type { WayOn } from '../../stock-work/way-on';
import type { ToolTransactionType } from '../../stock-work/work-records';

/** Asks whether tools are taken or returned, for work or for maintenance. */
@Component({
  selector: 'page-vmi-tool-check-in-out-landing',
  imports: [BrowsingOfflineComponent, HeaderNavComponent, IonContent, MenuComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav><browsing-offline /></header-nav>
    <ion-content>
      <page-header [headerText]="toolTransactionKinds[types()[0]].name + ' / Check-in'" />
      <vmi-menu [buttons]="buttons()" />
    </ion-content>
  `,
})
export class VmiToolCheckInOutLandingPage {
  declare readonly closesWith: WayOn;
  readonly account = input.required<AccountSummary>();
  readonly mode = input.required<'tool' | 'maintenance'>();

  private readonly stack = injectPageStack();

  protected readonly toolTransactionKinds = toolTransactionKinds;
  protected readonly types = computed(() => [`${this.mode()}-checkout`, `${this.mode()}-checkin`] as const);
  protected readonly buttons = computed(() => {
    const [checkout, checkin] = this.types();
    return [this.buttonFor(checkout, 'zuv-sign-out'), this.buttonFor(checkin, 'zuv-sign-in')];
  });

  private buttonFor(type: ToolTransactionType, icon: string): MenuButtonConfig {
    return {
      icon,
      label: toolTransactionKinds[type].name,
      isOfflineEnabled: true,
      destination: () => this.stack.open('VmiToolMethodSelectPage', { type, account: this.account() }),
    };
  }
}
