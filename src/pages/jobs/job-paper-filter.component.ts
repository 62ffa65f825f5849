import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { DateFieldComponent } from '../../components/date-field/date-field.component';
import { FilterFormComponent } from '../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../components/form-row/form-row.component';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';
import { SortFieldComponent } from '../../components/sort-field/sort-field.component';
import type { JobPaperFilter } from './job-filters';

/** The filter page of a job's documents or reports. */
@Component({
  selector: 'job-paper-filter',
  imports: [
    DateFieldComponent,
    FilterFormComponent,
    FormRowComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
    SortFieldComponent,
  ],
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
      <page-header isMidPageHeader headerText="Date Range" />
      <div class="form-pair">
        <form-row label="Start Date"><date-field formControlName="dateFrom" /></form-row>
        <form-row label="End Date"><date-field formControlName="dateTo" /></form-row>
      </div>
    </filter-form>
  `,
  host: { style: 'display: contents' },
})
export class JobPaperFilterComponent {
  readonly headerText = input.required<string>();
  readonly nameLabel = input.required<string>();
  readonly typeLabel = input.required<string>();
  readonly sortFields = input.required<readonly (readonly [field: string, label: string])[]>();
  readonly types = input.required<readonly string[]>();
  readonly currentFilter = input.required<JobPaperFilter>();

  protected readonly form = new FormGroup({
    sortBy: new FormControl(''),
    sortDirection: new FormControl(''),
    name: new FormControl(''),
    type: new FormControl(''),
    dateFrom: new FormControl(''),
    dateTo: new FormControl(''),
  });
}
