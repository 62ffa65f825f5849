/*
 * Fills a form with the user's details and sends the edited values back. `getProfileData` runs
 * from the constructor and loads in two stages: the profile, without which the page closes again,
 * and then the default account, which it can do without. `saveUpdates` relies on both the form and
 * the `profile` signal, because the signal still holds the account's id when the account itself
 * could not be fetched. Refused values are listed in an alert and then passed to the form
 * directive; a successful save closes the page with `true`.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { FormBuilder, FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { AccountSummary } from '../../../models/account-summary';
import type { UserProfile } from '../../../models/user-profile';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { AccountRequests } from '../account-requests';
import { roleOf, usernameForDisplay } from '../profile';

/** The user's own details and default account; closes with true once changes to them are saved. */
@Component({
  selector: 'page-update-profile',
  imports: [
    CheckedFormDirective,
    AccountFieldComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './update-profile.page.html',
})
export class UpdateProfilePage {
  declare readonly closesWith: true;

  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(AccountRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly profile = signal<UserProfile | undefined>(undefined);
  /**
   * Read once, while the page is created, so `generalData` has to be declared above it. A profile
   * name that `roleOf` does not know gives an empty text.
   */
  protected readonly role = roleOf(this.generalData.getProfile().Name);
  /**
   * Kept as a field because a template can reach only members of its class, not imported
   * functions.
   */
  protected readonly usernameForDisplay = usernameForDisplay;
  /**
   * These controls accept null, unlike non-nullable ones, because the profile may lack any of the
   * details.
   */
  protected readonly form = inject(FormBuilder).group({
    firstName: '',
    lastName: '',
    email: '',
    phone: '',
    fax: '',
    account: new FormControl<AccountSummary | null>(null),
  });

  /**
   * Undefined until the view has been created, hence the `?.` where it is used.
   */
  protected readonly checked = viewChild(CheckedFormDirective);

  constructor() {
    void this.getProfileData();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Update Profile');
  }

  protected async saveUpdates(): Promise<void> {
    // Takes the account out of the other details, since just its id is sent and not the whole
    // summary.
    const { account, ...details } = this.form.getRawValue();
    // If the default account could not be loaded, its id is sent back unchanged.
    const defaultAccountId = account?.id ?? this.profile()?.defaultAccountId ?? null;
    // Null means saved; otherwise each record maps names to texts of what was refused.
    let problems: Record<string, string>[] | null;
    try {
      problems = await this.messages.whileLoading('Saving updates…', () =>
        this.requests.saveMyProfile({ ...details, defaultAccountId }),
      );
    } catch (error) {
      await this.messages.alert({ message: failureText(error, 'There was an issue saving your profile') });
      return;
    }
    if (!problems) await this.stack.close(true);
    else {
      // Flattens the records into one bullet per text: `[{ email: 'Invalid' }, { phone: 'Too
      // short' }]` becomes two lines. The names are dropped here but are needed again below.
      const list = problems
        .flatMap((problem) => Object.values(problem))
        .map((text) => `• ${text}`)
        .join('\n');
      const alert = await this.messages.alert({ message: `Please correct the following errors:\n\n${list}` });
      // Waits until the alert is gone before the problems are handed to the form. They are merged
      // into one object, in which a later record replaces an earlier text of the same name.
      await alert.onDidDismiss();
      this.checked()?.showProblems(Object.assign({}, ...problems));
    }
  }

  private async getProfileData(): Promise<void> {
    try {
      await this.messages.whileLoading('Loading profile…', async () => {
        const profile = await this.generalData.getMyProfileData();
        // A reply without a username counts as a failed load, and throwing sends it down the same
        // path as a failed request.
        if (profile.username === undefined) throw new Error('The user was not found');
        // Turns missing details into null, so that no control ends up holding undefined, and
        // renames `phoneNumber` to the control's name `phone`.
        const { firstName = null, lastName = null, email = null, phoneNumber: phone = null, fax = null } = profile;
        this.form.patchValue({ firstName, lastName, email, phone, fax });
        // Set before the account is looked up, so the default account's id is already there for
        // `saveUpdates` if the lookup fails.
        this.profile.set(profile);
        const lookup = this.generalData.getAccountById(profile.defaultAccountId || 'None');
        // A failed lookup is logged and treated like one without records: the account field stays
        // empty and the rest of the profile can still be edited.
        const records = (await lookup.catch(logFault))?.records ?? [];
        if (records.length) this.form.patchValue({ account: new AccountSummary(records[0]) });
      });
    } catch {
      const alert = await this.messages.alert({ message: 'There was an error loading your profile data' });
      await alert.onDidDismiss();
      // Closes only after the alert is dismissed, and without a result, so that the opener
      // confirms nothing.
      await this.stack.close();
    }
  }
}
