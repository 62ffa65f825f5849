import { ChangeDetectionStrategy, Component, computed, inject, input, resource, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { injectProblemFocus } from '../../../components/checked-form/problems';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { BuilderData } from '../../builder/builder-data';
import { injectOpenMyOrder } from '../../builder/open-my-order';
import type { ReelKind } from '../../builder/reel-records';
import { ChoiceButtonsComponent } from '../choice-buttons.component';
import { numbersBetween } from '../fields';

/** A new reel's name, and how much goes onto it. */
@Component({
  selector: 'page-wire-reel-new',
  imports: [
    ChoiceButtonsComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    LoadFailedComponent,
    PageButtonComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo inProductBuilder [headerText]="title()" />
    <ion-content>
      @if (numbers.hasValue()) {
        <h2>{{ title() }}</h2>
        <form-row label="Name this reel" [error]="isNameMissing() && 'Name this reel'">
          <input
            #field
            autocomplete="off"
            maxlength="50"
            [value]="name()"
            (input)="name.set(field.value)"
            (change)="wasNamed.set(true)"
          />
        </form-row>
        <section>
          <h3>How many {{ parts() }} do you want?</h3>
          <choice-buttons
            [label]="'Number of ' + parts()"
            [choices]="numbers.value()"
            [(value)]="count"
            [error]="isRefused() && !count() && 'Select the number of ' + parts() + ' you want this reel to have.'"
          />
        </section>
        <page-button label="Start Building Reel" (buttonClick)="startBuildingReel()" />
      } @else if (numbers.error()) {
        <load-failed
          message="The wire reels could not be loaded."
          [failure]="numbers.error()"
          (tryAgain)="numbers.reload()"
        />
      }
    </ion-content>
  `,
  styles: `
    h2 {
      margin: 0;
      padding: 24px 16px 4px;
      font-size: 22px;
      font-weight: 700;
    }
    section {
      padding: 20px 16px 8px;
    }
    h3 {
      margin: 0 0 8px;
      font-size: 14px;
      font-weight: 600;
    }
  `,
})
export class WireReelNewPage {
  readonly kind = input.required<ReelKind>();

  private readonly data = inject(BuilderData);
  private readonly events = injectEvents();
  private readonly focusFirstProblem = injectProblemFocus();
  private readonly stack = injectPageStack();
  readonly openMyOrder = injectOpenMyOrder();

  protected readonly title = computed(() => (this.kind() === 'parallel' ? 'Parallel Reel' : 'Single Reel'));
  protected readonly parts = computed(() => (this.kind() === 'parallel' ? 'cells' : 'runs'));
  protected readonly numbers = resource({ loader: () => this.findNumbers() });
  protected readonly name = signal('');
  protected readonly count = signal<string | null | undefined>(undefined);
  protected readonly wasNamed = signal(false);
  protected readonly isRefused = signal(false);
  protected readonly isNameMissing = computed(() => !this.name().trim() && (this.isRefused() || this.wasNamed()));

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Product Builder Wire Reel New Page');
  }

  protected startBuildingReel(): void {
    const reelName = this.name();
    const count = Number(this.count());
    if (!reelName.trim() || !count) {
      this.isRefused.set(true);
      this.focusFirstProblem();
    } else if (this.kind() === 'parallel') void this.stack.open('WireReelEditPage', { reelName, cellCount: count });
    else void this.stack.open('SingleReelEditPage', { reelName, runCount: count });
  }

  private async findNumbers(): Promise<string[]> {
    const reels = (await this.data.getWireReels())!;
    const { ParallelReel: parallel, SingleReel: single } = reels;
    const numbers =
      this.kind() === 'parallel'
        ? numbersBetween(parallel.minCells, parallel.maxCells)
        : numbersBetween(single.minRuns, single.maxRuns);
    return numbers.map(String);
  }
}
