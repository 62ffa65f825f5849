/*
 * Holds the form in which the user narrows down the credit memo list, and declares the kind of
 * answer the page closes with. It receives the filter in use as an input and requests nothing
 * itself.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { RangeFieldsComponent } from '../../../components/range-fields/range-fields.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { CreditMemoListFilter } from '../billing-filters';

/** Which credit memos the list shows. */
@Component({
  selector: 'page-credit-memo-filter',
  imports: [AccountFieldComponent, FilterFormComponent, FormRowComponent, RangeFieldsComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './credit-memo-filter.page.html',
})
export class CreditMemoFilterPage {
  /**
   * A declaration for the compiler alone; nothing is stored under this name at run time.
   */
  declare readonly closesWith: FilterAnswer<CreditMemoListFilter>;
  readonly currentFilter = input.required<CreditMemoListFilter>();

  /**
   * The control names are exactly the fields of `CreditMemoListFilter`, so the form's value has
   * the shape of a filter. A field renamed in one place has to be renamed in the other. The form
   * starts out as descending order with no limits.
   */
  protected readonly form = new FormGroup({
    sortDir: new FormControl('DESC'),
    memoFilter: new FormControl(''),
    account: new FormControl<AccountSummary | null>(null),
    memoCatalogNumberFilter: new FormControl(''),
    memoJobNameFilter: new FormControl(''),
    memoPoNumberFilter: new FormControl(''),
    memoDateStart: new FormControl(''),
    memoDateEnd: new FormControl(''),
    memoTotalStart: new FormControl(''),
    memoTotalEnd: new FormControl(''),
  });
}
