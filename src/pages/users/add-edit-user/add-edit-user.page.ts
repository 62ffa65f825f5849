/*
 * Creates a user, or edits one when userId is given. What is typed here lives in userForm, while
 * contact holds the whole record, and the selected accounts, the lists and the approver's name
 * have signals of their own. The settings pages receive this state as params and close with their
 * changes, which are merged here without a request. doSave then lays the form over the contact and
 * sends it together with the role and both selections.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal, viewChild } from '@angular/core';
import type { OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { atMost, notBlank, withText } from '../../../components/checked-form/checks';
import { CustomFormItemComponent } from '../../../components/custom-form-item/custom-form-item.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { isReplyLost } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { hidingSettings, newUserContact, webOrderSummary } from '../portal-user';
import type { Role, SelectedAccountEntry, SelectedListEntry, UserContact } from '../portal-user';
import { UserRequests } from '../user-requests';
import { yesNo } from '../yes-no';

/**
 * Shared by the email and both names, so that all three show the same text when they are empty.
 */
const filledIn = withText(notBlank, 'This is a required field.');

/** A new user of the company, or one to change; closes with what was done. */
@Component({
  selector: 'page-add-edit-user',
  imports: [
    ActionListItemComponent,
    CheckedFormDirective,
    CustomFormItemComponent,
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
  templateUrl: './add-edit-user.page.html',
  styles: 'custom-form-item + .row { margin-top: 12px; border-top: 1px solid var(--zuv-line); }',
})
export class AddEditUserPage implements OnInit {
  /**
   * Exists for the type checker only, since declare leaves no field at run time. It also gives the
   * page stack below its type.
   */
  declare readonly closesWith: 'created' | 'updated';

  /** Missing for a new user. */
  readonly userId = input<string>();

  private readonly events = inject(EventBus);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly messages = inject(Messages);
  private readonly requests = inject(UserRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  /** The whole record, since saving sends all of it. The form is shown once it is here. */
  protected readonly contact = signal<UserContact | undefined>(undefined);
  /**
   * The status as it was loaded, not the switch in the form: moving the switch doesn't change it.
   * It stays false for a new user.
   */
  protected readonly userIsActive = signal(false);
  protected readonly selectedAccounts = signal<SelectedAccountEntry[]>([]);
  protected readonly selectedLists = signal<SelectedListEntry[]>([]);
  /**
   * Needed for the summary and for opening the web order settings again. doSave doesn't pass it
   * on.
   */
  private readonly approverName = signal('');
  protected readonly hasNewSettings = signal(false);

  /**
   * nonNullable keeps null out of the values, so doSave can trim the texts without checking. A new
   * user starts with what stands here: active, 'Standard', and no right to quotes, invoices or
   * VMI.
   */
  protected readonly userForm = inject(FormBuilder).nonNullable.group({
    email: ['', [filledIn, atMost(80)]],
    firstName: ['', [filledIn, atMost(40)]],
    lastName: ['', [filledIn, atMost(50)]],
    phone: ['', atMost(40)],
    fax: ['', atMost(40)],
    active: true,
    profile: 'Standard' as Role,
    canRequestQuotes: false,
    canPayInvoices: false,
    canAccessVmi: false,
    allowEditVmi: false,
  });
  /**
   * valueChanges is silent until the first change, hence the initial value. As a signal it lets
   * userName follow the typing.
   */
  protected readonly entered = toSignal(this.userForm.valueChanges, { initialValue: this.userForm.value });
  /**
   * Undefined until the contact is here, because the form isn't shown before that.
   */
  protected readonly checked = viewChild(CheckedFormDirective);
  protected readonly switches = {
    active: { ...yesNo('active', 'Active'), toggleLabels: ['Active', 'Inactive'] as [string, string] },
    canRequestQuotes: yesNo('canRequestQuotes', 'Can this user request quotes?'),
    canPayInvoices: yesNo('canPayInvoices', 'Can this user pay invoices?'),
    canAccessVmi: yesNo('canAccessVmi', 'Can this user access VMI?'),
    allowEditVmi: yesNo('allowEditVmi', 'Allow VMI to be edited?'),
  };

  /** A limited user's rights in a few words; each opens the page that changes them. */
  protected readonly limits = computed(() => {
    // May be read only once the contact is set, as taking fields from undefined would throw.
    const contact = this.contact()!;
    const { Access_Accounts__c: allAccounts, Share_Catalog__c: allLists } = contact;
    // Counts the settings whose field is truthy in the record: two of them give '2 Selected', and
    // a missing field doesn't count.
    const hidden = hidingSettings.filter(({ field }) => contact[field]).length;
    return {
      orders: webOrderSummary(contact, this.approverName()),
      accounts: allAccounts ? 'Yes' : `No, has access to ${this.selectedAccounts().length} selected accounts`,
      lists: allLists ? 'Yes' : `No, has access to ${this.selectedLists().length} lists`,
      hidden: `${hidden} Selected`,
    };
  });

  /** For the titles of the pages that it opens; empty while a new user has none. */
  private readonly userName = computed(() => {
    const { firstName = '', lastName = '' } = this.entered();
    return `${firstName} ${lastName}`.trim();
  });

  ngOnInit(): void {
    const id = this.userId();
    // Not awaited: the contact stays undefined until the reply has come. A new user needs no
    // request and gets the contact at once.
    if (id) void this.loadUser(id);
    else this.contact.set(newUserContact);
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Add/Edit User');
  }

  protected async whatAreThese(): Promise<void> {
    await this.messages.alert({
      header: 'User Profiles',
      message:
        'Administrators may create and manage other users.\n\n' +
        'Standard users have all other permissions of administrators.\n\n' +
        'Limited users have permissions as configured below.',
    });
  }

  protected async openWebOrderSettings(): Promise<void> {
    const params = { userName: this.userName(), contact: this.contact()!, approverName: this.approverName() };
    const answer = await this.stack.open('UserWebOrderSettingsPage', params);
    // Leaving that page without an answer keeps the former settings and shows no toast.
    if (!answer) return;
    this.approverName.set(answer.approverName);
    this.take(answer.settings);
  }

  protected async openAccessAccounts(): Promise<void> {
    const hasAll = !!this.contact()!.Access_Accounts__c;
    // The flag and the selection travel separately. Only the flag is part of the contact; the
    // accounts are kept in their own signal and handed over on their own in doSave. The lists
    // below work the same way.
    const params = { userName: this.userName(), hasAll, selected: this.selectedAccounts() };
    const answer = await this.stack.open('UserAccessAccountsPage', params);
    if (!answer) return;
    this.selectedAccounts.set(answer.selected);
    this.take({ Access_Accounts__c: answer.hasAll });
  }

  protected async openAccessLists(): Promise<void> {
    const hasAll = !!this.contact()!.Share_Catalog__c;
    const params = { userName: this.userName(), hasAll, selected: this.selectedLists() };
    const answer = await this.stack.open('UserAccessListsPage', params);
    if (!answer) return;
    this.selectedLists.set(answer.selected);
    this.take({ Share_Catalog__c: answer.hasAll });
  }

  protected async openAdditionalSettings(): Promise<void> {
    const settings = await this.stack.open('UserAdditionalSettingsPage', {
      userName: this.userName(),
      contact: this.contact()!,
    });
    if (settings) this.take(settings);
  }

  /** Keeps what a settings page closed with until the user is saved. */
  private take(settings: UserContact): void {
    // The new settings win over the old fields, and fields they don't mention stay. A new object
    // is made each time, which tells the computed values to update and leaves the shared
    // newUserContact unchanged.
    this.contact.update((contact) => ({ ...contact, ...settings }));
    this.hasNewSettings.set(true);
    void this.messages.toast({ message: 'User settings have been updated.', duration: 5000, buttons: ['OK'] });
  }

  protected async doSave(): Promise<void> {
    const entered = this.userForm.getRawValue();
    // The contact comes first so that the form wins where both have a field, such as an email
    // loaded earlier and edited since. Fields without a control, such as Share_Catalog__c, go out
    // as loaded or as last set by a settings page.
    const Contact: UserContact = {
      ...this.contact(),
      Email: entered.email.trim(),
      FirstName: entered.firstName.trim(),
      LastName: entered.lastName.trim(),
      Phone: entered.phone.trim(),
      Fax: entered.fax.trim(),
      Active__c: entered.active,
      Request_Quotes__c: entered.canRequestQuotes,
      Pay_Invoices__c: entered.canPayInvoices,
      Allow_Vendor_Managed_Inventory__c: entered.canAccessVmi,
      Allow_VMI_Edit__c: entered.allowEditVmi,
    };
    // Undefined for a new user, which also decides between 'created' and 'updated' at the end.
    const Id = this.userId();
    try {
      await this.messages.whileLoading('Saving user…', () =>
        this.requests.saveCustomerUser(
          this.userForm,
          { Id, Contact },
          entered.profile,
          this.selectedAccounts(),
          this.selectedLists(),
        ),
      );
    } catch (error) {
      // The page stays open with the form and the settings kept, so saving can be tried again.
      await this.messages.alert({ message: failureText(error, 'An error has occurred. Please try again.') });
      return;
    }
    await this.stack.close(Id ? 'updated' : 'created');
  }

  private resetInProgress = false;

  protected async resetPassword(): Promise<void> {
    if (this.resetInProgress) return;
    // Set before the first await, so a second tap does nothing while the question is still open or
    // the request is running.
    this.resetInProgress = true;
    try {
      const message = "Are you sure you want to reset this user's password?";
      if (!(await this.messages.confirm({ message }, 'Yes, Reset', 'Cancel'))) return;
      await this.requests.resetCustomerUserPassword(this.userId()!);
      const sent = 'A password reset email has been sent to this user.';
      await this.messages.toast({ message: sent, duration: 5000, buttons: ['OK'] });
    } catch (error) {
      // A lost reply doesn't show whether the request arrived, so this text must not claim that
      // the reset failed.
      const message = isReplyLost(error)
        ? 'The connection was lost. The password reset email may have been sent all the same.'
        : 'The password could not be reset. Please try again.';
      await this.messages.alert({ message });
    } finally {
      // Runs after Cancel and after an error too; otherwise the button would stay dead until the
      // page is opened again.
      this.resetInProgress = false;
    }
  }

  private async loadUser(id: string): Promise<void> {
    const reply = await this.loadOrLeave('Loading user…', 'There was an error loading this user', () =>
      this.requests.getUserById(id),
    );
    // Without a reply nothing is filled in, and the contact stays undefined.
    if (!reply) return;
    const { Contact } = reply.user;
    // setValue throws unless every control of userForm is given, so a new control needs a line
    // here too. Missing texts become '' and missing flags false, as the controls don't take null.
    this.userForm.setValue({
      email: Contact.Email ?? '',
      firstName: Contact.FirstName ?? '',
      lastName: Contact.LastName ?? '',
      phone: Contact.Phone ?? '',
      fax: Contact.Fax ?? '',
      active: !!Contact.Active__c,
      profile: reply.selectedRole,
      canRequestQuotes: !!Contact.Request_Quotes__c,
      canPayInvoices: !!Contact.Pay_Invoices__c,
      canAccessVmi: !!Contact.Allow_Vendor_Managed_Inventory__c,
      allowEditVmi: !!Contact.Allow_VMI_Edit__c,
    });
    this.approverName.set(reply.approvalUserName ?? '');
    this.selectedAccounts.set(reply.selectedAccounts ?? []);
    this.selectedLists.set(reply.selectedLists ?? []);
    this.userIsActive.set(!!Contact.Active__c);
    // Set last, since a contact counts as the sign that the user is here: by now the form, the
    // selections and the approver's name are in place.
    this.contact.set(Contact);
  }
}
