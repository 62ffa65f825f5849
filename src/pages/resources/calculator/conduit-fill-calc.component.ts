import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { infoDialogLook } from '../../../components/info-dialog/info-dialog.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { conduitFillTable } from '../conduit-fill-table';
import { ReferenceChoice } from '../reference-table';
import { CalculatorComponent } from './calculator.component';
import type { CalculatorField } from './calculator.component';

/** Tells how many conductors of one size fit in a conduit. */
@Component({
  selector: 'conduit-fill-calc',
  imports: [CalculatorComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <resource-calculator
      heading="Conduit Fill&#10;Calculator"
      picture="conduitFillHeader.png"
      [fields]="fields"
      [result]="choice.result()"
      [unit]="choice.result() === '1' ? 'wire' : 'wires'"
      (info)="showConduitInfo()"
    />
  `,
  host: { style: 'display: grid' },
})
export class ConduitFillCalcComponent {
  protected readonly choice = new ReferenceChoice(conduitFillTable.conduitFill, conduitFillTable.wireSizeOrder);
  protected readonly fields: CalculatorField[] = [
    { label: 'Trade Size', options: signal(conduitFillTable.tradeSizeOrder), value: this.choice.first },
    { label: 'Conduit Type', options: signal(conduitFillTable.conduitTypeOrder), value: this.choice.second },
    {
      label: 'Wire Size/Conductor Size',
      caption: 'Wire Size (THWN, THHN)\nConductor Size AWG/kcmil',
      options: this.choice.sizes,
      value: this.choice.size,
    },
  ];
  private readonly stack = injectPageStack();

  protected showConduitInfo(): void {
    void this.stack.openModal('ConduitInfoPage', {}, infoDialogLook);
  }
}
