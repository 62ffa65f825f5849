import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import type { ListDetailFilter } from '../my-lists-requests';

/** Sorts and filters the products of one list. */
@Component({
  selector: 'page-my-list-detail-filter',
  imports: [FilterFormComponent, FormRowComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form headerText="Filter Products" [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Sort By">
        <select formControlName="sortBy">
          <option value="catalogNumber">Catalog Number</option>
          <option value="manufacturer">Manufacturer</option>
          <option value="description">Description</option>
        </select>
      </form-row>
      <form-row label="Manufacturer Code">
        <select formControlName="manufacturerFilter">
          <option value="">Any</option>
          @for (code of manufacturerCodes(); track code) {
            <option [value]="code">{{ code }}</option>
          }
        </select>
      </form-row>
      <form-row label="Catalog #">
        <input formControlName="catalogFilter" autocomplete="off" />
      </form-row>
    </filter-form>
  `,
})
export class MyListDetailFilterPage {
  declare readonly closesWith: FilterAnswer<ListDetailFilter>;
  readonly currentFilter = input.required<ListDetailFilter>();
  readonly manufacturerCodes = input.required<readonly string[]>();

  protected readonly form = new FormGroup({
    sortBy: new FormControl('catalogNumber'),
    manufacturerFilter: new FormControl(''),
    catalogFilter: new FormControl(''),
  });
}
