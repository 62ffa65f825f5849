import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { MenuButtonConfig } from '../../../components/menu/menu.component';
import { MethodChoiceComponent } from '../../../components/menu/method-choice.component';
import type { AccountSummary } from '../../../models/account-summary';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { isCheckout } from '../../stock-work/tool-records';
import type { ToolTransactionType } from '../../stock-work/work-records';

/** Asks how the user wants to pick the tools. */
@Component({
  selector: 'page-vmi-tool-method-select',
  imports: [MethodChoiceComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <method-choice
      [headerText]="out() ? 'Tool Checkout' : 'Tool Check-in'"
      [question]="'How would you like to select tools to check ' + (out() ? 'out?' : 'in?')"
      [choices]="choices()"
    />
  `,
})
export class VmiToolMethodSelectPage {
  readonly account = input.required<AccountSummary>();
  readonly type = input.required<ToolTransactionType>();

  private readonly stack = injectPageStack();

  protected readonly out = computed(() => isCheckout(this.type()));
  protected readonly choices = computed<MenuButtonConfig[]>(() => [
    {
      icon: 'zuv-barcode',
      label: 'Scan Tool Barcodes',
      description: this.out()
        ? 'Scan the barcodes of tools to add to your list.'
        : 'Scan the barcodes of your checked out tools.',
      isOfflineEnabled: true,
      destination: () => this.stack.open('VmiToolCheckInOutScanPage', this.params()),
    },
    {
      icon: 'zuv-list',
      label: 'Browse Tool Catalog',
      description: this.out()
        ? 'Search your tool catalog to add tools to your list.'
        : 'Search your list of checked out tools and select the ones to check in.',
      destination: () => this.stack.open('VmiToolCheckInOutCatalogSelectPage', this.params()),
    },
  ]);

  private params() {
    return { type: this.type(), accountId: this.account().id! };
  }
}
