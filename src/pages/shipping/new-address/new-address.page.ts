import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { FormBuilder, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { notBlank, withText } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { Address } from '../../../models/address';
import { inferCountry } from '../../../models/country';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';

/** Takes an address that is neither saved nor recently used; closes with the `Address`. */
@Component({
  selector: 'page-new-address',
  imports: [
    CheckedFormDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './new-address.page.html',
})
export class NewAddressPage {
  declare readonly closesWith: Address;
  private readonly destroyRef = inject(DestroyRef);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly generalData = inject(GeneralDataService);
  private readonly permissions = this.generalData.getPermissions();
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly stateLabel = this.generalData.getStateLabel();
  protected readonly states = signal<readonly string[] | undefined>(undefined);
  /** Other countries' postal codes have letters. */
  protected readonly zipKeyboard =
    this.permissions.allowCanadianAddresses || this.permissions.allowMexicanAddresses ? 'text' : 'numeric';

  protected readonly addressForm = inject(FormBuilder).nonNullable.group({
    address1: ['', withText(notBlank, 'Please enter an address.')],
    address2: [''],
    city: ['', withText(notBlank, 'Please enter a city.')],
    state: ['', withText(notBlank, 'Please select a state.')],
    zip: ['', withText(notBlank, 'Please enter a zip.')],
  });
  private readonly state = signal('');
  protected readonly country = computed(() => {
    const states = this.states() ?? [];
    return inferCountry(states, states.indexOf(this.state()));
  });

  constructor() {
    this.addressForm.controls.state.valueChanges.subscribe((state) => this.state.set(state));
    void this.loadStates();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'New Address');
  }

  protected async useThisAddress(): Promise<void> {
    const { address1, address2, city, state, zip } = this.addressForm.getRawValue();
    const address = new Address({});
    address.addressLine1 = address1;
    address.addressLine2 = address2 || undefined;
    address.state = state;
    address.city = city;
    address.country = this.country();
    address.zip = zip;
    await this.stack.close(address);
  }

  private async loadStates(): Promise<void> {
    try {
      this.states.set(await this.generalData.getStates());
    } catch (error) {
      logFault(error);
      if (this.destroyRef.destroyed) return;
      const alert = await this.messages.alert({ subHeader: 'There was an error loading the form' });
      await alert.onDidDismiss();
      await this.stack.close();
    }
  }
}
