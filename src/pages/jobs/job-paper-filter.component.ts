/*
 * Gives a job's documents and reports the same filter form: sorting, name, type and a date range.
 * What differs between the two, such as labels, sort fields and types, comes in through required
 * inputs, so the host has to set each of them. The entries end up in one form group, which
 * filter-form receives along with the current filter.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { FilterFormComponent } from '../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../components/form-row/form-row.component';
import { RangeFieldsComponent } from '../../components/range-fields/range-fields.component';
import { SortFieldComponent } from '../../components/sort-field/sort-field.component';
import type { JobPaperFilter } from './job-filters';

/** The filter page of a job's documents or reports. */
@Component({
  selector: 'job-paper-filter',
  imports: [FilterFormComponent, FormRowComponent, RangeFieldsComponent, ReactiveFormsModule, SortFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form [headerText]="headerText()" trims [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Sort By"><sort-field [fields]="sortFields()" /></form-row>
      <form-row [label]="nameLabel()"><input formControlName="name" /></form-row>
      <form-row [label]="typeLabel()">
        <select formControlName="type">
          <option value="" hidden></option>
          @for (type of types(); track type) {
            <option [value]="type">{{ type }}</option>
          }
        </select>
      </form-row>
      <range-fields headerText="Date Range" start="dateFrom" end="dateTo" />
    </filter-form>
  `,
  host: { style: 'display: contents' },
})
export class JobPaperFilterComponent {
  readonly headerText = input.required<string>();
  readonly nameLabel = input.required<string>();
  readonly typeLabel = input.required<string>();
  /**
   * The first part of each pair is the field, the second its label, as in ['createDate',
   * 'Created'].
   */
  readonly sortFields = input.required<readonly (readonly [field: string, label: string])[]>();
  /**
   * The template puts a hidden empty option before these, so the untouched value '' shows as blank
   * but is not offered as a choice.
   */
  readonly types = input.required<readonly string[]>();
  readonly currentFilter = input.required<JobPaperFilter>();

  /**
   * The range fields get "dateFrom" and "dateTo" as plain strings, so renaming a control means
   * changing the template as well.
   */
  protected readonly form = new FormGroup({
    sortBy: new FormControl(''),
    sortDirection: new FormControl(''),
    name: new FormControl(''),
    type: new FormControl(''),
    dateFrom: new FormControl(''),
    dateTo: new FormControl(''),
  });
}
