/*
 * Offers the sort order and the conditions by which a list of quotes can be narrowed. The page
 * builds only the form and its fields; it hands the group and the current filter to `filter-form`,
 * and has no code of its own for applying or closing. The list that opens it gives the filter and
 * the title.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { RangeFieldsComponent } from '../../../components/range-fields/range-fields.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { QuoteListFilter } from '../quote-filters';

/** What a list of quotes shows. Other lists of quotes open it, too, with a title of their own. */
@Component({
  selector: 'page-quote-filter',
  imports: [AccountFieldComponent, FilterFormComponent, FormRowComponent, RangeFieldsComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form [headerText]="filterHeader()" [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Sort By">
        <select formControlName="sortDir">
          <option value="ASC">↑ Date Requested</option>
          <option value="DESC">↓ Date Requested</option>
        </select>
      </form-row>
      <form-row label="Quote #"><input inputmode="numeric" formControlName="quoteNumberFilter" /></form-row>
      <form-row label="Account #"><account-field formControlName="account" /></form-row>
      <form-row label="Catalog #"><input formControlName="catalogNumberFilter" /></form-row>
      <form-row label="Job Name"><input formControlName="jobNameFilter" /></form-row>
      <form-row label="Cust. PO #"><input formControlName="poNumberFilter" /></form-row>
      <range-fields headerText="Date Requested" start="dateRequestedStart" end="dateRequestedEnd" />
      <range-fields headerText="Due Date" start="dueDateStart" end="dueDateEnd" />
    </filter-form>
  `,
})
export class QuoteFilterPage {
  /**
   * Only a type, with no field at run time: it states what the page gives back when it closes.
   */
  declare readonly closesWith: FilterAnswer<QuoteListFilter>;
  /**
   * Required, so even a list without any conditions has to pass a filter, such as one with just a
   * sort order.
   */
  readonly currentFilter = input.required<QuoteListFilter>();
  readonly filterHeader = input.required<string>();

  /**
   * The names tie three places together: the keys of the filter, each `formControlName`, and the
   * `start` and `end` of the range fields. Renaming one here alone breaks the binding. "DESC"
   * selects the second sort option and is also the order with which `filteredQuotes` begins. Unset
   * texts and the account are null, while unset dates are empty texts.
   */
  protected readonly form = new FormGroup({
    sortDir: new FormControl('DESC'),
    quoteNumberFilter: new FormControl<string | null>(null),
    account: new FormControl<AccountSummary | null>(null),
    catalogNumberFilter: new FormControl<string | null>(null),
    jobNameFilter: new FormControl<string | null>(null),
    poNumberFilter: new FormControl<string | null>(null),
    dateRequestedStart: new FormControl(''),
    dateRequestedEnd: new FormControl(''),
    dueDateStart: new FormControl(''),
    dueDateEnd: new FormControl(''),
  });
}
