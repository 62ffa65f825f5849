/*
 * Loads an account's default VMI transaction settings into a form of four text fields and writes
 * them back. load() runs when the page is created and again from the retry control. The template
 * shows a failure first, the form once loading has succeeded, and nothing in between.
 * saveSettings() is reached both from the form's submit and from the footer button, and the page
 * closes only after the save has gone through.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { EnterEndsFieldDirective } from '../../../components/enter-ends-field.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { ScanButtonComponent } from '../../../components/scan-button/scan-button.component';
import type { AccountSummary } from '../../../models/account-summary';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { StockSettings } from '../stock-settings';

/** What the forms before an account's orders begin with. */
@Component({
  selector: 'page-vmi-default-settings',
  imports: [
    CheckedFormDirective,
    EnterEndsFieldDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    LoadFailedComponent,
    PageButtonComponent,
    ReactiveFormsModule,
    ScanButtonComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="VMI Default Settings" />
    <ion-content>
      @if (failure(); as failure) {
        <load-failed message="The settings could not be loaded." [failure]="failure" (tryAgain)="load()" />
      } @else if (isLoaded()) {
        <form enterEndsField [formGroup]="form" (validSubmit)="saveSettings()">
          <form-row label="Job #">
            <input formControlName="jobName" autocorrect="off" spellcheck="false" />
            <button beside scans="Job #" [into]="form.controls.jobName"></button>
          </form-row>
          <form-row label="PO #">
            <input formControlName="poNumber" autocorrect="off" spellcheck="false" />
            <button beside scans="PO #" [into]="form.controls.poNumber"></button>
          </form-row>
          <form-row label="Employee">
            <input formControlName="employeeNumber" autocorrect="off" spellcheck="false" />
            <button beside scans="Employee" [into]="form.controls.employeeNumber"></button>
          </form-row>
          <form-row label="Notes"><input formControlName="notes" autocorrect="off" spellcheck="false" /></form-row>
        </form>
      }
    </ion-content>
    @if (isLoaded()) {
      <ion-footer><page-button label="Save Settings" (buttonClick)="saveSettings()" /></ion-footer>
    }
  `,
})
export class VmiDefaultSettingsPage implements OnInit {
  readonly account = input.required<AccountSummary>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();
  private readonly settings = inject(StockSettings);

  /** Nothing can be saved over settings that nobody has seen. */
  protected readonly isLoaded = signal(false);
  /**
   * Holds whatever load() caught. The template tests it for truthiness, so undefined stands for no
   * failure.
   */
  protected readonly failure = signal<unknown>(undefined);
  /**
   * The controls are nullable because they are not built as nonNullable, hence the optional
   * chaining in saveSettings().
   */
  protected readonly form = new FormGroup({
    jobName: new FormControl(''),
    poNumber: new FormControl(''),
    employeeNumber: new FormControl(''),
    notes: new FormControl(''),
  });

  ngOnInit(): void {
    // The promise can be dropped here because load() catches the failures of the request itself.
    void this.load();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Default Settings');
  }

  protected async load(): Promise<void> {
    // Clearing the old failure first takes the error view away while a retry runs.
    this.failure.set(undefined);
    try {
      await this.messages.whileLoading('Loading settings…', async () => {
        const settings = await this.settings.retrieveVmiTransactionSettings(this.account().id!);
        // Missing settings become an empty object, which leaves every field at ''. A partial
        // answer such as { jobName: 'A1' } fills the job name and leaves the other three alone.
        this.form.patchValue(settings ?? {});
        // Set only after the values are in the form, so the fields never appear empty and then
        // fill. If the request throws, this is skipped and the save button stays away.
        this.isLoaded.set(true);
      });
    } catch (error) {
      this.failure.set(error);
    }
  }

  protected async saveSettings(): Promise<void> {
    // Surrounding spaces are dropped before sending: ' 12 ' goes out as '12' and a field of blanks
    // as ''. A null control value becomes undefined.
    const { jobName, poNumber, employeeNumber, notes } = this.form.getRawValue();
    const settings = {
      pcAccountId: this.account().id!,
      jobName: jobName?.trim(),
      poNumber: poNumber?.trim(),
      employeeNumber: employeeNumber?.trim(),
      notes: notes?.trim(),
    };
    try {
      await this.messages.whileLoading('Saving settings…', () => this.settings.saveDefaultSettings(settings));
    } catch (error) {
      const message = failureText(error, 'The settings could not be saved. Please try again.');
      // The page stays open after a failed save, with the typed values still in the form for
      // another attempt.
      await this.messages.alert({ message });
      return;
    }
    // The page is closed before the toast is raised, and the toast is not awaited, so the method
    // ends without waiting for the user to press OK.
    await this.stack.close();
    void this.messages.toast({ message: 'Settings have been saved.', buttons: ['OK'] });
  }
}
