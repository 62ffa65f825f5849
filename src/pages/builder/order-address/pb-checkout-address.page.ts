import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, signal, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../../components/order-step/order-step.component';
import { Address } from '../../../models/address';
import { shippingOptionsOf } from '../../../models/shipping-matrix-entry-wrapper';
import type { ShippingMatrixEntryWrapper } from '../../../models/shipping-matrix-entry-wrapper';
import { Messages } from '../../../services/messages';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { AddressUtil } from '../../shipping/address-util';
import { knownContact } from '../../shipping/delivery-details';
import { DeliveryFormComponent } from '../../shipping/delivery-form.component';
import type { BuilderOrderDraft } from '../builder-order';
import { BuilderRequests } from '../builder-requests';
import type { OrderInfo } from '../builder-requests';
import { ORDER_STEPS } from '../order-steps';

/** The second step of the builder's own order: where it goes, how and to whom. */
@Component({
  selector: 'page-pb-checkout-address',
  imports: [
    BreadcrumbsHeaderComponent,
    DeliveryFormComponent,
    FormRowComponent,
    FormsModule,
    HeaderNavComponent,
    OrderStepComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Address Information" />
    <order-step action="Proceed With Order" [ready]="!!info()" (next)="goToCheckoutVerification()">
      <breadcrumbs-header above [breadcrumbs]="steps" activeIndex="1" />
      @if (info(); as info) {
        <delivery-form
          allRequired
          notToday
          [details]="details()"
          [info]="info"
          [options]="options()"
          [option]="details().shippingOption"
          [showCosts]="false"
          [address]="details().shippingAddress"
          [isAddressLocked]="isAddressLocked()"
          [takesCarrier]="takesCarrier()"
          [poRequired]="poRequired"
          (changed)="draft().change($event)"
          (optionChosen)="chooseOption($event)"
        >
          <form-row email label="Email" [error]="tried() && !details().email?.trim() && 'Email is required.'">
            <input
              type="email"
              autocomplete="email"
              [ngModel]="details().email"
              (ngModelChange)="draft().change({ email: $event })"
            />
          </form-row>
        </delivery-form>
      }
    </order-step>
  `,
})
export class PbCheckoutAddressPage implements OnInit {
  readonly draft = input.required<BuilderOrderDraft>();

  private readonly addressUtil = inject(AddressUtil);
  private readonly alertProblem = injectProblemAlert();
  private readonly generalData = inject(GeneralDataService);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly messages = inject(Messages);
  private readonly requests = inject(BuilderRequests);
  private readonly stack = injectPageStack();
  private readonly form = viewChild(DeliveryFormComponent);

  protected readonly steps = ORDER_STEPS;
  protected readonly poRequired = !!this.generalData.getActiveAccount()?.Is_Customer_PO_Required__c;
  protected readonly info = signal<OrderInfo | undefined>(undefined);
  protected readonly options = computed(() => shippingOptionsOf(this.info()?.shippingMatrixEntryWrappers));
  protected readonly details = computed(() => this.draft().details());
  protected readonly tried = signal(false);
  protected readonly takesCarrier = computed(
    () =>
      !!this.generalData.getPermissions().allowCarrierNumbers &&
      !!this.details().shippingOption?.allowCustomerCarrierAccountNumbers,
  );
  /** What is picked up stays at the branch. */
  protected readonly isAddressLocked = computed(
    () => !!this.details().shippingOption?.isWillCall() && !!this.addressUtil.getBranchAddress(),
  );

  ngOnInit(): void {
    void this.load();
  }

  protected async chooseOption(option: ShippingMatrixEntryWrapper): Promise<void> {
    const wasPickUp = !!this.details().shippingOption?.isWillCall();
    this.draft().change({
      shippingOption: option,
      ...(!option.allowCustomerCarrierAccountNumbers && { carrierName: null, carrierAccountNumber: null }),
    });
    if (option.isWillCall() === wasPickUp) return;
    // The branch's own address is no place to deliver to: without a default one the user is asked.
    if (wasPickUp) this.draft().change({ shippingAddress: undefined });
    const address = await this.messages
      .whileLoading('Loading address data…', () => this.addressUtil.getDefaultAddressForCheckout(!wasPickUp))
      .catch(() => null);
    if (address) this.draft().change({ shippingAddress: address });
  }

  protected async goToCheckoutVerification(): Promise<void> {
    this.tried.set(true);
    if (this.form()?.check() && this.details().email?.trim()) {
      await this.stack.open('PbOrderVerificationPage', { draft: this.draft() });
      return;
    }
    const message = 'Please check to make sure you have filled out all fields.';
    await this.alertProblem({ message });
  }

  private async load(): Promise<void> {
    const loaded = await this.loadOrLeave('Loading…', 'There was an error loading address data.', () =>
      Promise.all([this.requests.getOrderInfo(), this.generalData.getMyProfileData()]),
    );
    if (!loaded) return;
    const [info, profile] = loaded;
    const { shippingAddress, contact, email } = this.details();
    this.draft().change({
      shippingAddress: shippingAddress ?? (info.defaultAddress && Address.createNew(info.defaultAddress)) ?? undefined,
      contact: knownContact(contact, info.shippingContacts),
      email: email ?? profile.email,
      orderedBy: [profile.firstName, profile.lastName].filter(Boolean).join(' '),
    });
    this.info.set(info);
  }
}
