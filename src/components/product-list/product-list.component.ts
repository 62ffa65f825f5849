import {
  ChangeDetectionStrategy,
  Component,
  afterRenderEffect,
  computed,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { breakListIntoGroups } from '../../models/list-util';
import type { ProductSearchResult } from '../../models/product-search-result';
import { ProductRowComponent } from '../product-row/product-row.component';

/** Even, for two columns. */
const GROUP_SIZE = 12;
/** Fill the largest screen. */
const FIRST_ROWS = 12;
const ROWS_A_FRAME = 4;

/** Products to choose from. However many there are, the list scrolls like a short one. */
@Component({
  selector: 'product-list',
  imports: [ProductRowComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (group of groups(); track $index) {
      <div [style.--count]="group.length">
        @for (product of group; track product) {
          <product-row [product]="product" (chosen)="chosen.emit(product)" />
        }
      </div>
    }
  `,
  styleUrl: './product-list.component.scss',
})
export class ProductListComponent {
  readonly products = input.required<ProductSearchResult[]>();
  readonly chosen = output<ProductSearchResult>();

  /** So many products have their rows. The others follow a few a frame: all at once they would halt a scroll. */
  private readonly shown = linkedSignal<ProductSearchResult[], number>({
    source: this.products,
    computation: ([first], before) => (before && before.source[0] === first ? before.value : FIRST_ROWS),
  });
  protected readonly groups = computed(() => breakListIntoGroups(this.products().slice(0, this.shown()), GROUP_SIZE));

  constructor() {
    afterRenderEffect(() => {
      if (this.shown() < this.products().length)
        requestAnimationFrame(() => this.shown.update((rows) => rows + ROWS_A_FRAME));
    });
  }
}
