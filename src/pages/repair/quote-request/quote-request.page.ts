/*
 * Collects the contact, account, job and dates for a repair request and submits it. Each change of
 * the form is written into the draft, which is at once the source for restoring the form and the
 * data that `send` submits. That is why the answers outlast a step back to the product page. After
 * success the confirmation takes this page's place; after a failure the user stays here with
 * everything still filled in.
 */
import { ChangeDetectionStrategy, Component, OnInit, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { withText } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { AccountSummary } from '../../../models/account-summary';
import { fileNameOf } from '../../../models/photo-file';
import { BackendError, reasonGiven } from '../../../services/backend-error';
import { DataUtil } from '../../../services/data-util';
import { CameraUtil } from '../../../services/device/camera-util';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { checkAnswers, injectProfileFiller, quoteAnswers } from '../../quotes/quote-answers';
import { QuoteAnswersComponent } from '../../quotes/quote-answers.component';
import { foundProduct } from '../repair-drafts';
import type { RepairRequestDetails, RepairRequestDraft } from '../repair-drafts';
import { RepairProductComponent } from '../repair-product.component';
import { RepairRequests } from '../repair-requests';
import type { RepairQuoteSubmitResult } from '../repair-requests';

/** The last step of a request: whom to ask, for which account and job, and by when. */
@Component({
  selector: 'page-repair-warranty-quote-request',
  imports: [
    AccountFieldComponent,
    CheckedFormDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    PageButtonComponent,
    PageHeaderComponent,
    QuoteAnswersComponent,
    ReactiveFormsModule,
    RepairProductComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Repair/Warranty Request" />
      @let details = draft().details();
      <button type="button" class="row" (click)="editProduct()">
        <repair-product
          [picture]="picture(details)"
          [catalogNumber]="details.catalogNumber"
          [serialNumber]="details.serialNumber"
          [manufacturerCode]="details.manufacturerCode"
        />
        <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
      </button>
      <form
        #checked="checkedForm"
        isKept
        [formGroup]="form"
        [problemAlert]="{ message: 'Please check to make sure you have filled out all fields.' }"
        (validSubmit)="submitRequest()"
      >
        <quote-answers limited>
          <form-row label="Account #"><account-field formControlName="account" hideAll /></form-row>
        </quote-answers>
        <button type="submit" hidden>Submit Request</button>
      </form>
    </ion-content>
    <ion-footer><page-button label="Submit Request" (buttonClick)="checked.submit()" /></ion-footer>
  `,
  styles: `
    form {
      padding-bottom: 24px;
    }
  `,
})
export class RepairWarrantyQuoteRequestPage implements OnInit {
  readonly draft = input.required<RepairRequestDraft>();

  private readonly camera = inject(CameraUtil);
  private readonly events = injectEvents();
  private readonly fillInProfile = injectProfileFiller();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  /**
   * `nonNullable` makes a reset return to the initial values instead of null. The account still
   * allows null, so that the field can start empty; the required check then holds back the submit.
   */
  protected readonly form = inject(FormBuilder).nonNullable.group({
    ...quoteAnswers,
    account: [null as AccountSummary | null, withText(Validators.required, 'Please choose an account.')],
  });

  constructor() {
    const { isRelatedToJob, jobName } = this.form.controls;
    checkAnswers(this.form);
    // Angular doesn't check a control again when a sibling changes, so the job name is checked
    // anew whenever this switch does. `emitEvent: false` keeps that check from emitting, so one
    // change of the switch writes to the draft once, not twice.
    isRelatedToJob.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(() => jobName.updateValueAndValidity({ emitEvent: false }));
    // `getRawValue` includes disabled controls, which the emitted value would leave out. `draft()`
    // is read inside the callback because the required input isn't set yet while the constructor
    // runs. Subscribing this early means that the values patched in by `ngOnInit` reach the draft
    // too.
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.draft().change(this.form.getRawValue()));
  }

  ngOnInit(): void {
    const details = this.draft().details();
    // A defined name means that the form has written to this draft before. The comparison is with
    // undefined on purpose: a name that the user has emptied still counts, and the profile must
    // not fill it in again.
    if (details.name !== undefined) {
      // `patchValue` skips the draft's keys that have no control here, such as `catalogNumber`;
      // `setValue` would throw on them.
      this.form.patchValue(details);
      return;
    }
    const account = this.generalData.getActiveAccount();
    // This patch emits, so from here on the draft holds the form's values and a later visit takes
    // the branch above. Without an active account the user has to choose one.
    this.form.patchValue({ account: account ? new AccountSummary(account) : null });
    void this.fillInProfile(this.form);
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyQuoteRequest');
  }

  protected picture(details: Partial<RepairRequestDetails>): string | null | undefined {
    // The user's own photo goes before the catalog's. `foundProduct` drops the product once the
    // typed data differ: for a product found as AB1 and a typed AB2 there is no thumbnail.
    return DataUtil.getSanitizedFileUrl(details.photo) ?? foundProduct(details)?.thumbnailUrl;
  }

  /** The page below has all of it. */
  protected editProduct(): void {
    void this.stack.close();
  }

  protected async submitRequest(): Promise<void> {
    let responseData: RepairQuoteSubmitResult;
    try {
      // `send` reads the photo as well, so a photo that can't be read ends in the same `catch` as
      // a failed request.
      responseData = await this.messages.whileLoading('Submitting request…', () => this.send());
    } catch (error) {
      const failed = 'There was an error submitting the quote request.';
      const isRefused = error instanceof BackendError && error.status === 400; // such as for one of the addresses
      // Only a refusal with status 400 has its reason shown; for other errors `isRefused` is false
      // and `||` turns that into an empty text. `trim` then removes the blank line that would be
      // left hanging after the first sentence.
      const reason = (isRefused && reasonGiven(error, { alwaysForUsers: true })) || '';
      await this.messages.alert({ message: failureText(error, `${failed}\n\n${reason}`.trim()) });
      return;
    }
    // Stands outside the `try`, so that trouble while navigating isn't reported as a failed
    // submission when the request has already gone through. Replacing pages, instead of opening
    // one more, keeps the submitted form from lying beneath the confirmation.
    await this.stack.replaceAboveFirst('RepairWarrantyQuoteRequestConfirmationPage', { responseData });
  }

  private async send(): Promise<RepairQuoteSubmitResult> {
    // The draft's fields may be unset by type. The cast relies on the form's checks, since the
    // template calls `submitRequest` only on `validSubmit`.
    const details = this.draft().details() as RepairRequestDetails;
    const { photo } = details;
    if (!photo) return this.requests.submitRepairWarrantyQuote(this.draft(), details);
    // The draft carries the photo's address and not its content, so the file is read only now, at
    // submission. Without a photo the method has already returned, leaving the file argument out.
    const fileBody = await this.camera.getBase64FromImageFile(photo, true);
    return this.requests.submitRepairWarrantyQuote(this.draft(), details, { filename: fileNameOf(photo), fileBody });
  }
}
