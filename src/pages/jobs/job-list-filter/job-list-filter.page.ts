/*
 * Offers the choices by which the job list is narrowed and sorted, as one reactive form inside a
 * shared filter form. The filter in force comes in through currentFilter and goes on to
 * filter-form together with the form group, so this class has no code that copies values between
 * them. The status choices come from the opener, whereas the sort choices are fixed in
 * jobSortFields. The control names are the contract: the template binds to them, and JobListFilter
 * uses them as keys.
 */
import { TitleCasePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { SortFieldComponent } from '../../../components/sort-field/sort-field.component';
import type { AccountSummary } from '../../../models/account-summary';
import { jobSortFields } from '../job-filters';
import type { JobListFilter } from '../job-filters';

/** Which jobs the list shows, and in what order. */
@Component({
  selector: 'page-job-list-filter',
  imports: [
    AccountFieldComponent,
    FilterFormComponent,
    FormRowComponent,
    ReactiveFormsModule,
    SortFieldComponent,
    TitleCasePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form headerText="Filter Jobs" trims [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Sort By"><sort-field [fields]="sortFields" /></form-row>
      <form-row label="Account #"><account-field formControlName="account" /></form-row>
      <form-row label="PO #"><input formControlName="poNumberFilter" /></form-row>
      <form-row label="Job Id"><input formControlName="jobNumberFilter" /></form-row>
      <form-row label="Job Name"><input formControlName="jobNameFilter" /></form-row>
      <form-row label="Status">
        <select formControlName="statusFilter">
          <option value="">All</option>
          @for (status of statusFilterOptions(); track status) {
            <option [value]="status">{{ status | titlecase }}</option>
          }
        </select>
      </form-row>
      <form-row label="Catalog #"><input formControlName="catalogNumberFilter" /></form-row>
    </filter-form>
  `,
})
export class JobListFilterPage {
  /**
   * Exists for the type checker alone: declare creates no property at run time, so reading it
   * gives undefined.
   */
  declare readonly closesWith: FilterAnswer<JobListFilter>;
  readonly currentFilter = input.required<JobListFilter>();
  /**
   * Undefined when the opener has no options yet; the loop then renders nothing and "All" is the
   * one choice left.
   */
  readonly statusFilterOptions = input<readonly string[]>();

  protected readonly sortFields = jobSortFields;
  /**
   * The account control holds a whole AccountSummary or null, while the others hold text that
   * starts empty.
   */
  protected readonly form = new FormGroup({
    sortBy: new FormControl(''),
    sortDirection: new FormControl(''),
    account: new FormControl<AccountSummary | null>(null),
    poNumberFilter: new FormControl(''),
    jobNumberFilter: new FormControl(''),
    jobNameFilter: new FormControl(''),
    statusFilter: new FormControl(''),
    catalogNumberFilter: new FormControl(''),
  });
}
