import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { CodeInputDirective } from '../../components/code-input.directive';
import { DateFieldComponent } from '../../components/date-field/date-field.component';
import { FormRowComponent } from '../../components/form-row/form-row.component';
import { PAST_DAY } from '../../components/checked-form/checks';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';
import type { Address } from '../../models/address';
import type { ShippingMatrixEntryWrapper } from '../../models/shipping-matrix-entry-wrapper';
import { today } from '../../models/day';
import { StringUtil } from '../../models/string-util';
import { openWebAddress } from '../../services/device/web-address';
import { injectPageStack } from '../../services/navigation/page-stack';
import { chooseShipping } from './choose-shipping';
import type { DeliveryDetails, ShippingContact } from './delivery-details';

const LONGEST_JOB_NAME = 60;

/** What an order's step about its delivery gets with its data. */
export interface DeliveryInfo {
  shippingContacts?: ShippingContact[];
  termsAndConditionsUrl?: string;
}

/**
 * Where an order goes, how, to whom, and what the branch should know about it. What is marked `billing` or `email`
 * takes its place among that.
 */
@Component({
  selector: 'delivery-form',
  imports: [CodeInputDirective, DateFieldComponent, FormRowComponent, FormsModule, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './delivery-form.component.html',
  styleUrl: './delivery-form.component.scss',
})
export class DeliveryFormComponent {
  readonly details = input.required<DeliveryDetails>();
  readonly info = input.required<DeliveryInfo>();
  readonly options = input.required<readonly ShippingMatrixEntryWrapper[]>();
  readonly option = input<ShippingMatrixEntryWrapper>();
  /** Whether the shipping options tell what they cost. */
  readonly showCosts = input.required<boolean>();
  /** Where the order goes for now. What is picked up goes to the branch: nobody can change that. */
  readonly address = input<Address>();
  readonly isAddressLocked = input(false);
  /** The account that the order is for, if not the active one. */
  readonly accountId = input<string>();
  readonly takesCarrier = input(false);
  readonly poRequired = input(false);
  /** The order needs a shipping option and a day. */
  readonly allRequired = input(false, { transform: booleanAttribute });

  /** The order can't be there today. */
  readonly notToday = input(false, { transform: booleanAttribute });

  readonly changed = output<DeliveryDetails>();
  readonly optionChosen = output<ShippingMatrixEntryWrapper>();

  private readonly stack = injectPageStack();

  /** Once the user has tried to go on, whatever is missing is marked until it is there. */
  private readonly tried = signal(false);
  /** As of the last try: the page may stay open overnight. */
  private readonly today = signal(today());
  protected readonly missing = computed(() => ({
    option: this.tried() && this.allRequired() && !this.option(),
    address: this.tried() && !this.address(),
    contact: this.tried() && !this.details().contact?.name,
  }));
  protected readonly isPoMissing = computed(() => {
    const { poNumber } = this.details();
    return this.poRequired() && StringUtil.isBlank(poNumber) && (this.tried() || poNumber !== undefined);
  });
  protected readonly isJobNameTooLong = computed(() => {
    const { jobName } = this.details();
    return StringUtil.isNotBlank(jobName) && jobName.length > LONGEST_JOB_NAME;
  });
  protected readonly dayProblem = computed(() => {
    const { requiredBy } = this.details();
    if (!this.allRequired()) return false;
    if (!requiredBy) return this.tried() && 'Please enter a required by date.';
    if (this.notToday()) return requiredBy <= this.today() && "Required by must be after today's date.";
    return requiredBy < this.today() && PAST_DAY;
  });

  /** Whether everything is there; from now on, what is missing is marked. */
  check(): boolean {
    this.tried.set(true);
    this.today.set(today());
    const problems = [this.isPoMissing(), this.isJobNameTooLong(), ...Object.values(this.missing())];
    return !problems.includes(true) && !this.dayProblem();
  }

  protected async showShippingOptions(): Promise<void> {
    const choice = { shippingOptions: this.options(), currentOption: this.option(), showPrices: this.showCosts() };
    const option = await chooseShipping(this.stack, choice);
    if (option) this.optionChosen.emit(option);
  }

  protected async editAddress(): Promise<void> {
    const params = { addressType: 'Shipping', shippingAddress: this.address(), accountId: this.accountId() } as const;
    const shippingAddress = await this.stack.open('ShippingAddressesPage', params);
    if (shippingAddress) this.changed.emit({ shippingAddress });
  }

  protected async editContact(): Promise<void> {
    const { contact } = this.details();
    const choice = await this.stack.open('ShippingContactPage', {
      shippingName: contact?.name,
      shippingPhone: contact?.phone,
      selectedContact: contact?.record,
      shippingContacts: this.info().shippingContacts,
    });
    if (choice) this.changed.emit({ contact: choice });
  }

  protected async openToC(): Promise<void> {
    const url = this.info().termsAndConditionsUrl;
    if (url) await openWebAddress(url);
  }
}
