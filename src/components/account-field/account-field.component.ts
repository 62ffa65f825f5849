/*
 * Lets a form hold an account that is chosen on a separate picker page. The form writes its value
 * in through the accessor methods, and a choice from the picker goes back out through the callback
 * that the form registered. Null stands for no particular account, which the button shows as the
 * placeholder, "None" or "All".
 */
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  forwardRef,
  inject,
  input,
  signal,
} from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import type { ControlValueAccessor } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { AccountSummary } from '../../models/account-summary';
import type { Account } from '../../models/general-data';
import { Modals } from '../../services/navigation/modals';

/** An account as a form's value: an `AccountSummary` or null, from the account picker. It stands in a `form-row`. */
@Component({
  selector: 'account-field',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" [disabled]="disabled()" (click)="choose()">
      <span>
        @if (shown(); as account) {
          {{ account.accountName }} <span class="number">{{ account.accountNumberForDisplay }}</span>
        } @else {
          {{ placeholder() ?? (hideAll() ? 'None' : 'All') }}
        }
      </span>
      <ion-icon name="zuv-arrow-down" aria-hidden="true" />
    </button>
  `,
  styleUrl: './account-field.component.scss',
  host: { class: 'field-box' },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => AccountFieldComponent), multi: true }],
})
export class AccountFieldComponent implements ControlValueAccessor {
  /** For forms that need one account: "All" is no choice. */
  readonly hideAll = input(false, { transform: booleanAttribute });
  /**
   * Matters only when `accounts` is not given: the picker applies it to the accounts it loads
   * itself and offers a given list unfiltered.
   */
  readonly filterInactive = input(false, { transform: booleanAttribute });

  /** What it shows without an account. */
  readonly placeholder = input<string>();
  /** The accounts to offer, where the form knows them. */
  readonly accounts = input<Account[]>();

  private readonly modals = inject(Modals);
  private readonly account = signal<AccountSummary | null>(null);
  protected readonly disabled = signal(false);
  /**
   * An account with neither name nor number counts as absent here, so the button shows the
   * placeholder instead of a blank. The form's value remains that account.
   */
  protected readonly shown = computed(() => {
    const account = this.account();
    return account?.accountName || account?.accountNumberForDisplay ? account : undefined;
  });
  /**
   * Does nothing until the form registers its own callback, so `choose` can call it without a
   * check.
   */
  private changed: (account: AccountSummary | null) => void = () => undefined;
  private touched: () => void = () => undefined;

  /**
   * Does not call `changed`: the value comes from the form, and only a choice by the user is
   * reported back.
   */
  writeValue(account: AccountSummary | null): void {
    this.account.set(account);
  }

  registerOnChange(changed: (account: AccountSummary | null) => void): void {
    this.changed = changed;
  }

  registerOnTouched(touched: () => void): void {
    this.touched = touched;
  }

  setDisabledState(disabled: boolean): void {
    this.disabled.set(disabled);
  }

  protected async choose(): Promise<void> {
    const params = { accounts: this.accounts(), hideAll: this.hideAll(), filterInactive: this.filterInactive() };
    const choice = await this.modals.open('AccountPickerPage', params);
    // Runs before the check for a choice, so a picker closed with nothing still marks the field as
    // touched while its value stays as it was.
    this.touched();
    if (!choice) return;
    // "all" becomes null, and a chosen record is wrapped in the summary type that the form
    // expects. The signal is set first because the next line reports what it holds.
    this.account.set(choice === 'all' ? null : new AccountSummary(choice));
    this.changed(this.account());
  }
}
