/*
 * Collects a name, an address, a subject and a message, and sends them to the branch. The footer
 * button submits the checked form, whose `validSubmit` leads to `submitEmail`. That sends behind a
 * loading message and then either closes the page with true, which the contact page waits for, or
 * explains the failure and stays open.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormBuilder, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { isReplyLost } from '../../../services/backend-error';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { ContactRequests } from '../contact-requests';

/** Writes to the branch; closes with true once the message is sent. */
@Component({
  selector: 'page-email-form',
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
  template: `
    <header-nav />
    <ion-content>
      <page-header headerText="Email Us" />
      <form #form="checkedForm" [formGroup]="model" (validSubmit)="submitEmail()">
        <form-row label="Name"><input formControlName="name" autocomplete="name" autocapitalize="words" /></form-row>
        <form-row label="Email">
          <input type="email" formControlName="email" autocomplete="email" />
        </form-row>
        <form-row label="Subject"><input formControlName="subject" /></form-row>
        <form-row label="Message">
          <textarea formControlName="message" placeholder="Write your question here."></textarea>
        </form-row>
      </form>
    </ion-content>
    <ion-footer>
      <page-button label="Submit Email" (buttonClick)="form.submit()" />
    </ion-footer>
  `,
  styles: 'textarea { height: 100px; }',
})
export class EmailFormPage {
  /**
   * `declare` creates no field at run time, so there is no value to read here. The type alone
   * matters: it makes the stack below accept true as the closing value.
   */
  declare readonly closesWith: true;

  private readonly messages = inject(Messages);
  private readonly requests = inject(ContactRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  /**
   * `nonNullable` keeps the four values plain strings: a reset brings back '' rather than null.
   */
  protected readonly model = inject(FormBuilder).nonNullable.group({ name: '', email: '', subject: '', message: '' });

  protected async submitEmail(): Promise<void> {
    // `getRawValue` has all four fields, whereas the type of `value` would make each of them
    // optional.
    const { name, email, subject, message } = this.model.getRawValue();
    try {
      // The catch below depends on `whileLoading` passing on a failure of the request.
      await this.messages.whileLoading('Sending email…', () =>
        this.requests.submitContactUsForm(name, email, subject, message),
      );
    } catch (error) {
      // This `message` is the text of the alert and hides the user's own only inside the catch.
      // When the reply is lost, the request may have arrived, so the text doesn't invite a second
      // try that could send the email twice.
      const message = isReplyLost(error)
        ? 'The connection was lost. Your email may have been sent all the same.'
        : 'Your email could not be sent. Please try again.';
      await this.messages.alert({ message });
      // Leaves the page open with everything the user has typed still in the form.
      return;
    }
    // Reached only after a successful send; the contact page answers this true with its toast.
    await this.stack.close(true);
  }
}
