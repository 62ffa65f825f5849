/*
 * Shows how to reach the branch, from two sources: the website record, read directly, and the
 * sales contacts and public addresses, which `getData` fetches. Computed signals join the two, so
 * a late answer simply updates the display. The map reports back to the page: a found place is
 * kept for directions, and a failure withdraws the address from the map until the network returns.
 * Loading starts with the page, and its event handlers repeat it only after a failure.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent, IonIcon, IonSpinner } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { Address } from '../../../models/address';
import { logFault } from '../../../services/backend-error';
import { DeviceUtil } from '../../../services/device-util';
import { GoogleMapsService } from '../../../services/device/google-maps.service';
import type { Place } from '../../../services/device/google-maps.service';
import { PhoneUtil } from '../../../services/device/phone-util';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BranchAddressComponent } from '../branch-address.component';
import { ContactRequests } from '../contact-requests';
import type { ContactUsData } from '../contact-requests';
import { ProfitCenterContact, SalesPerson } from '../profit-center-contact';
import { GoogleMapComponent } from './google-map.component';

/** The user's branch: where it is, when it is open, and whom to call. */
@Component({
  selector: 'page-contact',
  imports: [
    LoadFailedComponent,
    BranchAddressComponent,
    GoogleMapComponent,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    IonSpinner,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './contact.page.html',
  styleUrl: './contact.page.scss',
})
export class ContactPage {
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly maps = inject(GoogleMapsService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(ContactRequests);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly isTablet = inject(DeviceUtil).isTablet();
  private readonly data = signal<ContactUsData | undefined>(undefined);
  protected readonly isLoading = signal(false);
  protected readonly failure = signal<unknown>(undefined);
  /** A tab lives for days. */
  private readonly today = signal(new Date());

  /**
   * Until the load succeeds the list of addresses is empty, while the fields from the website are
   * there already.
   */
  protected readonly contactInformation = computed(
    () => new ProfitCenterContact(this.generalData.getWebsite(), this.data()?.publicEmailAddresses ?? []),
  );
  protected readonly hoursToday = computed(() => this.contactInformation().hoursOn(this.today()));
  /**
   * Inside sales come before outside sales, and whoever is missing is left out. The branch's phone
   * goes along as the fallback for someone without a number.
   */
  protected readonly salesPeople = computed(() =>
    [this.data()?.insideSalesPerson, this.data()?.outsideSalesPerson]
      .filter((record) => !!record)
      .map((record) => new SalesPerson(record, this.contactInformation().activePCPhone)),
  );

  protected readonly mapLoadFailure = signal(false);
  /**
   * Undefined when maps are not available, when the map has failed, or when the website yields no
   * address.
   */
  protected readonly addressOnMap = computed(() => {
    const address = Address.createNew(this.generalData.getWebsite());
    return this.maps.isAvailable() && !this.mapLoadFailure() ? address?.addressString() : undefined;
  });
  /**
   * Filled once the map has found the address; until then `startExternalMap` does nothing.
   */
  private readonly place = signal<Place | undefined>(undefined);

  // What the user can do

  protected readonly dialPhone = PhoneUtil.callNumber;

  protected contactDetails(): void {
    void this.stack.open('ContactDetailsPage', { contactInformation: this.contactInformation() });
  }

  protected startExternalMap(): void {
    const place = this.place();
    if (place) this.maps.startDirections(place);
  }

  protected async emailForm(): Promise<void> {
    // The form closes with true only after a successful send, and the toast hangs on that value.
    const isSent = await this.stack.open('EmailFormPage');
    if (isSent) await this.messages.toast({ message: 'Email Sent.', duration: 5000, buttons: ['OK'] });
  }

  protected gotGeoCords(place: Place): void {
    this.place.set(place);
  }

  // How it loads

  constructor() {
    // A constructor can't wait. `getData` catches a failed request itself, so the dropped promise
    // doesn't reject because of one.
    void this.getData();
    this.events.on('network:online', () => {
      // Makes `addressOnMap` give the address again, so that the map gets another chance.
      this.mapLoadFailure.set(false);
      // Data that arrived earlier is not fetched again. As `getData` clears the failure when it
      // starts, coming online during a repeated load doesn't start another.
      if (this.failure()) void this.getData();
    });
  }

  ionViewWillEnter(): void {
    // Left open on Friday and entered again on Saturday, the page now gives Saturday's hours.
    this.today.set(new Date());
    if (this.failure()) void this.getData();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Contact Us');
  }

  /** The branch can be reached meanwhile: only the sales contacts are still missing. */
  protected async getData(): Promise<void> {
    this.isLoading.set(true);
    // Cleared before the request, so an old failure is not shown next to a new attempt.
    this.failure.set(undefined);
    try {
      // Assigned only on success: a failed repeat leaves the earlier contacts in place.
      this.data.set(await this.requests.getContactUsData());
    } catch (error) {
      logFault(error);
      this.failure.set(error);
    }
    // Reached after success and failure alike, because the catch above doesn't throw again.
    this.isLoading.set(false);
  }
}
