/*
 * Fills the order draft with profile, contact, shipping option, address, email and tax, and hands
 * it on to the verify page once form and email are valid. The draft is the one shared state: the
 * page's computed values read it, and each choice is written back to it. A new option or address
 * drops the old tax and asks for another. Requests can overlap, so each carries a token in
 * `latestTax`, and only the latest may store its tax or report a failure.
 */
import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { notBlank, withText } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../../components/order-step/order-step.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { Address } from '../../../models/address';
import { shippingOptionsOf } from '../../../models/shipping-matrix-entry-wrapper';
import type { ShippingMatrixEntryWrapper } from '../../../models/shipping-matrix-entry-wrapper';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { INVALID_EMAIL } from '../../quotes/quote-answers';
import { AddressUtil } from '../../shipping/address-util';
import { knownContact } from '../../shipping/delivery-details';
import type { DeliveryDetails } from '../../shipping/delivery-details';
import { DeliveryFormComponent } from '../../shipping/delivery-form.component';
import type { DeliveryInfo } from '../../shipping/delivery-form.component';
import { OrderSummaryComponent } from '../../shipping/order-summary.component';
import { RepairWarrantyCheckoutBreadcrumbsComponent } from '../checkout-breadcrumbs.component';
import { orderAmounts } from '../repair-amounts';
import type { RepairOrderDraft } from '../repair-drafts';
import { RepairOptionComponent } from '../repair-option.component';
import { RepairRequests } from '../repair-requests';

/** Where the order of a repair goes, how and to whom. That also decides about its tax. */
@Component({
  selector: 'page-repair-warranty-address',
  imports: [
    DeliveryFormComponent,
    FormRowComponent,
    HeaderNavComponent,
    OrderStepComponent,
    OrderSummaryComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
    RepairOptionComponent,
    RepairWarrantyCheckoutBreadcrumbsComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './address.page.html',
})
export class RepairWarrantyAddressPage implements OnInit {
  readonly draft = input.required<RepairOrderDraft>();

  private readonly addressUtil = inject(AddressUtil);
  private readonly alertProblem = injectProblemAlert();
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly messages = inject(Messages);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly permissions = this.generalData.getPermissions();
  protected readonly details = computed(() => this.draft().details());
  protected readonly info = signal<DeliveryInfo | undefined>(undefined);
  protected readonly options = signal<ShippingMatrixEntryWrapper[]>([]);
  protected readonly amounts = computed(() => orderAmounts(this.details()));
  /**
   * Needs both the user's permission and an option that accepts customer account numbers; before
   * an option is chosen it is false.
   */
  protected readonly takesCarrier = computed(
    () => !!this.permissions.allowCarrierNumbers && !!this.details().shippingOption?.allowCustomerCarrierAccountNumbers,
  );
  /**
   * Locked only when the order is picked up and the branch address is known; without that address
   * it stays open to changes.
   */
  protected readonly isAddressLocked = computed(
    () => !!this.details().shippingOption?.isWillCall() && !!this.addressUtil.getBranchAddress(),
  );
  /**
   * Both checks carry the same text, so a blank and a malformed address read alike to the user.
   */
  protected readonly email = new FormControl('', {
    nonNullable: true,
    validators: [withText(notBlank, INVALID_EMAIL), withText(Validators.email, INVALID_EMAIL)],
  });
  private readonly form = viewChild(DeliveryFormComponent);

  constructor() {
    // `takeUntilDestroyed` without an argument needs an injection context, hence the constructor.
    // Setting the value in `loadData` also passes through here into the draft.
    this.email.valueChanges.pipe(takeUntilDestroyed()).subscribe((email) => this.draft().change({ email }));
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Repair Warranty Address');
  }

  // What the user chooses

  protected async change(details: DeliveryDetails): Promise<void> {
    this.draft().change(details);
    if (details.shippingAddress) await this.refreshTax();
  }

  protected async chooseOption(option: ShippingMatrixEntryWrapper): Promise<void> {
    // Read before the draft changes, since afterwards the previous option is gone.
    const wasPickUp = !!this.details().shippingOption?.isWillCall();
    const isPickUp = option.isWillCall();
    this.draft().change({ shippingOption: option });
    // Carrier and account number from an earlier option must not go along with one that does not
    // take them.
    if (!option.allowCustomerCarrierAccountNumbers)
      this.draft().change({ carrierName: null, carrierAccountNumber: null });
    // The address is looked up inside the tax update, after the old tax is cleared and before the
    // new one is requested, so the tax is worked out for the right address.
    await this.refreshTax(async () => {
      if (isPickUp === wasPickUp) return;
      // A failed lookup is logged and counts as no address. Going from delivery to pick-up then
      // keeps the current address, while going from pick-up to delivery clears it.
      const address = await this.findAddress(isPickUp).catch((error) => logFault(error) ?? null);
      // The branch's own address is no place to deliver to: without a default one the user is asked.
      if (address || wasPickUp) this.draft().change({ shippingAddress: address ?? undefined });
    });
  }

  protected async checkout(): Promise<void> {
    this.email.markAsDirty();
    this.email.markAsTouched();
    // The email is marked first, so that its problem shows together with those of the form. A form
    // that is not rendered yet counts as incomplete.
    const isComplete = this.form()?.check();
    if (isComplete && this.email.valid) {
      await this.stack.open('RepairWarrantyVerifyPage', { draft: this.draft() });
      return;
    }
    const message = 'Please check to make sure you have filled out all fields.';
    await this.alertProblem({ message });
  }

  private findAddress(isPickUp: boolean): Promise<Address | null> {
    const { account, quote } = this.details();
    // If the account could not be loaded, an object with just the quote's account id takes its
    // place, so the quote must be there.
    return this.addressUtil.getDefaultAddressForCheckout(isPickUp, account ?? { Id: quote!.PCCustomerAccount! });
  }

  // The tax

  private latestTax?: object;

  private async refreshTax(prepare?: () => Promise<void>): Promise<void> {
    // Every call makes a new object, and identity alone tells the calls apart. If a second choice
    // comes during the first request, the first reply no longer matches and is dropped.
    const request = (this.latestTax = {});
    try {
      await this.messages.whileLoading('Updating tax…', () => this.loadTax(request, prepare));
    } catch {
      // A failure of an overtaken request stays silent, as a newer one is under way.
      if (request === this.latestTax) await this.tellNoTax();
    }
  }

  /** The order can go out all the same. */
  private async tellNoTax(): Promise<void> {
    await this.messages.alert({ message: 'There was an error updating the tax.' });
  }

  /** A tax for another address or another way to ship is worth nothing: it goes first. */
  private async loadTax(request = (this.latestTax = {}), prepare?: () => Promise<void>): Promise<void> {
    this.draft().change({ tax: undefined });
    await prepare?.();
    // Read only after `prepare`, which may have changed the address. If one of the four is
    // missing, no request is made and the tax stays undefined.
    const { quote, option, shippingOption, shippingAddress } = this.details();
    if (!quote || !option || !shippingOption || !shippingAddress) return;
    const tax = await this.requests.getRepairOrderTax({ quote, option, shippingOption, shippingAddress });
    if (tax && request === this.latestTax) this.draft().change({ tax });
  }

  // How it loads

  ngOnInit(): void {
    void this.load();
  }

  /** The quote's account pays, and may want a PO number. */
  private async loadAccount(): Promise<void> {
    const id = this.details().quote?.PCCustomerAccount ?? '';
    // A failure is only logged, so the page still loads without the account.
    const found = await this.generalData.getAccountById(id).catch(logFault);
    if (found?.records.length) this.draft().change({ account: found.records[0] });
  }

  private async load(): Promise<void> {
    const info = await this.loadOrLeave('Loading address data…', 'There was an error loading address data.', () =>
      this.loadData(),
    );
    if (info) this.info.set(info);
  }

  private async loadData(): Promise<DeliveryInfo> {
    // All three run side by side. `loadAccount` returns nothing and writes to the draft itself, so
    // the account is there before an address is looked up.
    const [data, profile] = await Promise.all([
      this.requests.getRepairAddressData(),
      this.generalData.getMyProfileData(),
      this.loadAccount(),
    ]);
    const before = this.details();
    this.options.set(shippingOptionsOf(data.shippingMatrixEntryWrappers));
    // The earlier choice is found again by id among the options just loaded; one that is no longer
    // offered becomes undefined.
    const shippingOption = this.options().find(({ id }) => id === before.shippingOption?.id);
    this.draft().change({ profile, contact: knownContact(before.contact, data.shippingContacts), shippingOption });
    this.email.setValue(before.email || profile.email || '');
    const isPickUp = !!shippingOption?.isWillCall();
    // An address is kept unless the way to ship has changed its kind. If pick-up was chosen before
    // and is no longer offered, `isPickUp` is false against true, and a delivery address is looked
    // up.
    if (!before.shippingAddress || isPickUp !== !!before.shippingOption?.isWillCall())
      this.draft().change({ shippingAddress: (await this.findAddress(isPickUp)) ?? undefined });
    // Caught here, because otherwise a failed tax would make the whole loading fail.
    await this.loadTax().catch((error) => {
      logFault(error);
      return this.tellNoTax();
    });
    return data;
  }
}
