import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { ContactChoice, ShippingContact } from '../delivery-details';

/** Takes the name and phone that go with a delivery, typed or of a known contact; closes with a `ContactChoice`. */
@Component({
  selector: 'page-shipping-contact',
  imports: [
    FormRowComponent,
    FormsModule,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './shipping-contact.page.html',
  styleUrl: './shipping-contact.page.scss',
})
export class ShippingContactPage {
  declare readonly closesWith: ContactChoice;
  readonly shippingName = input<string>();
  readonly shippingPhone = input<string>();
  readonly selectedContact = input<ShippingContact>();
  readonly shippingContacts = input<ShippingContact[]>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly choice = linkedSignal<ContactChoice>(() => ({
    name: this.shippingName() ?? '',
    phone: this.shippingPhone(),
    record: this.selectedContact(),
  }));
  protected readonly searchTerm = signal('');
  protected readonly displayedContacts = computed(() => matchingContacts(this.shippingContacts(), this.searchTerm()));

  constructor() {
    askBeforeLosing(() => {
      const { name, phone, record } = this.choice();
      const isGiven = name === (this.shippingName() ?? '') && (phone ?? '') === (this.shippingPhone() ?? '');
      return !record && !isGiven;
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Shipping Contact');
  }

  protected contactClicked(contact: ShippingContact): void {
    this.choice.set({ name: contact.Full_Name__c ?? '', phone: contact.Phone, record: contact });
  }

  /** What is typed is no longer the contact's. */
  protected type(change: Partial<ContactChoice>): void {
    this.choice.update((choice) => ({ ...choice, ...change, record: undefined }));
  }

  protected confirmContact(): void {
    void this.stack.close(this.choice());
  }
}

export function matchingContacts(contacts: readonly ShippingContact[] = [], term: string): ShippingContact[] {
  const has = (text?: string) => !!text?.toLowerCase().includes(term.toLowerCase());
  return contacts.filter((contact) => !term || has(contact.Full_Name__c) || has(contact.Phone));
}
