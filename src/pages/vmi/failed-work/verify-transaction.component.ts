import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { ValueDisplayPipe } from '../../../components/value-display.pipe';
import { DataUtil } from '../../../services/data-util';
import type { TransactionTool } from '../../stock-work/work-records';

/** A tool of a transaction, with its picture and the dates that matter to the kind of transaction. */
@Component({
  selector: 'verify-transaction',
  imports: [IonIcon, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let tool = this.tool();
    <div class="picture">
      <ion-icon name="zuv-job-info" aria-hidden="true" />
      @if (picture(); as address) {
        <img #image (error)="image.hidden = true" [src]="address" alt="" width="72" height="72" />
      }
    </div>
    <div class="texts">
      <strong>Asset: {{ tool.assetNumber }}</strong>
      @if (displayReturnDate()) {
        <p>Estimate Return Date {{ tool.estimatedReturnDate | valueDisplay: 'date' : 'M/dd/yyyy' }}</p>
      }
      @if (displayServiceDates()) {
        <p>Last Service Date {{ tool.lastServiceDate | valueDisplay: 'date' : 'M/dd/yyyy' }}</p>
        <p>Maintenance Due Date {{ tool.maintenanceDueDate | valueDisplay: 'date' : 'M/dd/yyyy' }}</p>
      }
    </div>
  `,
  styleUrl: '../order-line.scss',
})
export class VerifyTransactionComponent {
  readonly tool = input.required<TransactionTool>();
  readonly displayReturnDate = input(false, { transform: booleanAttribute });
  readonly displayServiceDates = input(false, { transform: booleanAttribute });

  protected readonly picture = computed(() => {
    const picture = this.tool().toolImage;
    return DataUtil.getSanitizedImgData(picture?.image, picture?.contentType);
  });
}
