import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { LineQuantityComponent } from '../../../components/cart-line/line-quantity.component';
import { ProductLineComponent } from '../../../components/cart-line/product-line.component';
import { lineName } from '../../../models/cart';
import type { LsiCartLine } from '../../../models/cart';
import { ListLines } from '../list-lines';

/** One line of a list. */
@Component({
  selector: 'list-details-item',
  imports: [LineQuantityComponent, ProductLineComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <product-line isListed [line]="line()" />
    <div class="order">
      <line-quantity
        [line]="line()"
        [wrong]="lines.errors().has(line().cartLine.Id)"
        [save]="lines.save"
        (quantityChange)="lines.type(line().cartLine.Id, $event)"
      />
      <button
        type="button"
        class="link"
        [attr.aria-label]="'Add to Cart: ' + lineName(line())"
        (click)="addToCart.emit()"
      >
        Add to Cart
      </button>
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: 12px 16px 8px;
    }
    product-line {
      padding-right: 36px;
    }
    .order {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin-top: 8px;
    }
    .link {
      margin-right: -16px;
    }
  `,
})
export class ListDetailsItemComponent {
  readonly line = input.required<LsiCartLine>();
  readonly addToCart = output<void>();

  protected readonly lineName = lineName;
  protected readonly lines = inject(ListLines);
}
