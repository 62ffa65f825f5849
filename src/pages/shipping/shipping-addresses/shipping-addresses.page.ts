import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { Address } from '../../../models/address';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { ShippingRequests } from '../shipping-requests';
import type { AddressType } from '../shipping-requests';
import { listAddresses } from './address-lists';

/** Lets the user choose where an order goes or where its bill does; closes with the `Address`. */
@Component({
  selector: 'page-shipping-addresses',
  imports: [
    ActionListItemComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    NgTemplateOutlet,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './shipping-addresses.page.html',
  styleUrl: './shipping-addresses.page.scss',
})
export class ShippingAddressesPage implements OnInit {
  declare readonly closesWith: Address;
  readonly addressType = input.required<AddressType>();
  /** The order's shipping address so far. */
  readonly shippingAddress = input<Address>();
  /** The account that the order is for, if not the active one. */
  readonly accountId = input<string>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(ShippingRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly savedAddresses = signal<Address[]>([]);
  protected readonly accountAddresses = signal<Address[]>([]);
  protected readonly recentlyUsedAddresses = signal<Address[]>([]);
  protected readonly selectedAddress = signal<Address | undefined>(undefined);
  protected readonly sections = computed(() => [
    { title: 'Saved Addresses', addresses: this.savedAddresses() },
    { title: 'Account Addresses', addresses: this.accountAddresses() },
  ]);

  constructor() {
    askBeforeLosing(() => !!this.selectedAddress()?.newAddress);
  }

  ngOnInit(): void {
    void this.loadAddresses();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Shipping Addresses');
  }

  protected async useDifferentAddress(): Promise<void> {
    const address = await this.stack.open('NewAddressPage');
    if (!address) return;
    address.newAddress = true;
    this.savedAddresses.update((addresses) => [address, ...addresses]);
    this.selectedAddress.set(address);
  }

  protected removeRecentlyUsedAddress(removed: Address): void {
    const id = removed.checkoutAddressId!;
    // The address goes from the list at once; one that comes back another time can be removed again.
    this.requests.deleteRecentlyUsedAddress(this.addressType(), id).catch(logFault);
    this.recentlyUsedAddresses.update((addresses) => addresses.filter((address) => address.checkoutAddressId !== id));
  }

  protected confirmAddress(): void {
    void this.stack.close(this.selectedAddress());
  }

  private async loadAddresses(): Promise<void> {
    try {
      const reply = await this.messages.whileLoading('Loading addresses…', () =>
        this.requests.getSavedAndRecentlyUsedAddresses(this.addressType(), this.accountId()),
      );
      const lists = listAddresses(reply, this.addressType(), this.shippingAddress());
      // An address may have been typed while the lists were on their way.
      this.savedAddresses.update((typed) => [...typed, ...lists.saved]);
      this.accountAddresses.set(lists.account);
      this.recentlyUsedAddresses.set(lists.recentlyUsed);
      this.selectedAddress.update((typed) => typed ?? lists.selected);
    } catch {
      const alert = await this.messages.alert({ message: 'There was an error loading your saved addresses' });
      await alert.onDidDismiss();
      await this.stack.close();
    }
  }
}
