import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

/** The band above a list: how many items it holds, and the way to its filter. */
@Component({
  selector: 'filter-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span role="status">{{ resultCount() }} item(s)</span>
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
  readonly resultCount = input(0);
  readonly filterCount = input<number>();
  readonly filterButtonClick = output<void>();
}
