/*
 * Shows one tool of a transaction with its picture, its asset number and whichever dates the
 * parent switches on. Both switches are off by default, which leaves just the picture and the
 * asset number. The component changes nothing and emits nothing.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input } from '@angular/core';
import { ItemPictureComponent } from '../../../components/item-picture/item-picture.component';
import { LabelledValueComponent } from '../../../components/labelled-value/labelled-value.component';
import { ValueDisplayPipe } from '../../../components/value-display.pipe';
import { DataUtil } from '../../../services/data-util';
import type { TransactionTool } from '../../stock-work/work-records';

/** A tool of a transaction, with its picture and the dates that matter to the kind of transaction. */
@Component({
  selector: 'verify-transaction',
  imports: [ItemPictureComponent, LabelledValueComponent, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let tool = this.tool();
    @let day = 'M/dd/yyyy';
    <item-picture icon="zuv-tool" [address]="picture()" />
    <div>
      <strong class="name">Asset: {{ tool.assetNumber }}</strong>
      <div class="labelled-values">
        @if (displayReturnDate()) {
          <labelled-value
            label="Estimate Return Date"
            [value]="tool.estimatedReturnDate | valueDisplay: 'date' : day"
          />
        }
        @if (displayServiceDates()) {
          <labelled-value label="Last Service Date" [value]="tool.lastServiceDate | valueDisplay: 'date' : day" />
          <labelled-value label="Maintenance Due Date" [value]="tool.maintenanceDueDate | valueDisplay: 'date' : day" />
        }
      </div>
    </div>
  `,
  styleUrl: '../order-line.scss',
})
export class VerifyTransactionComponent {
  readonly tool = input.required<TransactionTool>();
  /**
   * The transform lets the bare attribute count as true, while the string 'false' counts as false.
   */
  readonly displayReturnDate = input(false, { transform: booleanAttribute });
  /**
   * Governs two rows together, the last service and the maintenance due date, independently of the
   * return date.
   */
  readonly displayServiceDates = input(false, { transform: booleanAttribute });

  /**
   * A tool without an image is allowed: both arguments are then undefined, and the helper decides
   * what address results. Being computed, it is not worked out again on each render.
   */
  protected readonly picture = computed(() => {
    const picture = this.tool().toolImage;
    return DataUtil.getSanitizedImgData(picture?.image, picture?.contentType);
  });
}
