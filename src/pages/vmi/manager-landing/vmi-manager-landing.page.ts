/*
 * Lets the user pick an account with managed stock and opens the product or tool manager for it.
 * The selection starts with the active account, can be replaced through the picker and drives both
 * the template and the request for permissions. Returning to the tab resets the selection and
 * requests the permissions again. The product manager opens without waiting for that request,
 * using the permissions already known if need be.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal, resource } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { AccountSummary } from '../../../models/account-summary';
import type { Account } from '../../../models/general-data';
import { DeviceUtil } from '../../../services/device-util';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { StockSettings } from '../stock-settings';
import { VmiAccounts } from '../vmi-accounts';

/** The way into managed stock: the account first, then what is to be done there. */
@Component({
  selector: 'page-vmi-manager-landing',
  imports: [BrowsingOfflineComponent, HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav><browsing-offline /></header-nav>
    <ion-content>
      <page-header headerText="Vendor Managed Inventory" />
      @if (accounts.all().length) {
        <button type="button" class="row" (click)="chooseAccount()">
          <span class="text">
            @if (selected(); as account) {
              {{ account.Account_Name__c }} - {{ account.Account_Number_for_Display__c }}
            } @else {
              Account Number - Project Name
            }
          </span>
          <ion-icon name="zuv-arrow-down" aria-hidden="true" />
        </button>
      }
      @if (selected()) {
        <button type="button" class="manager" (click)="openProductManager()">
          <img src="assets/imgs/vmi/product-manager-hero.svg" alt="" />
          <strong>Product Manager</strong>
          <span>Never worry about running low on products at a job site.</span>
        </button>
        @if (permissions.enableToolManager) {
          <button type="button" class="manager" (click)="openToolManager()">
            <img src="assets/imgs/vmi/tool-manager-hero.svg" alt="" />
            <strong>Tool Manager</strong>
            <span>Maintain a system of tools that are available at job sites.</span>
          </button>
        }
      }
    </ion-content>
  `,
  styleUrl: './vmi-manager-landing.page.scss',
})
export class VmiManagerLandingPage {
  /** Whether the offline hub opened the page; going back leads there by itself then. */
  readonly offline = input<boolean>();

  private readonly settings = inject(StockSettings);
  private readonly device = inject(DeviceUtil);
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack();
  protected readonly accounts = inject(VmiAccounts);

  /** The user's choice; at first the account that the user acts for, if its stock is managed. */
  protected readonly selected = linkedSignal<Account | undefined>(() => this.activeAccount());
  /** What may be done there now. Until the answer comes, what was known at the login holds. */
  private readonly stockPermissions = resource({
    // With no account selected this yields undefined, and the resource then does not run its
    // loader. A new selection starts a new request and drops the answer to the previous one.
    params: () => this.selected(),
    loader: ({ params: account }) => this.settings.getVmiPermissions(account),
  });

  /**
   * Read once when the page is created, and not tied to the selected account. The template uses it
   * to show or hide the Tool Manager.
   */
  protected readonly permissions = this.generalData.getPermissions();

  constructor() {
    this.events.on('tabChanged', (tab) => {
      // The event concerns other tabs too, and those must not disturb the choice made here.
      if (tab?.page !== 'VmiManagerLandingPage') return;
      // Discards what the user picked earlier in favour of the active account.
      this.selected.set(this.activeAccount());
      // Needed because setting the same account again changes no parameter, so the resource would
      // not ask anew by itself.
      this.stockPermissions.reload();
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Manager Landing');
  }

  ionViewWillUnload(): void {
    // Applies only when the page is removed while offline and was not opened from the hub. An
    // unset offline input counts as not opened from there.
    if (!this.device.isOnline() && !this.offline()) this.events.publish('goToOfflineLoading');
  }

  protected async chooseAccount(): Promise<void> {
    const params = { accounts: this.accounts.all(), hideAll: true };
    const account = await this.stack.openModal('AccountPickerPage', params);
    // A dismissed picker gives no account and 'all' names no single one, so both leave the
    // selection as it was.
    if (account && account !== 'all') this.selected.set(account);
  }

  protected openProductManager(): void {
    // The assertion holds because the button is rendered only while an account is selected. The
    // landing page expects the summary form of the account.
    const account = new AccountSummary(this.selected()!);
    // While the first request runs, or after it failed, there is no value and now is undefined.
    // During a reload for the same account the earlier value still counts.
    const now = this.stockPermissions.hasValue() ? this.stockPermissions.value() : undefined;
    // The fresh answer wins if there is one; otherwise the permissions that VmiAccounts holds for
    // the account are passed on.
    void this.stack.open('VmiLandingPage', { account, vmiAccount: now ?? this.accounts.permissionsOf(account) });
  }

  protected openToolManager(): void {
    void this.stack.open('VmiToolManagerLandingPage', { account: new AccountSummary(this.selected()!) });
  }

  /**
   * Gives undefined when the active account is not among the managed ones, and the page then shows
   * only the picker row, if there are accounts at all. Signals read here are the source of
   * selected, so a change in them replaces the user's choice.
   */
  private activeAccount(): Account | undefined {
    const active = this.generalData.getActiveAccount()?.Id;
    return this.accounts.all().find(({ Id }) => Id === active);
  }
}
