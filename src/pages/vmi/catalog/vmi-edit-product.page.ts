/*
 * Edits the limits and the customer's part number of one product in a modal. The form is filled
 * from the product, and a valid submit compares the two limits, sends a merged copy of the product
 * and closes the modal with the reply. If saving fails, the user sees a message and the modal
 * closes without a value, which the opener can tell from a saved product.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { ModalHeaderComponent } from '../../../components/modal-header/modal-header.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import type { AccountSummary } from '../../../models/account-summary';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import type { VmiProduct } from '../../stock-work/work-records';
import { WRONG_ORDER, readLimit, wholeLimit } from '../stock-limits';
import type { Limit } from '../stock-limits';
import { VmiProductComponent } from '../vmi-product.component';
import { VmiRequests } from '../vmi-requests';
import { ProductOfferComponent } from './product-offer.component';

/** Changes how much of a product should lie there, and the customer's number for it; closes with what was saved. */
@Component({
  selector: 'page-vmi-edit-product',
  imports: [
    CheckedFormDirective,
    FormRowComponent,
    IonContent,
    IonFooter,
    ModalHeaderComponent,
    PageButtonComponent,
    ProductOfferComponent,
    ReactiveFormsModule,
    VmiProductComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <modal-header headerText="Edit Product" />
    <ion-content>
      <vmi-product displayBinLocation [product]="product()"><product-offer [product]="product()" /></vmi-product>
      <form
        #checked="checkedForm"
        autocomplete="off"
        autocorrect="off"
        spellcheck="false"
        [formGroup]="form"
        (validSubmit)="updateProduct()"
      >
        <div class="form-pair">
          <form-row label="Min Qty"><input inputmode="numeric" formControlName="MinimumQty" /></form-row>
          <form-row label="Max Qty"><input inputmode="numeric" formControlName="MaximumQty" /></form-row>
        </div>
        @if (cpnEnabled) {
          <form-row label="Customer Part Number"><input formControlName="CusPartNum" /></form-row>
        }
        <button type="submit" hidden>Update Product</button>
      </form>
    </ion-content>
    <ion-footer><page-button label="Update Product" (buttonClick)="checked.submit()" /></ion-footer>
  `,
})
export class VmiEditProductPage implements OnInit {
  /**
   * Exists for the type checker only: `declare` emits no field. It gives the page stack below the
   * type of value that this page may close with.
   */
  declare readonly closesWith: VmiProduct;
  readonly product = input.required<VmiProduct>();
  readonly account = input.required<AccountSummary>();

  private readonly messages = inject(Messages);
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly cpnEnabled = inject(GeneralDataService).getIsCpnEnabled();
  /**
   * The control names equal the product's property names, which lets the product be patched in and
   * the typed values be spread back without a mapping.
   */
  protected readonly form = new FormGroup({
    MinimumQty: new FormControl<Limit>(null, wholeLimit('Min Qty')),
    MaximumQty: new FormControl<Limit>(null, wholeLimit('Max Qty')),
    CusPartNum: new FormControl<string | null>(null),
  });

  ngOnInit(): void {
    // `patchValue` ignores the product's other properties, whereas `setValue` would throw on them.
    this.form.patchValue(this.product());
  }

  protected async updateProduct(): Promise<void> {
    // The part number is in the result even when its row is not shown. It then still has the value
    // from the product, so saving the limits does not lose it.
    const { CusPartNum, ...typed } = this.form.getRawValue();
    const MinimumQty = readLimit(typed.MinimumQty);
    const MaximumQty = readLimit(typed.MaximumQty);
    // A missing minimum counts as 0 and a missing maximum as unlimited. So 8 and 3 are refused,
    // while 5 with no maximum passes because 5 > Infinity is false. Equal limits pass too.
    if ((MinimumQty ?? 0) > (MaximumQty ?? Infinity)) {
      await this.messages.alert({ message: WRONG_ORDER });
      // The modal stays open with what was typed, so the user can correct it.
      return;
    }
    // The spread comes first so that the edited fields replace the old ones and the rest goes
    // along unchanged. A null part number becomes undefined, but an empty text stays as it is.
    const product = { ...this.product(), MinimumQty, MaximumQty, CusPartNum: CusPartNum ?? undefined };
    try {
      const updated = await this.messages.whileLoading('Updating product…', () =>
        this.requests.updateVmiQuantity(product, this.account()),
      );
      await this.stack.closeModal(updated);
    } catch (error) {
      const message = failureText(error, 'There was an error saving the product. Please try again later.');
      // The first await gives the alert, the second waits until the user has dismissed it. Without
      // the second, the modal would close while the message is still being read.
      await (await this.messages.alert({ message })).onDidDismiss();
      await this.stack.closeModal();
    }
  }
}
