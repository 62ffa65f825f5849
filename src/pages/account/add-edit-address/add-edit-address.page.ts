import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { atMost, required, written } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { Address } from '../../../models/address';
import { inferCountry } from '../../../models/country';
import { logFault } from '../../../services/backend-error';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { AccountRequests } from '../account-requests';
import type { AddressChange } from '../account-requests';

/** A new saved address, or one to change or remove; closes with what was done. */
@Component({
  selector: 'page-add-edit-address',
  imports: [
    CheckedFormDirective,
    LoadFailedComponent,
    ActionListItemComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './add-edit-address.page.html',
})
export class AddEditAddressPage implements OnInit {
  declare readonly closesWith: AddressChange;

  /** Missing for a new address. */
  readonly address = input<Address>();

  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(AccountRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly stateLabel = this.generalData.getStateLabel();
  protected readonly addressForm = inject(FormBuilder).nonNullable.group({
    nickname: ['', [required('Nickname'), atMost(60)]],
    address1: ['', [written('Address'), atMost(40)]],
    address2: ['', atMost(40)],
    city: ['', [written('City'), atMost(35)]],
    state: ['', required(this.stateLabel)],
    zip: ['', [written('Zip/Postal'), atMost(10)]],
    billing: false,
    defaultBilling: false,
    shipping: false,
    defaultShipping: false,
  });
  private readonly states = signal<readonly string[]>([]);
  /** Whoever saves before they have come keeps the address's own. */
  protected readonly choices = computed(() => {
    const known = this.address()?.state;
    return this.states().length || !known ? this.states() : [known];
  });
  protected readonly failure = signal<unknown>(undefined);
  private readonly state = toSignal(this.addressForm.controls.state.valueChanges, { initialValue: '' });
  protected readonly country = computed(() => inferCountry(this.states(), this.states().indexOf(this.state())));
  /** Checked only when the user tries to save. */
  protected readonly isTypeMissing = signal(false);

  ngOnInit(): void {
    const address = this.address();
    if (address)
      this.addressForm.reset({
        nickname: address.nickname ?? '',
        address1: address.addressLine1 ?? '',
        address2: address.addressLine2 ?? '',
        city: address.city ?? '',
        state: address.state ?? '',
        zip: address.zip ?? '',
        billing: address.isBilling,
        defaultBilling: address.defaultBilling,
        shipping: address.isShipping,
        defaultShipping: address.defaultShipping,
      });
    void this.loadStates();
  }

  /** Asks for confirmation when the user makes this a default address. */
  protected async showDefaultAlert(name: 'defaultBilling' | 'defaultShipping'): Promise<void> {
    const control = this.addressForm.controls[name];
    if (!control.value) return;
    const type = name === 'defaultBilling' ? 'Billing' : 'Shipping';
    const message = `Are you sure you want to set this as your default ${type} Address?`;
    if (!(await this.messages.confirm({ message }, 'Yes', 'Cancel'))) control.setValue(false);
  }

  protected checkAddressType(): void {
    const { billing, shipping } = this.addressForm.getRawValue();
    this.isTypeMissing.set(!billing && !shipping);
  }

  protected async doAddEditAddress(): Promise<void> {
    this.checkAddressType();
    if (this.isTypeMissing()) return;
    const entered = this.addressForm.getRawValue();
    const address = {
      ...entered,
      defaultBilling: entered.billing && entered.defaultBilling,
      defaultShipping: entered.shipping && entered.defaultShipping,
    };
    const id = this.address()?.checkoutAddressId ?? undefined;
    await this.change(id ? 'changed' : 'added', 'Saving address…', () =>
      this.requests.addEditSavedAddress(this.addressForm, id, address),
    );
  }

  protected async deleteAddress(): Promise<void> {
    const message = 'Are you sure you want to remove this address?';
    if (!(await this.messages.confirm({ message }, 'Yes', 'Cancel'))) return;
    const id = this.address()!.checkoutAddressId!;
    await this.change('removed', 'Removing address…', () => this.requests.deleteSavedAddress(id));
  }

  private async change(kind: AddressChange, indicator: string, request: () => Promise<void>): Promise<void> {
    try {
      await this.messages.whileLoading(indicator, request);
    } catch (error) {
      const verb = kind === 'removed' ? 'removed' : 'saved';
      const failed = `Your address could not be ${verb}. Please try again.`;
      await this.messages.alert({ message: failureText(error, failed) });
      return;
    }
    await this.stack.close(kind);
  }

  protected async loadStates(): Promise<void> {
    this.failure.set(undefined);
    try {
      this.states.set(await this.generalData.getStates());
    } catch (error) {
      logFault(error);
      this.failure.set(error);
      return;
    }
    // A state that is no longer offered must be chosen anew.
    const { state } = this.addressForm.controls;
    if (!this.states().includes(state.value)) state.setValue('');
  }
}
