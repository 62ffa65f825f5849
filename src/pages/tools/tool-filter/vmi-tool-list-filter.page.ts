/*
 * Lets the user choose the order of a tool list and the numbers and codes to narrow it by. The
 * page only declares the fields; the surrounding filter form gets the form group and the current
 * filter and does the rest. Reports open it without the status field, because they do not filter
 * by status.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { SortFieldComponent } from '../../../components/sort-field/sort-field.component';
import type { ToolFilter } from '../../stock-work/tool-records';

/** Which tools a list shows, and in what order. */
@Component({
  selector: 'page-vmi-tool-list-filter',
  imports: [FilterFormComponent, FormRowComponent, ReactiveFormsModule, SortFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form headerText="Filter Items" [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Sort By"><sort-field [fields]="sortFields" /></form-row>
      <form-row label="Catalog #"><input formControlName="catalogNumber" /></form-row>
      <form-row label="MFR Code"><input formControlName="mfrCode" /></form-row>
      <form-row label="Asset #"><input formControlName="assetNumber" /></form-row>
      @if (!hideStatusFilter()) {
        <form-row label="Status">
          <select formControlName="status">
            <option value="">—</option>
            <option>Active</option>
            <option>Inactive</option>
          </select>
        </form-row>
      }
    </filter-form>
  `,
})
export class VmiToolListFilterPage {
  /**
   * With `declare` no field is created at run time. It only tells the type checker what kind of
   * answer this page closes with.
   */
  declare readonly closesWith: FilterAnswer<ToolFilter>;
  readonly currentFilter = input.required<ToolFilter>();
  /**
   * The transform lets a bare attribute or the text "true" count as true, besides a real boolean.
   */
  readonly hideStatusFilter = input(false, { transform: booleanAttribute });

  /**
   * Each pair holds the value to sort by and the label for it. `as const` keeps the values as
   * literal types and not as plain strings.
   */
  protected readonly sortFields = [
    ['CatalogNumber', 'Catalog #'],
    ['MfrCode', 'MFR Code'],
    ['AssetNumber', 'Asset #'],
  ] as const;
  /**
   * The names of the controls must match the formControlName attributes in the template and the
   * fields of ToolFilter. An empty text means that the field does not narrow the list. The status
   * control exists even when its row is hidden, so the shape of the form is always the same.
   */
  protected readonly form = new FormGroup({
    sortBy: new FormControl(''),
    sortDir: new FormControl(''),
    catalogNumber: new FormControl(''),
    mfrCode: new FormControl(''),
    assetNumber: new FormControl(''),
    status: new FormControl(''),
  });
}
