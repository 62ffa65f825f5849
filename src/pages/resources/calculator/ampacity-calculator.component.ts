import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { infoDialogLook } from '../../../components/info-dialog/info-dialog.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { ampacityTable } from '../ampacity-table';
import { ReferenceChoice } from '../reference-table';
import { CalculatorComponent } from './calculator.component';
import type { CalculatorField } from './calculator.component';

/** Tells how many amperes a copper conductor may carry. */
@Component({
  selector: 'ampacity-calculator',
  imports: [CalculatorComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <resource-calculator
      heading="Ampacity&#10;Calculator"
      picture="ampacityHeader.png"
      unit="amps"
      [fields]="fields"
      [result]="choice.result()"
      (info)="showAmpacityInfo()"
    />
  `,
  host: { style: 'display: grid' },
})
export class AmpacityCalculatorComponent {
  protected readonly choice = new ReferenceChoice(ampacityTable.ampacity, ampacityTable.sizeOrder);
  protected readonly fields: CalculatorField[] = [
    {
      label: 'Conductor Location',
      options: signal(ampacityTable.conductorLocationOrder),
      value: this.choice.first,
    },
    {
      label: 'Temperature Rating of Conductor',
      options: signal(ampacityTable.temperatureOrder),
      value: this.choice.second,
    },
    { label: 'Size (AWG OR kcmil)', options: this.choice.sizes, value: this.choice.size },
  ];
  private readonly stack = injectPageStack();

  protected showAmpacityInfo(): void {
    void this.stack.openModal('AmpacityInfoPage', {}, infoDialogLook);
  }
}
