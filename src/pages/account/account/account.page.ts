import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { VmiCache } from '../../../services/kept/vmi-cache';
import { Messages } from '../../../services/messages';
import type { PlainPageName } from '../../../services/navigation/page-names';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';

const rows: { page: PlainPageName; icon: string; label: string }[] = [
  { page: 'MyProfilePage', icon: 'zuv-person', label: 'My Profile' },
  { page: 'UserManagementPage', icon: 'zuv-people', label: 'User Management' },
  { page: 'ChangeAccountPage', icon: 'zuv-swap', label: 'Change Account' },
  { page: 'NotificationsPage', icon: 'zuv-notifications', label: 'Notifications' },
  { page: 'SavedAddressesPage', icon: 'zuv-pin', label: 'Saved Addresses' },
];

/** The account that the user acts for, and the way to all that the user can change about it. */
@Component({
  selector: 'page-account',
  imports: [HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Account" [secondaryText]="currentAccount()" />
      <nav class="rows" aria-label="Account">
        @for (item of menu(); track item.page) {
          <button type="button" class="row" (click)="itemSelected(item.page)">
            <ion-icon class="leading" [name]="item.icon" aria-hidden="true" />
            <span class="text">{{ item.label }}</span>
            <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
          </button>
        }
        <button type="button" class="row logout" (click)="doLogout()">
          <ion-icon class="leading" name="zuv-close" aria-hidden="true" />
          <span class="text">Logout</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </nav>
    </ion-content>
  `,
  styles: `
    .logout {
      margin-top: 56px;
      border-top: 1px solid var(--zuv-line);
    }
  `,
})
export class AccountPage {
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();
  private readonly vmiCache = inject(VmiCache);

  protected readonly currentAccount = computed(() => {
    const { Account_Number_for_Display__c: number, Account_Name__c: name } = this.generalData.getActiveAccount() ?? {};
    return number || name ? `(${[number, name].filter(Boolean).join(' - ')})` : '';
  });
  protected readonly menu = computed(() =>
    rows.filter(({ page }) => page !== 'UserManagementPage' || this.generalData.getPermissions().showUsers),
  );

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Account');
  }

  protected async itemSelected(page: PlainPageName): Promise<void> {
    const isChanged = await this.stack.open(page);
    if (isChanged)
      await this.messages.toast({ message: 'Your Account has been updated.', duration: 5000, buttons: ['OK'] });
  }

  protected async doLogout(): Promise<void> {
    const question = {
      header: 'Log out now?',
      message:
        'Some of your VMI work has not been submitted yet. It stays on this device and goes on when you log in here again.',
    };
    const hasUnsentWork = await this.vmiCache.hasUnsentWork().catch(logFault);
    if (hasUnsentWork && !(await this.messages.confirm(question, 'Log Out', 'Cancel'))) return;
    this.events.publish('doLogout');
  }
}
