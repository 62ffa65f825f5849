import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

/** The band above a list: its title or how many items it holds, and the way to its filter. */
@Component({
  selector: 'filter-header',
  imports: [DecimalPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="texts">
      @if (caption()) {
        <small>{{ caption() }}</small>
      }
      @if (headerText()) {
        <h1>{{ headerText() }}</h1>
      }
      <span role="status">
        @if (resultCount() !== undefined) {
          {{ resultCount() | number }} {{ unit() }}
        }
      </span>
    </div>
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
  readonly headerText = input('');
  /** What the title belongs to, above it. */
  readonly caption = input<string>();
  /** Undefined until the list has loaded. */
  readonly resultCount = input<number>();
  readonly unit = input('item(s)');
  readonly filterCount = input<number>();
  readonly filterButtonClick = output<void>();
}
