/*
 * Draws a product as one large button, and a tap anywhere on it is reported to the parent, which
 * decides where it leads. Content projected by the parent lies inside that button, so tapping the
 * details counts as well. The picture grows from 48px to 80px once the container named app is at
 * least 76.8 line heights wide.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { ProductSearchResult } from '../../models/product-search-result';
import { ItemPictureComponent } from '../item-picture/item-picture.component';

/** A product's picture and name, which lead to it. What stands inside its element follows below the name. */
@Component({
  selector: 'product-link',
  imports: [ItemPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" class="row" (click)="chosen.emit()">
      <item-picture [address]="product().thumbnailUrl" />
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
    item-picture {
      --size: 48px;
      align-self: center;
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
      item-picture {
        --size: 80px;
      }
    }
  `,
})
export class ProductLinkComponent {
  /**
   * Its productName is used while name is null or undefined; an empty string given as name
   * replaces it and leaves the line blank.
   */
  readonly product = input.required<ProductSearchResult>();
  /** Another text than the product's name; it may hold markup. */
  readonly name = input<string>();
  /**
   * Carries no product, since the parent already knows which one it passed in.
   */
  readonly chosen = output<void>();
}
