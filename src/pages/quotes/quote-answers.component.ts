/*
 * Draws the shared fields of a quote form without owning a form: each `formControlName` in the
 * template binds to the group of the form around it, which must therefore hold the controls of
 * `quoteAnswers`. Values and validity stay with that form, and the component reads it only to
 * decide whether to show the job field. The `limited` input caps the length of the texts and
 * brings the last selectable day forward. The job rows depend on a permission as well.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { ControlContainer, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { DateFieldComponent } from '../../components/date-field/date-field.component';
import { FormRowComponent } from '../../components/form-row/form-row.component';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';
import { today } from '../../models/day';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { JobFieldComponent } from './job-field.component';

/**
 * What the branch has to know for any quote: whom to ask, about which job, and by when. Its fields are the
 * `quoteAnswers` of the form around it. Its content stands after the contact.
 */
@Component({
  selector: 'quote-answers',
  imports: [DateFieldComponent, FormRowComponent, JobFieldComponent, PageHeaderComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  viewProviders: [{ provide: ControlContainer, useExisting: FormGroupDirective }],
  template: `
    <page-header isMidPageHeader headerText="Quote Information" />
    <p class="hint">Who should we contact about this quote?</p>
    <form-row label="Name">
      <input formControlName="name" autocomplete="name" autocapitalize="words" [maxlength]="most(61)" />
    </form-row>
    <form-row label="Phone">
      <input type="tel" formControlName="phone" autocomplete="tel" [maxlength]="most(20)" />
    </form-row>
    <form-row label="Email">
      <input type="email" formControlName="email" autocomplete="email" [maxlength]="most(60)" />
    </form-row>
    <form-row label="Fax">
      <input type="tel" formControlName="fax" placeholder="(Optional)" [maxlength]="most(20)" />
    </form-row>
    <form-row label="Additional Emails">
      <textarea
        formControlName="additionalEmails"
        maxlength="255"
        inputmode="email"
        autocapitalize="none"
        placeholder="Separate emails with a comma or semi-colon."
      ></textarea>
    </form-row>
    <ng-content />
    @if (permissions.showJobs) {
      <form-row label="Is this related to one of your existing jobs?">
        <span aria-hidden="true">{{ isRelatedToJob() ? 'Yes' : 'No' }}</span>
        <input type="checkbox" role="switch" formControlName="isRelatedToJob" />
      </form-row>
      @if (isRelatedToJob()) {
        <form-row label="Select Job"><job-field formControlName="jobName" /></form-row>
      }
    }

    <page-header isMidPageHeader headerText="When do you need the quote and materials?" />
    <div class="form-pair">
      <form-row label="Required by">
        <date-field formControlName="orderRequiredByDate" [min]="today()" [max]="lastDay()" />
      </form-row>
      <form-row label="Quote Expected">
        <date-field formControlName="quoteExpectedDate" [min]="today()" [max]="lastDay()" />
      </form-row>
    </div>
  `,
  styles: `
    :host {
      display: block;
    }
    .hint {
      margin: 0;
      padding: 12px 16px 0;
      color: var(--zuv-muted);
    }
  `,
})
export class QuoteAnswersComponent {
  /** For requests that take short texts only. */
  readonly limited = input(false, { transform: booleanAttribute });

  /**
   * Found in the elements around this one, so the component must stand inside a `[formGroup]`;
   * without one its creation fails. The view provider hands the same directive to the fields in
   * the template.
   */
  private readonly group = inject(FormGroupDirective);
  /**
   * Read once, on creation.
   */
  protected readonly permissions = inject(GeneralDataService).getPermissions();
  /**
   * Passed on as a function, so that the template asks for the day at each check and a page left
   * open past midnight moves on.
   */
  protected readonly today = today;
  /**
   * Bounds both date fields. Their earliest day is today in either case.
   */
  protected readonly lastDay = computed(() => (this.limited() ? '2040-12-31' : '2050-01-01'));

  /**
   * A method and not a `computed`: the value of a form is no signal, so a `computed` would keep
   * its first answer after the switch is turned.
   */
  protected isRelatedToJob(): boolean {
    return this.group.form.value.isRelatedToJob;
  }

  /**
   * With `limited`, `most(61)` gives 61; without it null, which takes away both the attribute and
   * Angular's length check. The additional emails do not use it and have a fixed maximum.
   */
  protected most(length: number): number | null {
    return this.limited() ? length : null;
  }
}
