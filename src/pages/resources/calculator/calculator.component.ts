import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import type { Signal, WritableSignal } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { DeviceUtil } from '../../../services/device-util';
import { ResourceCardComponent } from '../resource-card.component';

/** One thing to choose in a calculator. */
export interface CalculatorField {
  /** The title of the list of options, and of the field if it has no `caption`. */
  label: string;
  caption?: string;
  options: Signal<string[]>;
  value: WritableSignal<string>;
}

/** Looks a value up by what the user chooses, and shows it large enough to read at arm's length. */
@Component({
  selector: 'resource-calculator',
  imports: [IonButton, IonIcon, ResourceCardComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './calculator.component.html',
  styleUrl: './calculator.component.scss',
})
export class CalculatorComponent {
  readonly heading = input.required<string>();
  readonly picture = input.required<string>();
  readonly fields = input.required<CalculatorField[]>();
  readonly result = input('');
  readonly unit = input('');
  readonly info = output<void>();

  protected readonly isTablet = inject(DeviceUtil).isTablet();
}
