import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { GeneralDataService } from '../../services/organisation/general-data.service';

/** An ordered item by its numbers, or its description where it has none; what stands inside is its price. */
@Component({
  selector: 'item-head',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="row">
      <span class="text">
        <strong>{{ item().manufacturerCode }} {{ item().catalogNumber || item().description }}</strong>
        @if (isCpnEnabled && item().customerPartNumber) {
          <span class="detail">Customer Part #: {{ item().customerPartNumber }}</span>
        }
      </span>
      <span class="end"><ng-content /></span>
    </div>
  `,
})
export class ItemHeadComponent {
  readonly item = input.required<{
    manufacturerCode?: string;
    catalogNumber?: string;
    description?: string;
    customerPartNumber?: string;
  }>();
  protected readonly isCpnEnabled = inject(GeneralDataService).getIsCpnEnabled();
}
