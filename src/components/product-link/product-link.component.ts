import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { ProductSearchResult } from '../../models/product-search-result';

/** A product's picture and name, which lead to it. What stands inside its element follows below the name. */
@Component({
  selector: 'product-link',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" class="row" (click)="chosen.emit()">
      <span class="picture">
        @if (product().thumbnailUrl; as thumbnail) {
          <img [src]="thumbnail" alt="" loading="lazy" decoding="async" />
        }
      </span>
      <span class="text">
        <span class="name" [innerHTML]="name() ?? product().productName"></span>
        <span class="details"><ng-content /></span>
      </span>
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    .row {
      height: 100%;
      padding-block: 10px;
    }
    .picture {
      flex: none;
      width: 48px;
      height: 48px;
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: contain;
    }
    .name {
      display: block;
      color: var(--zuv-theme-darker);
      font-size: 15px;
      font-weight: 600;
      line-height: 1.3;
      overflow-wrap: anywhere;
    }
    .details {
      display: block;
      margin-top: 2px;
      color: var(--zuv-muted);
      font-size: 13px;
      line-height: 1.4;
      overflow-wrap: anywhere;
    }
    @container app (width >= 76.8lh) {
      .picture {
        width: 80px;
        height: 80px;
      }
    }
  `,
})
export class ProductLinkComponent {
  readonly product = input.required<ProductSearchResult>();
  /** Another text than the product's name; it may hold markup. */
  readonly name = input<string>();
  readonly chosen = output<void>();
}
