/*
 * A modal form for narrowing and sorting a list of quote requests. The page declares only the
 * controls and their rows; the form group and the current filter are passed to the shared
 * filter-form, which is the only one here to receive both. The controls carry the same names as
 * the members of QuoteRequestListFilter, and that shared naming is what links the form, the
 * template and the filter.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { RangeFieldsComponent } from '../../../components/range-fields/range-fields.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { QuoteRequestListFilter } from '../quote-filters';

/** What a list of quote requests shows. Other such lists open it, too, with a title of their own. */
@Component({
  selector: 'page-quote-request-filter',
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
      <form-row label="Quote #"><input formControlName="pendingQuoteNumberFilter" /></form-row>
      <form-row label="Account #"><account-field formControlName="account" /></form-row>
      <form-row label="Catalog #"><input formControlName="pendingCatalogNumberFilter" /></form-row>
      <form-row label="Job Name"><input formControlName="pendingJobNameFilter" /></form-row>
      <range-fields headerText="Date Requested" start="pendingDateRequestedStart" end="pendingDateRequestedEnd" />
    </filter-form>
  `,
})
export class QuoteRequestFilterPage {
  /**
   * Exists for the type checker only: "declare" creates no field at run time, so reading it would
   * give undefined. It states what the modal answers with.
   */
  declare readonly closesWith: FilterAnswer<QuoteRequestListFilter>;
  readonly currentFilter = input.required<QuoteRequestListFilter>();
  readonly filterHeader = input.required<string>();

  /**
   * A new filter member needs a control here and a row above with the same name; a formControlName
   * without its control fails at run time. The dates start as empty texts, the other optional
   * members as null, and the sort order as newest first.
   */
  protected readonly form = new FormGroup({
    sortDir: new FormControl('DESC'),
    pendingQuoteNumberFilter: new FormControl<string | null>(null),
    account: new FormControl<AccountSummary | null>(null),
    pendingCatalogNumberFilter: new FormControl<string | null>(null),
    pendingJobNameFilter: new FormControl<string | null>(null),
    pendingDateRequestedStart: new FormControl(''),
    pendingDateRequestedEnd: new FormControl(''),
  });
}
