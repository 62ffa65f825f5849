/*
 * Opening the page starts a draft request through `QuoteRequests`; the `request` resource keeps
 * its id, which adding, removing, reading and submitting items all need. Whatever is read or
 * removed ends in `showItems`, which keeps the list and the validated item count in step. The
 * contact fields are filled from the profile meanwhile, without holding up the draft. Submitting
 * ends in one of three ways: an error of unknown outcome, a refusal with texts to show, or a
 * success that replaces the page with the confirmation.
 */
import { ChangeDetectionStrategy, Component, inject, input, resource, signal, viewChild } from '@angular/core';
import { FormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { logFault } from '../../../services/backend-error';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { INVALID_EMAIL, fillInProfile, quoteAnswers } from '../quote-answers';
import { QuoteAnswersComponent } from '../quote-answers.component';
import { QuoteRequests } from '../quote-requests';
import type { IncludedQuoteItem } from '../quote-requests';

const INVALID_EMAILS = 'Please enter a valid list of comma and/or semicolon delimited email addresses.';

const NOT_CONFIRMED =
  'Your request was not confirmed. Please check your connection and try again: it will not be submitted twice.';
/**
 * Shown when the answers that come back with a success differ from those just sent.
 */
const SUBMITTED_BEFORE =
  'Your first try has worked after all: your request was submitted without your latest changes. Please tell your branch' +
  ' about them.';

/** Asks the branch for a quote: for what is in the cart, in a list, or for items that the user adds here. */
@Component({
  selector: 'page-build-quote',
  imports: [
    ActionListItemComponent,
    CheckedFormDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    LoadFailedComponent,
    PageButtonComponent,
    PageHeaderComponent,
    QuoteAnswersComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './build-quote.page.html',
  styleUrl: './build-quote.page.scss',
})
export class BuildQuotePage {
  /** The cart or list whose items are to be quoted. */
  readonly cartId = input<string>();
  /** Set when the user asks for a quote for the active cart, which then becomes part of the request. */
  readonly fromCart = input<boolean>();

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack();
  protected readonly checked = viewChild(CheckedFormDirective);

  protected readonly quoteItems = signal<IncludedQuoteItem[]>([]);
  /** The user has added some here. */
  protected readonly hasNewItems = signal(false);
  /** The items have changed and could not be read again. */
  protected readonly itemsFailure = signal<unknown>(undefined);
  /**
   * The user does not type `itemCount`: `showItems` sets it to the length of the list. With 0
   * items `Validators.min(1)` makes the form invalid, with 1 it passes, so the item rule is
   * checked like that of any other field.
   */
  protected readonly form = inject(FormBuilder).nonNullable.group({
    itemCount: [0, Validators.min(1)],
    ...quoteAnswers,
    notes: '',
  });

  /** Opening the page creates the request as a draft. */
  protected readonly request = resource({
    // The params are an object even when there is no cart, because a resource stays idle if they
    // are undefined. A change of `cartId` runs the loader again and so starts another request.
    params: () => ({ cartId: this.cartId() }),
    loader: ({ params: { cartId } }) =>
      this.messages.whileLoading('Setting up quote…', async () => {
        const { quoteRequestId, items } = await this.requests.startQuoteRequest(cartId);
        // The items are set before the id is returned, so they are in place by the time the
        // resource has its value. A reply without items counts as an empty list.
        this.showItems(items ?? []);
        return quoteRequestId;
      }),
  });

  constructor() {
    void this.fillInProfile();
    // Events about other requests are ignored. `hasValue()` has to come first, since reading
    // `value()` of a resource that has failed throws.
    this.events.on(
      'quoteRequest:itemsChanged',
      (id) => this.request.hasValue() && id === this.request.value() && this.showLateItems(),
    );
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Request');
  }

  // Items

  protected async addItemsToQuote(): Promise<void> {
    const quoteRequestId = this.request.value()!;
    // The list on screen may lag behind the request, so it is read again before the user adds to
    // it. If that fails, `loadItems` has set `itemsFailure` and the page for adding does not open.
    if (this.requests.mayHaveOtherItems(quoteRequestId)) await this.loadItems();
    if (this.itemsFailure()) return;
    const isAdded = await this.stack.open('AddQuoteItemsPage', { quoteRequestId });
    // Coming back without an addition normally ends here. If the request may still hold items that
    // are not shown, the code goes on as if some had been added and reads the list again, but
    // without the toast, which needs a definite addition and a successful read.
    if (!isAdded && !this.requests.mayHaveOtherItems(quoteRequestId)) return;
    this.hasNewItems.set(true);
    await this.loadItems();
    if (isAdded && !this.itemsFailure()) this.displayToast('Item(s) added to quote.');
  }

  /**
   * Does not reject when reading fails: the error goes into `itemsFailure`, which callers have to
   * check afterwards. The former items stay in `quoteItems` until a later read succeeds, and that
   * also clears the failure.
   */
  protected async loadItems(): Promise<void> {
    try {
      const items = await this.messages.whileLoading('Loading quote items…', () =>
        this.requests.reviewItems(this.request.value()!),
      );
      this.showItems(items);
      this.itemsFailure.set(undefined);
    } catch (error) {
      this.itemsFailure.set(error);
    }
  }

  /** Something that seemed to have failed has worked after all. */
  private async showLateItems(): Promise<void> {
    // Runs without a loading message, as the user did not ask for it. If nothing comes back, the
    // list stays as it is.
    const items = await this.requests.retrieveQuoteRequest(this.request.value()!).catch(logFault);
    if (items) this.showItems(items);
  }

  protected async deleteQuoteItem(id: string): Promise<void> {
    try {
      await this.messages.whileLoading('Deleting quote item…', () =>
        this.requests.removeItemFromQuoteRequest(id, this.request.value()!),
      );
      // The row goes only after the service has removed the item, and without reading the list
      // again. Removing the last one brings `itemCount` to 0, which makes the form invalid.
      this.showItems(this.quoteItems().filter((item) => item.quoteRequestLine.Id !== id));
      this.displayToast('Row(s) removed.');
    } catch (error) {
      const message = failureText(error, 'The item could not be removed. Please try again.');
      await this.messages.alert({ message });
    }
  }

  /**
   * Items should be set only through here: setting the signal alone would leave `itemCount`, and
   * with it the validity of the form, at the old number.
   */
  private showItems(items: IncludedQuoteItem[]): void {
    this.quoteItems.set(items);
    this.form.patchValue({ itemCount: items.length });
  }

  private displayToast(message: string): void {
    void this.messages.toast({ message, duration: 5000, buttons: ['OK'] });
  }

  // Answers

  private async fillInProfile(): Promise<void> {
    const profile = await this.generalData.getMyProfileData().catch(logFault);
    if (profile) fillInProfile(this.form, profile);
  }

  protected async submitRequest(): Promise<void> {
    // A copy of the answers as they are now. It is both what is sent and what the reply is
    // compared with below.
    const answers = this.form.getRawValue();
    // A job that was chosen before the switch was turned off is still in the form. Only the copy
    // is emptied, so the choice is there again if the user turns the switch back on.
    if (!answers.isRelatedToJob) answers.jobName = '';
    const quoteRequestId = this.request.value()!;
    let reply;
    try {
      reply = await this.messages.whileLoading('Submitting quote…', () =>
        this.requests.submitQuoteRequest(quoteRequestId, answers, this.fromCart() ? this.cartId() : undefined),
      );
    } catch (error) {
      // An error leaves open whether the request has arrived. The page stays with its draft id and
      // answers, so that the next try is for the same request.
      await this.messages.alert({ message: failureText(error, NOT_CONFIRMED, NOT_CONFIRMED) });
      return;
    }
    if (!reply.success) {
      await this.showRefusal(reply.errorMessages ?? []);
      return;
    }
    const { quoteRequestNumber } = reply;
    const emails = reply.answers.additionalEmails;
    // If an earlier try went through with the note "A" and the user now sends "B", the reply holds
    // "A" and the texts differ. The comparison covers the order of the keys as well as their
    // values, so both objects must list them alike. The addresses for the confirmation are taken
    // from the reply too, as those are the ones submitted.
    if (JSON.stringify(reply.answers) !== JSON.stringify(answers)) {
      const alert = await this.messages.alert({ message: SUBMITTED_BEFORE });
      // Without this wait the confirmation would take the place of the page while the alert is
      // still open.
      await alert.onDidDismiss();
    }
    // The cart can have led here from above another form, which stays.
    await this.stack.replaceTop('QuoteRequestConfirmationPage', { quoteRequestNumber, emails, quoteRequestId });
  }

  /** A refused email address is named by its field; any other problem is a text for the user. */
  private async showRefusal(errorMessages: string[]): Promise<void> {
    const problems: Record<string, string> = {};
    const others: string[] = [];
    for (const text of errorMessages) {
      // The test heeds case: "additionalEmails" has a capital E and does not contain "email", so
      // it reaches the second branch. A text with both words goes to the first.
      if (text.includes('email')) problems['email'] = INVALID_EMAIL;
      else if (text.includes('additionalEmails')) problems['additionalEmails'] = INVALID_EMAILS;
      else others.push(text);
    }
    const isUnexplained = !errorMessages.length;
    // No texts at all give the general message. If every text belongs to a field, `others` is
    // empty, the joined message is too, and no alert opens. One field text and two others give an
    // alert of two lines.
    const message = isUnexplained ? 'Your request was refused. Please check it and try again.' : others.join('\n');
    // The alert is closed before the fields are marked, so the two do not compete for the user's
    // attention.
    if (message) await (await this.messages.alert({ message })).onDidDismiss();
    this.checked()?.showProblems(problems);
  }
}
