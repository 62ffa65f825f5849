import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { Account } from '../../../models/general-data';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { CartRequests } from '../../cart/cart-requests';
import { AccountRequests } from '../account-requests';

const QUOTES_WARNING =
  'There are items in your cart that can only be purchased using the current account. If you change accounts these' +
  ' items will automatically be removed from your cart.';

/** Lets the user act for another account; closes with true once that is so. */
@Component({
  selector: 'page-change-account',
  imports: [
    LoadFailedComponent,
    AccountFieldComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './change-account.page.html',
})
export class ChangeAccountPage {
  declare readonly closesWith: true;

  private readonly cart = inject(CartRequests);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(AccountRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly currentAccount = computed(() => this.generalData.getActiveAccount());
  protected readonly accounts = signal<Account[]>([]);
  protected readonly accountsCount = computed(() => this.accounts().length);
  protected readonly failure = signal<unknown>(undefined);
  protected readonly newAccount = new FormControl<AccountSummary | null>(null);

  constructor() {
    if (this.currentAccount()) void this.getData();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Change Account');
  }

  protected async confirmButtonClicked(): Promise<void> {
    const id = this.newAccount.value?.id;
    if (!id) return;
    try {
      // Asked only now, since the cart may have changed while this page was open.
      const quoted = await this.messages.whileLoading('Checking your cart…', () =>
        this.cart.getNumberCartLinesFromQuotes(),
      );
      if (quoted && !(await this.messages.confirm({ message: QUOTES_WARNING }, 'OK', 'Cancel'))) return;
      await this.messages.whileLoading('Changing account…', () => this.requests.changeAccount(id));
      await this.stack.close(true);
    } catch (error) {
      const message = failureText(error, 'Your account could not be changed. Please try again.');
      await this.messages.alert({ message });
    }
  }

  protected async getData(): Promise<void> {
    this.failure.set(undefined);
    try {
      const accounts = await this.messages.whileLoading('Loading accounts…', () =>
        this.generalData.getPermissibleAccounts(true),
      );
      this.accounts.set(accounts.filter((account) => !account.Hide_On_Portal__c));
    } catch (error) {
      this.failure.set(error);
    }
  }
}
