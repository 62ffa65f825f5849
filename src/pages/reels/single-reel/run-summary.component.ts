import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { StringUtil } from '../../../models/string-util';
import type { SingleReelDefinition, WireReelField } from '../../builder/reel-records';
import type { Values } from '../fields';
import { SIZE, colorNameOf } from '../single-reel';
import type { Run } from '../single-reel';
import { WireDotComponent } from '../wire-dot.component';

/** A run that is not being edited, in short. */
@Component({
  selector: 'run-summary',
  imports: [WireDotComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (wires().length) {
      <p><b>Run Length:</b> {{ length() }}</p>
      <ul>
        @for (wire of wires(); track $index) {
          <li>
            <wire-dot [wire]="wire" />
            <span>
              {{ wire.title }}
              <span class="detail">{{ wire.size }}</span>
            </span>
          </li>
        }
      </ul>
    } @else {
      <p>No wires selected.</p>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 0 16px;
    }
    p {
      margin: 0 0 12px;
    }
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(160px, 1fr));
      gap: 12px;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
      gap: 10px;
    }
  `,
})
export class RunSummaryComponent {
  readonly run = input.required<Run>();
  readonly definition = input.required<SingleReelDefinition>();

  protected readonly length = computed(() => {
    const isLength = ({ Name }: WireReelField) => StringUtil.lowercaseEquals(Name, 'Run Length');
    const unit = this.definition().RunFields.find(isLength)?.UnitOfMeasurement ?? '';
    return `${this.run().values['RunLength'] ?? ''} ${StringUtil.lowercaseEquals(unit, 'feet') ? 'ft' : unit}`;
  });

  protected readonly wires = computed(() => {
    const { WireFields, GroundWireFields } = this.definition();
    const { wires = [], ground } = this.run();
    const of = (formData: Values, title: string) => ({
      formData,
      empty: false,
      title,
      size: `Size - ${formData[SIZE] ?? ''}`,
    });
    const shown = wires.map((wire) => of(wire, colorNameOf(WireFields, wire)));
    if (!ground || !wires.length) return shown;
    return [of(ground, `Ground (${colorNameOf(GroundWireFields, ground)})`), ...shown];
  });
}
