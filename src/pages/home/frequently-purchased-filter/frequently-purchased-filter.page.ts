/*
 * Shows a form with one field, the account, inside the shared filter form. The filter in force
 * comes in through `currentFilter` and is handed to that form together with the form group.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import type { AccountSummary } from '../../../models/account-summary';

/** What the list of frequently purchased products is restricted to. */
export interface ProductFilter {
  /**
   * Left out when the list is not restricted to an account.
   */
  account?: AccountSummary;
}

/** Chooses whose frequently purchased products are listed. */
@Component({
  selector: 'page-frequently-purchased-products-filter',
  imports: [AccountFieldComponent, FilterFormComponent, FormRowComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form headerText="Filter Items" [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Account #"><account-field formControlName="account" hideAll /></form-row>
    </filter-form>
  `,
})
export class FrequentlyPurchasedProductsFilterPage {
  /**
   * `declare` creates no field at run time: this only states the type of the answer with which the
   * page closes.
   */
  declare readonly closesWith: FilterAnswer<ProductFilter>;
  readonly currentFilter = input<ProductFilter>({});

  /**
   * The control bears the same name as the member of ProductFilter, so the form's value and the
   * filter have the same shape. Null is the empty field.
   */
  protected readonly form = new FormGroup({ account: new FormControl<AccountSummary | null>(null) });
}
