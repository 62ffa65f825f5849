import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

/** The band above a list: how many items it holds, and the way to its filter. */
@Component({
  selector: 'filter-header',
  imports: [DecimalPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span role="status">
      @if (resultCount() !== undefined) {
        {{ resultCount() | number }} {{ unit() }}
      }
    </span>
    <button type="button" (click)="filterButtonClick.emit()">
      FILTER
      @if (filterCount()) {
        <span class="badge">{{ filterCount() }}</span>
      }
    </button>
  `,
  styleUrl: './filter-header.component.scss',
})
export class FilterHeaderComponent {
  /** None before the list has come. */
  readonly resultCount = input<number>();
  readonly unit = input('item(s)');
  readonly filterCount = input<number>();
  readonly filterButtonClick = output<void>();
}
