import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { isInStock, nonStockLine, stockLine } from '../../models/availability';
import type { StockedItem } from '../../models/availability';
import { GeneralDataService } from '../../services/organisation/general-data.service';

@Component({
  selector: 'availability-in-out-stock',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `{{ line() }}`,
  host: { class: 'availability', '[class.in-stock]': 'inStock()' },
})
export class AvailabilityInOutStockComponent {
  readonly prod = input.required<StockedItem>();

  private readonly wording = inject(GeneralDataService).data;
  protected readonly inStock = computed(() => isInStock(this.prod(), this.wording()!));
  protected readonly line = computed(() => stockLine(this.prod(), this.wording()!));
}

@Component({
  selector: 'availability-non-stock',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `{{ line() }}`,
  host: { class: 'availability' },
})
export class AvailabilityNonStockComponent {
  private readonly wording = inject(GeneralDataService).data;
  protected readonly line = computed(() => nonStockLine(this.wording()!));
}

/** Whether a product is there or when it comes, for users who may know. Every list of products shows it. */
@Component({
  selector: 'availability-line',
  imports: [AvailabilityInOutStockComponent, AvailabilityNonStockComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (permissions().showAvailability) {
      @if (product().stock) {
        <availability-in-out-stock [prod]="product()" />
      } @else {
        <availability-non-stock />
      }
    }
  `,
})
export class AvailabilityLineComponent {
  readonly product = input.required<StockedItem & { stock?: boolean }>();

  protected readonly permissions = inject(GeneralDataService).getPermissions;
}
