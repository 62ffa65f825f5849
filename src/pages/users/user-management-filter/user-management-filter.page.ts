/*
 * Describes the form by which the list of users is filtered and sorted. The filter form component
 * gets the controls and the current filter, and the page's answer is typed as a filter answer for
 * the list that opened it. The page has no logic of its own.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { SortFieldComponent } from '../../../components/sort-field/sort-field.component';
import type { UserListFilter } from '../user-requests';

@Component({
  selector: 'page-user-management-filter',
  imports: [FilterFormComponent, FormRowComponent, ReactiveFormsModule, SortFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form headerText="Filter Items" [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Sort By"><sort-field [fields]="sortFields" /></form-row>
      <form-row label="Status">
        <select formControlName="status">
          <option value="">All</option>
          <option>Active</option>
          <option>Inactive</option>
        </select>
      </form-row>
    </filter-form>
  `,
})
export class UserManagementFilterPage {
  declare readonly closesWith: FilterAnswer<UserListFilter>;
  readonly currentFilter = input.required<UserListFilter>();

  /**
   * Each pair is a field and its label. The field is later joined with the direction, so sorting
   * by "Name" upwards is requested as `Contact.FirstName_ASC`.
   */
  protected readonly sortFields = [
    ['Username', 'Username'],
    ['Contact.FirstName', 'Name'],
    ['IsActive', 'Status'],
    ['Profile.Name', 'Profile'],
  ] as const;
  /**
   * The control names equal the keys of `UserListFilter`, and `status` is also named in the
   * template. An option without a `value` yields its text, so "Active" is the status itself, while
   * "All" yields an empty string.
   */
  protected readonly form = new FormGroup({
    status: new FormControl(''),
    sortBy: new FormControl(''),
    sortDir: new FormControl(''),
  });
}
