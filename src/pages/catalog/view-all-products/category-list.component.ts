import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { CategoryNode } from '../../../models/search-records';

/** The categories below one, and the way to all of its own products. */
@Component({
  selector: 'category-list',
  imports: [DecimalPipe, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (showViewAll()) {
      <button type="button" class="all" (click)="viewAll.emit()">
        View All {{ category().Total ?? 0 | number }} Products
      </button>
    }
    @for (child of children(); track child) {
      <button type="button" class="row" (click)="chosen.emit(child)">
        <span class="picture">
          @if (child.ThumbnailURL) {
            <img [src]="child.ThumbnailURL" alt="" width="32" height="32" loading="lazy" />
          }
        </span>
        <span class="text">{{ child.Category }}</span>
        @if (child.Children?.length) {
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .all {
      width: 100%;
      min-height: 44px;
      border: 0;
      border-bottom: 4px solid var(--zuv-line);
      background: #fff;
      color: var(--zuv-theme);
      font-size: 14px;
      font-weight: 700;
    }
    .picture {
      flex: none;
      width: 32px;
      height: 32px;
    }
    img {
      object-fit: contain;
    }
  `,
})
export class CategoryListComponent {
  readonly category = input.required<CategoryNode>();
  readonly showViewAll = input(false);
  readonly viewAll = output<void>();
  readonly chosen = output<CategoryNode>();

  protected readonly children = computed(() =>
    [...(this.category().Children ?? [])].sort((a, b) => a.Category.localeCompare(b.Category)),
  );
}
