/*
 * Holds the form with which the user narrows down the invoice list. The list's current filter
 * comes in as an input, and the type of closesWith says what the page answers when it closes. The
 * class only sets up inputs and controls and has no methods of its own.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { RangeFieldsComponent } from '../../../components/range-fields/range-fields.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { InvoiceListFilter } from '../billing-filters';

/** Which invoices the list shows. */
@Component({
  selector: 'page-invoice-filter',
  imports: [AccountFieldComponent, FilterFormComponent, FormRowComponent, RangeFieldsComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './invoice-filter.page.html',
})
export class InvoiceFilterPage {
  /**
   * Exists for the type checker only: declare creates no property, so there is nothing to read
   * here at run time.
   */
  declare readonly closesWith: FilterAnswer<InvoiceListFilter>;
  readonly currentFilter = input.required<InvoiceListFilter>();

  /**
   * The starting values agree with the filter that the invoice list begins from: DESC, and an
   * empty approvedFilter. The controls are not nonNullable, so a reset without a value sets them
   * to null and not back to these.
   */
  protected readonly form = new FormGroup({
    sortDir: new FormControl('DESC'),
    invoiceNumberFilter: new FormControl(''),
    account: new FormControl<AccountSummary | null>(null),
    catalogNumberFilter: new FormControl(''),
    jobNameFilter: new FormControl(''),
    approvedFilter: new FormControl(''),
    poNumberFilter: new FormControl(''),
    invoiceDateStart: new FormControl(''),
    invoiceDateEnd: new FormControl(''),
    orderDateStart: new FormControl(''),
    orderDateEnd: new FormControl(''),
    invoiceTotalStart: new FormControl(''),
    invoiceTotalEnd: new FormControl(''),
  });
}
