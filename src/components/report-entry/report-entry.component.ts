/*
 * Lays out one ReportRow for reading: picture, title, description, figures, then the remaining
 * lines. The product is a signal within the row, so it may arrive after the row is drawn, and
 * picture and title then follow. The other parts are plain data, so pass a new row object to have
 * a change in them shown.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ItemPictureComponent } from '../item-picture/item-picture.component';
import { LabelledValueComponent } from '../labelled-value/labelled-value.component';
import type { ReportRow } from './report-row';

/** What a row of a report says: its product, what the report is about, and the rest. */
@Component({
  selector: 'report-entry',
  imports: [ItemPictureComponent, LabelledValueComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = row().product?.();
    @if (row().isPictured) {
      <item-picture [address]="product?.ThumbnailURL" />
    }
    <span class="texts">
      <strong class="title" [class.leads-on]="product?.UniqueProductID_Key">{{ row().title }}</strong>
      @if (row().description; as description) {
        <labelled-value
          class="description"
          [label]="description.label!"
          [value]="description.value"
          [isMarkup]="description.isMarkup"
        />
      }
      <span class="figures">
        @for (figure of row().figures; track $index) {
          <span class="figure">
            @if (figure.label) {
              <span class="label">{{ figure.label }}</span>
            }
            <strong [class]="figure.classes">{{ figure.value }}</strong>
          </span>
        }
      </span>
      <span class="lines">
        @for (line of row().lines; track $index) {
          <labelled-value
            [class]="line.classes"
            [label]="line.label!"
            [value]="line.value"
            [isMarkup]="line.isMarkup"
          />
        }
      </span>
    </span>
  `,
  styleUrl: './report-entry.component.scss',
})
export class ReportEntryComponent {
  /**
   * isPictured alone decides on the picture element, which keeps its place while the product is
   * undefined. The title gets the leads-on class once the product has a UniqueProductID_Key.
   */
  readonly row = input.required<ReportRow>();
}
