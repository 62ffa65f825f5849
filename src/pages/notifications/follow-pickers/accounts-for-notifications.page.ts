import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { wholeList } from '../../../components/long-list/paged-list';
import { SearchPickerComponent } from '../../../components/search-picker/search-picker.component';
import type { Account } from '../../../models/general-data';
import { hasSameMembers } from '../../../models/list-util';
import { injectPageStack } from '../../../services/navigation/page-stack';

/** Lets the user choose the accounts to be told of; closes with them. */
@Component({
  selector: 'page-accounts-for-notifications',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <search-picker
      headerText="Follow Accounts"
      things="Accounts"
      [list]="list"
      [textsOf]="textsOf"
      [(ticked)]="ticked"
      (done)="stack.close(ticked())"
    />
  `,
})
export class AccountsForNotificationsPage implements OnInit {
  declare readonly closesWith: ReadonlySet<Account>;
  readonly accounts = input.required<Account[]>();
  readonly followed = input.required<ReadonlySet<Account>>();

  protected readonly stack = injectPageStack<this['closesWith']>();
  protected readonly list = wholeList(() => this.accounts());
  protected readonly ticked = linkedSignal(() => this.followed());

  constructor() {
    askBeforeLosing(() => !hasSameMembers([...this.ticked()], [...this.followed()]));
  }

  ngOnInit(): void {
    void this.list.start();
  }

  protected textsOf = (account: Account) => [account.Account_Name__c, account.Account_Number_for_Display__c];
}
