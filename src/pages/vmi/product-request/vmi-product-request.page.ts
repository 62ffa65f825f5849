/*
 * Gathers products in a list on the page and sends them together as one request. A valid
 * submission of the form leads to addProductToRequest, which checks the typed values and appends
 * them to the products signal; the template draws its rows from that signal and disables the
 * submit button while it is empty. submitProductRequest sends the list and then either empties it
 * and opens the confirmation, or keeps it so that the user can correct it.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { ValidatorFn } from '@angular/forms';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { required } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { wholeLimit } from '../stock-limits';
import { VmiRequests } from '../vmi-requests';
import { ProductsRefused, problemsOf, requestLine, straightQuotes, withErrors } from './requested-product';
import type { RequestedProduct } from './requested-product';

/**
 * A text control that starts empty and has to be filled; further checks come after the required
 * one. Because it is nonNullable, a reset brings it back to '' instead of null, so the raw value
 * of the form consists of strings.
 */
const field = (name: string, ...others: ValidatorFn[]) =>
  new FormControl('', {
    nonNullable: true,
    validators: [required(name), ...others],
  });

/** Asks the distributor to look after further products at an account. */
@Component({
  selector: 'page-vmi-product-request',
  imports: [
    CheckedFormDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav closes hideLogo hideCart headerText="Request New VMI Product" />
    <ion-content>
      <page-header isMidPageHeader headerText="Product Information" />
      <form
        #form="checkedForm"
        autocomplete="off"
        autocorrect="off"
        spellcheck="false"
        [formGroup]="productForm"
        [hasMore]="products().length > 0"
        [problemAlert]="{ message: 'Please check to make sure all required fields are filled out.' }"
        (validSubmit)="addProductToRequest()"
      >
        <form-row label="Catalog #"><input formControlName="catalogNumber" /></form-row>
        <form-row label="MFR"><input formControlName="manufacturerCode" /></form-row>
        <div class="form-pair">
          <form-row label="Min Qty"><input inputmode="numeric" formControlName="minQty" /></form-row>
          <form-row label="Max Qty"><input inputmode="numeric" formControlName="maxQty" /></form-row>
        </div>
        <page-button outline label="Add to Request" (buttonClick)="form.submit()" />
      </form>
      <page-header isMidPageHeader headerText="Added Products" />
      @for (product of products(); track product) {
        <div class="row" [class.failed]="product.errors">
          <span class="text">
            <strong>{{ product.catalogNumber }}</strong>
            <span class="detail">{{ product.manufacturerCode }}</span>
            @for (error of product.errors; track $index) {
              <span class="problem">{{ error }}</span>
            }
          </span>
          <span class="end">
            {{ product.minQty }} - {{ product.maxQty }}
            <span class="detail">Min-Max Qty</span>
          </span>
          <button
            type="button"
            class="remove"
            [attr.aria-label]="'Remove ' + product.catalogNumber"
            (click)="removeProduct(product)"
          >
            <ion-icon name="zuv-remove" aria-hidden="true" />
          </button>
        </div>
      } @empty {
        <p class="notice">The products that you add are listed here.</p>
      }
    </ion-content>
    @if (!isKeyboardOpen()) {
      <ion-footer>
        <page-button
          label="Submit Product Request"
          [disabled]="!products().length"
          (buttonClick)="submitProductRequest()"
        />
      </ion-footer>
    }
  `,
})
export class VmiProductRequestPage {
  readonly account = input.required<AccountSummary>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack();

  /**
   * While this is true the template leaves out the footer, and the submit button with it.
   */
  protected readonly isKeyboardOpen = inject(SoftKeyboard).isOpen;
  /**
   * Replaced by a new array on every change and not altered in place: a signal notifies only when
   * its value is a different one, and this OnPush page would otherwise go on showing the old rows.
   */
  protected readonly products = signal<RequestedProduct[]>([]);
  /**
   * Quantities remain texts in the form and in the list; wholeLimit checks them in addition to the
   * required check.
   */
  protected readonly productForm = new FormGroup({
    catalogNumber: field('Catalog #'),
    manufacturerCode: field('MFR'),
    minQty: field('Min Qty', wholeLimit('Min Qty')),
    maxQty: field('Max Qty', wholeLimit('Max Qty')),
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Product Request');
  }

  /**
   * Runs on validSubmit, so the checks of the single fields are done by then. What remains is to
   * check the product as a whole and beside those already in the list.
   */
  protected async addProductToRequest(): Promise<void> {
    const typed = this.productForm.getRawValue();
    // The quotes are straightened before the checks, so that problemsOf sees the same codes that
    // are stored and sent later. The quantities are taken over as typed.
    const product = {
      ...typed,
      catalogNumber: straightQuotes(typed.catalogNumber),
      manufacturerCode: straightQuotes(typed.manufacturerCode),
    };
    const problems = problemsOf(product, this.products());
    // All problems share one alert, with a blank line between them. The form is not reset on this
    // path, so the user can correct the entry instead of repeating it.
    if (problems.length) {
      await this.messages.alert({ message: problems.join('\n\n') });
      return;
    }
    this.products.update((products) => [...products, product]);
    // Empties the fields for the next product. The new row is not affected, because getRawValue
    // returned an object of its own.
    this.productForm.reset();
  }

  protected async removeProduct(product: RequestedProduct): Promise<void> {
    const message = 'Are you sure you want to remove this product from the request?';
    // The comparison is by reference, so of two rows with equal texts only the chosen one goes.
    // The filter works on the list as it is after the answer, not as it was when the question
    // appeared.
    if (await this.messages.confirm({ header: 'Remove Product', message }, 'Remove', 'Cancel'))
      this.products.update((products) => products.filter((other) => other !== product));
  }

  protected async submitProductRequest(): Promise<void> {
    try {
      // The account needs a pcAccountNumber by now: the exclamation mark only quiets the type
      // check and supplies no value.
      await this.messages.whileLoading('Submitting product request…', () =>
        this.requests.submitVmiProductRequest(
          this.productForm,
          this.products().map(requestLine),
          this.account().pcAccountNumber!,
        ),
      );
    } catch (error) {
      // Refused products get their problems attached, which the template prints in the row and
      // marks as failed. Any other error leaves the rows as they are; the alert below follows in
      // both cases.
      if (error instanceof ProductsRefused) this.products.set(withErrors(this.products(), error.problems));
      await this.messages.alert({ message: failureText(error, 'An error has occurred. Please try again.') });
      return;
    }
    // Reached only on success, since the catch block returns. Emptying the list before the
    // confirmation opens keeps the sent products from being offered for submission again.
    this.products.set([]);
    void this.stack.open('VmiOrderConfirmationPage', { of: 'products' });
  }
}
