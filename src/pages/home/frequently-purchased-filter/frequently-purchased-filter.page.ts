import { ChangeDetectionStrategy, Component, computed, input, linkedSignal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { ThreeColumnHeaderComponent } from '../../../components/three-column-header/three-column-header.component';
import { AccountSummary } from '../../../models/account-summary';
import type { Account } from '../../../models/general-data';
import { injectPageStack } from '../../../services/page-stack';
import { isWholeAccount } from '../product-filter';
import type { FilterAnswer, ProductFilter } from '../product-filter';

/** Chooses whose frequently purchased products are listed. */
@Component({
  selector: 'page-frequently-purchased-products-filter',
  imports: [IonContent, IonIcon, PageButtonComponent, ThreeColumnHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <three-column-header
      leftButtonText="Clear All"
      headerText="Filter Items"
      (leftButtonClick)="close('clear')"
      (rightButtonClick)="close(undefined)"
    />
    <ion-content>
      <button type="button" class="row" (click)="chooseAccount()">
        <span>Account #</span>
        <span class="text">
          @if (account(); as account) {
            {{ account.accountName }} <span class="number">{{ account.accountNumberForDisplay }}</span>
          } @else {
            None
          }
        </span>
        <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
      </button>
      <page-button label="Apply Filter" (buttonClick)="close(model())" />
    </ion-content>
  `,
  styles: `
    .text {
      color: var(--zuv-muted);
      text-align: right;
    }
    .number {
      white-space: nowrap;
    }
  `,
})
export class FrequentlyPurchasedProductsFilterPage {
  readonly currentFilter = input<ProductFilter>({});

  /** Reaches the list only when it is applied. */
  protected readonly model = linkedSignal(() => this.currentFilter());
  protected readonly account = computed(() => {
    const { account } = this.model();
    return isWholeAccount(account) ? account : undefined;
  });
  private readonly stack = injectPageStack();

  protected async chooseAccount(): Promise<void> {
    const account = await this.stack.openModal<Account>('AccountPickerPage', { hideAll: true });
    if (account) this.model.set({ account: new AccountSummary(account) });
  }

  protected close(answer: FilterAnswer): void {
    void this.stack.closeModal(answer);
  }
}
