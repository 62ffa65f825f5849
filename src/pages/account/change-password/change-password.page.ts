/*
 * Checks a new password in two steps: `passwordProblem` compares the two fields on the device,
 * then the request lets the organisation accept or refuse it. Submitting through the footer button
 * or the form's own hidden button ends in `saveNewPassword`, provided the form directive reports a
 * valid submit. Refusals and failures are both turned into one list of texts for a single alert,
 * and the page stays open with what was typed. Only a save without problems closes the page, and
 * the `true` it hands back lets the opener confirm the change.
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
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { AccountRequests } from '../account-requests';
import { passwordProblem } from '../profile';

/**
 * Has no full stop because it can stand alone as the alert; the place that adds a second sentence
 * puts the stop in.
 */
const FAILED = 'There was an error saving your new password';

/** Takes a new password; closes with true once it is saved. */
@Component({
  selector: 'page-change-password',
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
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Change Password" />
      <p class="explanation">
        To change your password, please fill in the fields below. Your password must be at least 8 characters and be a
        mix of numbers, letters, and symbols.
      </p>
      <form #checked="checkedForm" [formGroup]="form" (validSubmit)="saveNewPassword()">
        <form-row label="New">
          <input type="password" formControlName="newPassword" placeholder="New Password" autocomplete="new-password" />
        </form-row>
        <form-row label="Confirm">
          <input
            type="password"
            formControlName="newPasswordConfirm"
            placeholder="Confirm New Password"
            autocomplete="new-password"
          />
        </form-row>
        <button type="submit" hidden>Save New Password</button>
      </form>
    </ion-content>
    <ion-footer><page-button label="Save New Password" (buttonClick)="checked.submit()" /></ion-footer>
  `,
  styles: `
    .explanation {
      margin-block: 0;
      padding: 16px;
      border-bottom: 1px solid var(--zuv-line);
    }
  `,
})
export class ChangePasswordPage {
  /**
   * Exists for the compiler only, since `declare` creates no field at run time. It types the
   * result that `stack.close` accepts below.
   */
  declare readonly closesWith: true;

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(AccountRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  /**
   * Non-nullable controls fall back to '' rather than null on reset, so `passwordProblem` can call
   * `trim` on both values.
   */
  protected readonly form = inject(FormBuilder).nonNullable.group({ newPassword: '', newPasswordConfirm: '' });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Change Password');
  }

  /** The organisation checks how strong the password is. */
  protected async saveNewPassword(): Promise<void> {
    const { newPassword, newPasswordConfirm } = this.form.getRawValue();
    // Stops here when both fields are blank or when they differ: 'abc' and 'abd' give 'Passwords
    // do not match', and no request is sent.
    const problem = passwordProblem(newPassword, newPasswordConfirm);
    if (problem) {
      await this.messages.alert({ message: problem });
      return;
    }
    // Null means saved. A list means not saved, or not known to be, and an empty list means that
    // there is no reason to show.
    let problems: string[] | null;
    try {
      problems = await this.messages.whileLoading('Saving password…', () => this.requests.changePassword(newPassword));
    } catch (error) {
      // A lost reply leaves open whether the change went through, so the user is told both halves.
      // Any other error becomes an empty list.
      problems = isReplyLost(error) ? [`${FAILED}.`, 'It may have been changed all the same.'] : [];
    }
    // Tests for null, not for length: an empty list is truthy and has to reach the alert, where
    // joining it gives '' and `FAILED` takes its place.
    if (problems) await this.messages.alert({ message: problems.join('\n\n') || FAILED });
    else await this.stack.close(true);
  }
}
