import { CdkFixedSizeVirtualScroll, CdkVirtualForOf, CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { PickerSearchComponent } from '../picker-search/picker-search.component';
import type { Account } from '../../models/general-data';
import { GeneralDataService } from '../../services/general-data.service';
import { Messages } from '../../services/messages';
import { NetworkService } from '../../services/network.service';
import { injectPageStack } from '../../services/page-stack';
import { LoadFailedComponent } from '../load-failed/load-failed.component';

/** Lets the user choose an account. Closes with the account, with "all", or with nothing. */
@Component({
  selector: 'page-account-picker',
  imports: [
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    IonContent,
    LoadFailedComponent,
    PickerSearchComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './account-picker.page.html',
  styleUrl: './account-picker.page.scss',
})
export class AccountPickerPage implements OnInit {
  declare readonly closesWith: Account | 'all';
  /** The accounts to offer; without them the page loads those that the user may act for. */
  readonly accounts = input<Account[]>();
  readonly hideAll = input(false, { transform: booleanAttribute });
  /** Leaves inactive accounts out of what the page loads. */
  readonly filterInactive = input(false, { transform: booleanAttribute });
  /** For pages that work without a connection: losing it does not interrupt the choice. */
  readonly allowOffline = input(false, { transform: booleanAttribute });

  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly network = inject(NetworkService);
  private readonly stack = injectPageStack<this['closesWith']>();

  private readonly loaded = signal<Account[] | undefined>(undefined);
  protected readonly problem = signal(false);
  protected readonly search = signal('');
  private readonly offered = computed(() => this.accounts() ?? this.loaded());
  private readonly found = computed(() => {
    const text = this.search().toLowerCase();
    return this.offered()?.filter(({ Account_Name__c: name, Account_Number_for_Display__c: number }) =>
      [name, number].some((field) => (field ?? '').toLowerCase().includes(text)),
    );
  });
  protected readonly rows = computed<(Account | 'all')[]>(() => {
    const found = this.found();
    return found && !this.hideAll() ? ['all', ...found] : (found ?? []);
  });
  protected readonly nothingFound = computed(() => !!this.offered()?.length && !this.found()?.length);
  private readonly list = viewChild(CdkVirtualScrollViewport);

  ngOnInit(): void {
    if (!this.accounts()) void this.load();
  }

  ionViewWillEnter(): void {
    if (this.allowOffline()) this.network.setInVmi(true);
  }

  ionViewWillLeave(): void {
    if (this.allowOffline()) this.network.setInVmi(false);
  }

  /** Shows what is found from its beginning, however far the list was scrolled. */
  protected find(text: string): void {
    this.search.set(text);
    this.list()?.scrollToOffset(0);
  }

  protected closeSendId(choice: Account | 'all'): void {
    void this.stack.close(choice);
  }

  protected async load(): Promise<void> {
    this.problem.set(false);
    try {
      this.loaded.set(
        await this.messages.whileLoading('Loading accounts…', () =>
          this.generalData.getPermissibleAccounts(this.filterInactive()),
        ),
      );
    } catch {
      this.problem.set(true);
    }
  }
}
