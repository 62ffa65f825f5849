/*
 * Collects the customer's answers and sends them with the builder's order as a quote request. The
 * form starts from the answers kept in the order or, where there are none, from the profile, and
 * each later change is written back to the order, so the answers outlast the page. Submitting goes
 * from the footer's button through the form's check to submitQuote, which clears the order only
 * after the request has gone through and then moves on to the confirmation.
 */
import { ChangeDetectionStrategy, Component, OnInit, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormBuilder, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { notBlank, withText } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { checkAnswers, injectProfileFiller, quoteAnswers } from '../../quotes/quote-answers';
import { QuoteAnswersComponent } from '../../quotes/quote-answers.component';
import { BuilderOrder } from '../builder-order';
import { BuilderRequests } from '../builder-requests';
import type { BuilderQuoteReply } from '../builder-requests';

/** Asks the branch for a quote of the builder's own order. */
@Component({
  selector: 'page-pb-customer-information',
  imports: [
    CheckedFormDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
    QuoteAnswersComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Customer Information" />
    <ion-content>
      <form
        #checked="checkedForm"
        isKept
        [formGroup]="form"
        [problemAlert]="{ message: 'Please check to make sure you have filled out all fields.' }"
        (validSubmit)="submitQuote()"
      >
        <quote-answers limited>
          <form-row label="PO Number"><input formControlName="poNumber" maxlength="20" /></form-row>
        </quote-answers>
        <form-row label="Additional Notes">
          <textarea formControlName="notes" maxlength="255" placeholder="Enter any notes here."></textarea>
        </form-row>
      </form>
    </ion-content>
    <ion-footer
      ><page-button label="Submit Quote" [disabled]="!order.count()" (buttonClick)="checked.submit()"
    /></ion-footer>
  `,
})
export class PbCustomerInformationPage implements OnInit {
  private readonly events = inject(EventBus);
  private readonly fillInProfile = injectProfileFiller();
  private readonly messages = inject(Messages);
  protected readonly order = inject(BuilderOrder);
  private readonly requests = inject(BuilderRequests);
  private readonly stack = injectPageStack();
  protected readonly checked = viewChild.required(CheckedFormDirective);

  /**
   * The kept answers have the shape of this group, so a control added here becomes part of them
   * and of what is sent. Being non-nullable, the controls go back to their first values on a
   * reset, not to null.
   */
  protected readonly form = inject(FormBuilder).nonNullable.group({
    ...quoteAnswers,
    poNumber: ['', withText(notBlank, 'Please enter a PO number.')],
    notes: '',
  });

  constructor() {
    const { isRelatedToJob, jobName } = this.form.controls;
    checkAnswers(this.form);
    // A job name belongs to one answer only, so a new answer empties it. Setting the whole form
    // triggers this as well: setValue goes through the keys in order, so jobName has to come after
    // isRelatedToJob for a kept name to last. Without an argument takeUntilDestroyed needs an
    // injection context, which is why this stands in the constructor.
    isRelatedToJob.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => jobName.setValue(''));
  }

  ngOnInit(): void {
    // Not waited for: the form can be filled in meanwhile, and the button stays disabled as long
    // as the order's count is 0.
    void this.order.load();
    const { answers } = this.order;
    // A form group's setValue throws unless it gets a value for each control and no others. The
    // kept answers meet this because they come from getRawValue of the same form. They are set
    // before the subscription below, so restoring them does not write them back.
    if (answers) this.form.setValue(answers);
    else void this.fillInProfile(this.form);
    // Whoever comes back finds what they have entered.
    this.form.valueChanges.subscribe(() => (this.order.answers = this.form.getRawValue()));
  }

  /**
   * Ionic calls this each time the page comes into view, so a return to it is published too,
   * whereas ngOnInit runs once.
   */
  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Product Builder Customer Information');
  }

  /**
   * Reached through validSubmit of the form; the button in the footer lies outside the form and
   * therefore calls submit on the directive.
   */
  protected async submitQuote(): Promise<void> {
    let reply: BuilderQuoteReply;
    try {
      // The raw value also holds the controls that are disabled, which the form's plain value
      // would leave out.
      reply = await this.messages.whileLoading('Submitting request…', () =>
        this.requests.submitProductBuilder(this.order.contents(), this.form.getRawValue()),
      );
    } catch (error) {
      // Returning here leaves the order and the answers untouched, so the user can submit again
      // from the same page.
      await this.messages.alert({ message: failureText(error, 'There was an error submitting the quote request.') });
      return;
    }
    this.events.publish('quoteRequest:submitted');
    await this.order.clear().catch(() => undefined); // the request is sent all the same
    const { quoteRequestId, quoteRequestNumber } = reply;
    await this.stack.replaceAboveFirst('ConfirmationPage', { quoteRequestId: quoteRequestId!, quoteRequestNumber });
  }
}
