import { ChangeDetectionStrategy, Component, booleanAttribute, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import type { Account } from '../../models/general-data';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { wholeList } from '../long-list/paged-list';
import { SearchPickerComponent } from '../search-picker/search-picker.component';

/** Lets the user choose an account. Closes with the account, with "all", or with nothing. */
@Component({
  selector: 'page-account-picker',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <search-picker
      things="Accounts"
      [list]="list"
      [textsOf]="textsOf"
      [offersAll]="!hideAll()"
      (all)="closeSendId('all')"
      (chosen)="closeSendId($event)"
    />
  `,
})
export class AccountPickerPage implements OnInit {
  declare readonly closesWith: Account | 'all';
  /** The accounts to offer; without them the page loads those that the user may act for. */
  readonly accounts = input<Account[]>();
  readonly hideAll = input(false, { transform: booleanAttribute });
  /** Leaves inactive accounts out of what the page loads. */
  readonly filterInactive = input(false, { transform: booleanAttribute });

  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly list = wholeList(
    () => this.accounts() ?? this.generalData.getPermissibleAccounts(this.filterInactive()),
  );

  protected textsOf({ Account_Name__c: name, Account_Number_for_Display__c: number }: Account) {
    return [name, number];
  }

  ngOnInit(): void {
    void this.list.start();
  }

  protected closeSendId(choice: Account | 'all'): void {
    void this.stack.close(choice);
  }
}
