/*
 * Lets the user narrow a report by dates and account and, where the report supports it, by PO
 * number and job name. The filter in force comes in as an input and is handed with the form to
 * filter-form, which frames the fields; the two date controls check each other through their
 * common group.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { ValidatorFn } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { DateFieldComponent } from '../../../components/date-field/date-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import type { AccountSummary } from '../../../models/account-summary';
import type { VmiReportFilter } from '../report-requests';
import { VmiAccounts } from '../vmi-accounts';

/** One day alone is no range. */
const neededBeside =
  (other: string, problem: string): ValidatorFn =>
  ({ value, parent }) =>
    !value && parent?.get(other)?.value ? { problem } : null;

/** Which entries a report shows. */
@Component({
  selector: 'page-vmi-report-filter',
  imports: [AccountFieldComponent, DateFieldComponent, FilterFormComponent, FormRowComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form headerText="Filter Items" [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="From Date"><date-field format="M/dd/yyyy" formControlName="fromDateFilter" /></form-row>
      <form-row label="To Date"><date-field format="M/dd/yyyy" formControlName="toDateFilter" /></form-row>
      <form-row label="Account #">
        <account-field hideAll filterInactive [accounts]="accounts.all()" formControlName="account" />
      </form-row>
      @if (hasOrderFields()) {
        <form-row label="PO #"><input formControlName="poNumber" /></form-row>
        <form-row label="Job Name"><input formControlName="jobName" /></form-row>
      }
    </filter-form>
  `,
})
export class VmiReportFilterPage {
  /**
   * Exists for the type checker only: declare creates no field at run time, so reading it yields
   * nothing.
   */
  declare readonly closesWith: FilterAnswer<VmiReportFilter>;
  readonly currentFilter = input.required<VmiReportFilter>();
  /** Whether the report tells jobs and PO numbers apart. */
  readonly hasOrderFields = input.required<boolean>();

  /**
   * Supplies the accounts that the account field offers.
   */
  protected readonly accounts = inject(VmiAccounts);
  /**
   * Each date is required only beside the other: with a 'To Date' of 2024-12-31 and no 'From
   * Date', the first control reports its problem, while two empty dates pass. A control is first
   * validated before it belongs to the group, which is why the validator allows for a missing
   * parent. The controls for PO number and job name exist even when hasOrderFields is false; only
   * their inputs are left out.
   */
  protected readonly form = new FormGroup({
    fromDateFilter: new FormControl('', neededBeside('toDateFilter', "'From Date' is required.")),
    toDateFilter: new FormControl('', neededBeside('fromDateFilter', "'To Date' is required.")),
    account: new FormControl<AccountSummary | null>(null),
    poNumber: new FormControl(''),
    jobName: new FormControl(''),
  });
}
