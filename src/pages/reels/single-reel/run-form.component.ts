import { ChangeDetectionStrategy, Component, computed, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { SingleReelDefinition } from '../../builder/reel-records';
import { ChoiceButtonsComponent } from '../choice-buttons.component';
import { limitOf, numbersBetween, problemsIn, valuesOf } from '../fields';
import type { Values } from '../fields';
import { ReelFieldsComponent } from '../reel-fields.component';
import { SIZE, changedRun, requirementsOf } from '../single-reel';
import type { Run } from '../single-reel';

/** The run that is edited: first its own fields, then how many wires it has, then these. */
@Component({
  selector: 'run-form',
  imports: [ChoiceButtonsComponent, IonIcon, ReelFieldsComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './run-form.component.html',
  styleUrl: './run-form.component.scss',
})
export class RunFormComponent {
  readonly definition = input.required<SingleReelDefinition>();
  readonly run = model.required<Run>();
  readonly showsProblems = input.required<boolean>();

  protected readonly size = SIZE;
  protected readonly requirements = computed(() => requirementsOf(this.run(), this.definition()));
  protected readonly runProblems = computed(() => problemsIn(this.definition().RunFields, this.run().values, 'single'));
  protected readonly groundProblems = computed(() =>
    problemsIn(this.definition().GroundWireFields, this.run().ground ?? {}, 'single'),
  );
  protected readonly wireProblems = computed(() =>
    this.run().wires?.map((wire) => problemsIn(this.definition().WireFields, wire, 'single')),
  );
  protected readonly wireCounts = computed(() => {
    const { minWiresPerRun, maxWiresPerRun } = this.definition();
    return numbersBetween(minWiresPerRun, maxWiresPerRun).map(String);
  });
  protected readonly canAddWire = computed(
    () => (this.run().wires?.length ?? Infinity) < (limitOf(this.definition().maxWiresPerRun) ?? 0),
  );

  protected change(change: Partial<Run>): void {
    this.run.update((run) => changedRun(run, change, this.definition()));
  }

  protected chooseCount(count: string): void {
    this.change({ wires: Array.from({ length: Number(count) }, () => this.newWire()) });
  }

  protected addWire(): void {
    if (this.canAddWire()) this.change({ wires: [...this.run().wires!, this.newWire()] });
  }

  protected changeWire(at: number, wire: Values): void {
    this.change({ wires: this.run().wires!.with(at, wire) });
  }

  protected deleteWire(at: number): void {
    this.change({ wires: this.run().wires!.toSpliced(at, 1) });
  }

  protected includeGround(isIncluded: boolean): void {
    this.change({ ground: isIncluded ? valuesOf(this.definition().GroundWireFields) : undefined });
  }

  private newWire(): Values {
    return valuesOf(this.definition().WireFields);
  }
}
