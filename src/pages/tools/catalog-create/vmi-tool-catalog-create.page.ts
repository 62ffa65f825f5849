/*
 * Edits the name, status and reminder settings of a tool catalog in one form, for a new catalog or
 * for the one passed in. The presence of that input decides the headings, the labels, the starting
 * values and the request that is sent. The footer button and the hidden submit button both go
 * through the checked form, which calls save() when the entries are valid. Success closes the page
 * with the catalog the backend returned; failure shows an alert and leaves the form as it was.
 */
import { ChangeDetectionStrategy, Component, inject, input, viewChild } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FormBuilder, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { written } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ModalHeaderComponent } from '../../../components/modal-header/modal-header.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import type { VmiToolCatalog } from '../../stock-work/tool-records';
import { ToolRequests } from '../tool-requests';

/** Makes a catalog of tools or changes its settings; closes with it once it is saved. */
@Component({
  selector: 'page-vmi-tool-catalog-create',
  imports: [
    CheckedFormDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    ModalHeaderComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let entered = form.getRawValue();
    @if (catalog()) {
      <modal-header headerText="Catalog Settings" />
    } @else {
      <header-nav />
    }
    <ion-content>
      @if (!catalog()) {
        <page-header headerText="Add Tool Catalog" />
      }
      <form [formGroup]="form" [problemAlert]="problemAlert" (validSubmit)="save()">
        <page-header isMidPageHeader headerText="Catalog Information" />
        <form-row label="Name"><input formControlName="name" autocapitalize="words" enterkeyhint="done" /></form-row>
        <form-row label="Status">
          <span class="state" aria-hidden="true">{{ entered.status ? 'Active' : 'Inactive' }}</span>
          <input type="checkbox" role="switch" formControlName="status" />
        </form-row>
        <page-header isMidPageHeader headerText="Notification Preferences" />
        <p>
          Please indicate who email reminders should be sent to for each group. Separate multiple emails with a
          semi-colon (;).
        </p>
        <form-row label="Additional Email Addresses">
          <textarea formControlName="additionalEmails" inputmode="email" autocapitalize="none"></textarea>
        </form-row>
        <form-row label="Enable Reminders">
          <span class="state" aria-hidden="true">{{ entered.remindersEnabled ? 'Enabled' : 'Disabled' }}</span>
          <input type="checkbox" role="switch" formControlName="remindersEnabled" />
        </form-row>
        <button type="submit" hidden>Save</button>
      </form>
    </ion-content>
    @if (!isKeyboardOpen()) {
      <ion-footer>
        <page-button
          [label]="catalog() ? 'Update Catalog' : 'Create Tool Catalog'"
          (buttonClick)="checked().submit()"
        />
      </ion-footer>
    }
  `,
  styles: `
    p {
      margin: 0;
      padding: 24px 16px 0;
      color: var(--zuv-muted);
      font-size: 14px;
      line-height: 1.45;
    }
    .state {
      color: var(--zuv-muted);
    }
  `,
})
export class VmiToolCatalogCreatePage implements OnInit {
  /**
   * A type without a value at run time: the page stack below reads it so that close() has to be
   * given a VmiToolCatalog.
   */
  declare readonly closesWith: VmiToolCatalog;
  readonly account = input.required<AccountSummary>();
  /** The one to change; without it a new one is made. */
  readonly catalog = input<VmiToolCatalog>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  /**
   * Throws if read before the view exists. The template reads it in the click handler of the
   * footer button, when the form is already there.
   */
  protected readonly checked = viewChild.required(CheckedFormDirective);
  /**
   * Hides the footer while the keyboard is open; the form can still be sent from the keyboard
   * through its hidden submit button.
   */
  protected readonly isKeyboardOpen = inject(SoftKeyboard).isOpen;
  protected readonly problemAlert = {
    message: 'Please check to make sure all required fields are filled out correctly.',
  };
  /**
   * nonNullable keeps null out of the values, so save() can call trim() on the name without a
   * check. A new catalog starts as active with reminders off.
   */
  protected readonly form = inject(FormBuilder).nonNullable.group({
    name: ['', written('Name')],
    status: true,
    additionalEmails: '',
    remindersEnabled: false,
  });

  /**
   * Waits for the inputs, which are not set yet in the constructor. Without a catalog the defaults
   * above stay.
   */
  ngOnInit(): void {
    const catalog = this.catalog();
    if (!catalog) return;
    // All four controls must be given, or setValue throws. A catalog without isActive shows as
    // Inactive, since the value set here replaces the default of true, and missing recipients
    // become an empty text field.
    this.form.setValue({
      name: catalog.catalogName,
      status: !!catalog.isActive,
      additionalEmails: catalog.customerEmailRecipients ?? '',
      remindersEnabled: !!catalog.reminder,
    });
  }

  /**
   * Ionic calls this after each entry, so coming back from a page above counts as another view,
   * whereas ngOnInit runs once.
   */
  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Catalog Create');
  }

  protected async save(): Promise<void> {
    // Renames two controls to the names the request uses: status becomes isActive and
    // remindersEnabled becomes reminder.
    const { name, status: isActive, additionalEmails, remindersEnabled: reminder } = this.form.getRawValue();
    // Spaces around the entries are cut off, so “ Shop A ” is sent as “Shop A”. An address field
    // left empty is sent as null, which ngOnInit turns back into an empty string when the catalog
    // is opened again.
    const form = {
      catalogName: name.trim(),
      customerEmailRecipients: additionalEmails ? additionalEmails.trim() : null,
      isActive,
      reminder,
    };
    // One id decides both the loading text and the request, so the two can't disagree: with an id
    // the catalog is updated, without one it is created.
    const id = this.catalog()?.toolCatalogId;
    let saved: VmiToolCatalog;
    try {
      saved = await this.messages.whileLoading(id ? 'Updating tool catalog…' : 'Creating tool catalog…', () =>
        id
          ? this.requests.updateToolCatalog(this.account(), id, form)
          : this.requests.createToolCatalog(this.form, this.account(), form),
      );
    } catch (error) {
      // The return after the alert keeps the page open with what was entered, so the user can
      // correct it and save again. It also means that saved has a value whenever the last line is
      // reached.
      await this.messages.alert({ message: failureText(error, 'An error has occurred. Please try again.') });
      return;
    }
    // Passes on the catalog from the response, not the form's values, so the page below gets the
    // backend's state, including the id of a new catalog. Being outside the try block, a problem
    // while closing is not shown as a failed save.
    await this.stack.close(saved);
  }
}
