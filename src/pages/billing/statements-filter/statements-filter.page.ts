/*
 * Holds the form with which the user chooses the order of the statements list and narrows it down.
 * The list's current filter comes in as an input, and the type of closesWith says what the page
 * answers when it closes. The class only sets up inputs, sort choices and controls.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { RangeFieldsComponent } from '../../../components/range-fields/range-fields.component';
import { SortFieldComponent } from '../../../components/sort-field/sort-field.component';
import type { AccountSummary } from '../../../models/account-summary';
import type { StatementListFilter } from '../billing-filters';

/** Which statements the list shows, and in which order. */
@Component({
  selector: 'page-statements-filter',
  imports: [
    AccountFieldComponent,
    FilterFormComponent,
    FormRowComponent,
    RangeFieldsComponent,
    ReactiveFormsModule,
    SortFieldComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './statements-filter.page.html',
})
export class StatementsFilterPage {
  /**
   * Only a type: declare creates no property at run time.
   */
  declare readonly closesWith: FilterAnswer<StatementListFilter>;
  readonly currentFilter = input.required<StatementListFilter>();

  /**
   * Pairs of a record's field and the label for it. The field must be spelled as the organisation
   * knows it, with a dot leading into the related account.
   */
  protected readonly sortFields = [
    ['Year__c', 'Statement Period'],
    ['Account__r.Account_Number_for_Display__c', 'Account #'],
    ['Account__r.Account_Name__c', 'Account Name'],
  ] as const;
  /**
   * Starts with the same order as the statements list itself, Year__c and DESC. The value of
   * sortBy should be one of the fields in sortFields.
   */
  protected readonly form = new FormGroup({
    sortBy: new FormControl('Year__c'),
    sortDir: new FormControl('DESC'),
    account: new FormControl<AccountSummary | null>(null),
    startDate: new FormControl(''),
    endDate: new FormControl(''),
  });
}
