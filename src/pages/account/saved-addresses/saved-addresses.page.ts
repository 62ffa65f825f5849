/*
 * Loads the saved addresses into one signal, from which the two default addresses are derived.
 * There are two ways to refresh: `getAddresses` empties the list, shows a loading message and
 * records a failure, while the late-change event swaps the list without any of these. Adding,
 * changing or removing an address happens on another page, whose result picks the confirmation and
 * triggers a full reload.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { Address } from '../../../models/address';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { orNothing } from '../../../services/request-time';
import { AccountRequests } from '../account-requests';
import type { AddressChange } from '../account-requests';

/**
 * Typed as a `Record` over `AddressChange`, so a new kind of change does not compile until it has
 * a text here.
 */
const confirmations: Record<AddressChange, string> = {
  added: 'Address has been saved.',
  changed: 'Address has been updated.',
  removed: 'Address has been removed.',
};

/** The addresses that the user keeps for orders, the default ones first. */
@Component({
  selector: 'page-saved-addresses',
  imports: [
    LoadFailedComponent,
    ActionListItemComponent,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    NgTemplateOutlet,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './saved-addresses.page.html',
  styleUrl: './saved-addresses.page.scss',
})
export class SavedAddressesPage {
  private readonly events = injectEvents();
  private readonly messages = inject(Messages);
  private readonly requests = inject(AccountRequests);
  private readonly stack = injectPageStack();

  protected readonly addressList = signal<Address[]>([]);
  protected readonly failure = signal<unknown>(undefined);
  /**
   * If several addresses carry the flag, the last one wins: with A and B both marked, B is the
   * default. Undefined when there is none.
   */
  protected readonly defaultShipping = computed(() => this.addressList().findLast((each) => each.defaultShipping));
  protected readonly defaultBilling = computed(() => this.addressList().findLast((each) => each.defaultBilling));

  constructor() {
    void this.getAddresses();
    // Works in the background: the addresses on screen stay until new ones have arrived, and
    // remain if the request yields nothing. `failure` is left as it was.
    this.events.on('addresses:changed:late', async () => {
      const addresses = await orNothing(this.requests.getSavedAddresses());
      if (addresses) this.addressList.set(addresses);
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Saved Addresses');
  }

  /** Opens an address, or an empty form for a new one. */
  protected async addEditAddress(address?: Address): Promise<void> {
    // Waits until the form page closes. No result means that nothing changed, so the reload is
    // spared.
    const change = await this.stack.open('AddEditAddressPage', { address });
    if (!change) return;
    // Not awaited, so the reload starts without waiting for the toast.
    void this.messages.toast({ message: confirmations[change], duration: 5000, buttons: ['OK'] });
    await this.getAddresses();
  }

  protected typesOf(address: Address): string[] {
    // The default label replaces the plain one. An address with `defaultShipping` and `isBilling`
    // gives 'Default Shipping' and 'Billing'; one without flags gives an empty list.
    const { defaultBilling, defaultShipping, isBilling, isShipping } = address;
    return [
      defaultShipping ? 'Default Shipping' : isShipping ? 'Shipping' : '',
      defaultBilling ? 'Default Billing' : isBilling ? 'Billing' : '',
    ].filter(Boolean);
  }

  protected async getAddresses(): Promise<void> {
    // Clears the old list and the old failure first, so a retry shows neither while it runs, and a
    // failed load leaves no outdated addresses beside the error.
    this.addressList.set([]);
    this.failure.set(undefined);
    try {
      this.addressList.set(
        await this.messages.whileLoading('Loading addresses…', () => this.requests.getSavedAddresses()),
      );
    } catch (error) {
      this.failure.set(error);
    }
  }
}
