import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { ReportRow } from './report-row';

/** What a row of a report says, in two columns. */
@Component({
  selector: 'report-entry',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = row().product?.();
    @if (product?.ThumbnailURL; as picture) {
      <img [src]="picture" alt="" width="56" height="56" loading="lazy" decoding="async" />
    }
    <span class="texts">
      <strong class="title" [class.leads-on]="product?.UniqueProductID_Key">{{ row().title }}</strong>
      @for (lines of [row().left, row().right]; track $index) {
        <span class="lines">
          @for (line of lines; track $index) {
            @if (line.label === undefined) {
              <strong [class]="line.classes">{{ line.value }}</strong>
            } @else {
              <span
                ><span class="label">{{ line.label }}</span> {{ line.value }}</span
              >
            }
          }
        </span>
      }
    </span>
  `,
  styleUrl: './report-entry.component.scss',
})
export class ReportEntryComponent {
  readonly row = input.required<ReportRow>();
}
