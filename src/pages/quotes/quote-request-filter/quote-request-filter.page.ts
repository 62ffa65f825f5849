import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { DateFieldComponent } from '../../../components/date-field/date-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { QuoteRequestListFilter } from '../quote-filters';

/** What a list of quote requests shows. Other such lists open it, too, with a title of their own. */
@Component({
  selector: 'page-quote-request-filter',
  imports: [
    AccountFieldComponent,
    DateFieldComponent,
    FilterFormComponent,
    FormRowComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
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
      <page-header isMidPageHeader headerText="Date Requested" />
      <div class="form-pair">
        <form-row label="Start Date"><date-field formControlName="pendingDateRequestedStart" /></form-row>
        <form-row label="End Date"><date-field formControlName="pendingDateRequestedEnd" /></form-row>
      </div>
    </filter-form>
  `,
})
export class QuoteRequestFilterPage {
  declare readonly closesWith: FilterAnswer<QuoteRequestListFilter>;
  readonly currentFilter = input.required<QuoteRequestListFilter>();
  readonly filterHeader = input.required<string>();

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
