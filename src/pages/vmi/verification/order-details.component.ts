/*
 * Lays out an order for reading: one row for each product line, then how it is paid and who
 * orders. The lines and the account come in as inputs, while the user is taken from the general
 * data once, when the component is created. Projected content lands in two places: what is marked
 * `more` ends the order information, the rest follows the products.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { LabelInfoItemComponent } from '../../../components/rows/label-info-item.component';
import type { AccountSummary } from '../../../models/account-summary';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import type { VmiOrderLine } from '../../stock-work/work-records';
import { VerifyProductComponent } from './verify-product.component';

/** What an order holds and who orders. What stands inside its element follows below the products. */
@Component({
  selector: 'vmi-order-details',
  imports: [LabelInfoItemComponent, PageHeaderComponent, VerifyProductComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <section>
      <page-header isMidPageHeader headerText="VMI Order Items" />
      @for (line of products(); track line) {
        <verify-product [product]="line" [displayBinLocation]="hasBins()" />
      }
      <ng-content />
    </section>
    <section>
      <page-header isMidPageHeader headerText="Payment Information" />
      <label-info-item label="Payment Type" value="On Account" />
      <page-header isMidPageHeader headerText="Order Information" />
      <label-info-item label="Account Name" [value]="account()?.accountName" />
      <label-info-item label="Account Number" [value]="account()?.accountNumberForDisplay" />
      <label-info-item label="Ordered By" [value]="orderedBy" />
      <label-info-item label="Email Address" [value]="user.Email" />
      <ng-content select="[more]" />
    </section>
  `,
  host: { class: 'wide side-by-side' },
})
export class OrderDetailsComponent {
  /**
   * Rows are tracked by the identity of the line object, so a line that is replaced by a copy gets
   * a new row.
   */
  readonly products = input.required<readonly VmiOrderLine[]>();
  readonly account = input<AccountSummary>();

  protected readonly user = inject(GeneralDataService).getUser();
  /**
   * A missing first or last name becomes empty text, so that "undefined" is not shown.
   */
  protected readonly orderedBy = `${this.user.FirstName ?? ''} ${this.user.LastName ?? ''}`;
  /**
   * One line with a bin is enough for all rows to show the field: with bins "A1" and none, both
   * rows have it.
   */
  protected readonly hasBins = computed(() => this.products().some(({ BinLocation }) => BinLocation));
}
