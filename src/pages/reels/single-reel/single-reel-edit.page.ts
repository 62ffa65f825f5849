/*
 * Holds the runs of a reel as a list, and beside it the open run as a separate value that goes
 * back into the list only when it is complete, untouched or reset. A resource loads definition,
 * id, name and runs together, and the linked signals start from that result and are then changed
 * locally. The methods change the list through `change` and switch the open run through `openRun`,
 * which also clear the winding and the problem marks. Runs are matched by key, because an edited
 * run is a new object.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  linkedSignal,
  resource,
  signal,
} from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { injectProblemFocus } from '../../../components/checked-form/problems';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { Messages } from '../../../services/messages';
import { BuilderData } from '../../builder/builder-data';
import { limitOf } from '../fields';
import { ReelEditor } from '../reel-editor';
import { ReelFooterComponent } from '../reel-footer.component';
import { isComplete, isUntouched, newRun, prepared, runsOf, storedReel } from '../single-reel';
import type { Run } from '../single-reel';
import { RunFormComponent } from './run-form.component';
import { RunSummaryComponent } from './run-summary.component';
import { SingleReelDrawingComponent } from './single-reel-drawing.component';
import { strandsOf } from './windings';

/** Composes a single reel run after run. What is entered into the open run reaches reel and drawing when it closes. */
@Component({
  selector: 'page-single-reel-edit',
  imports: [
    HeaderNavComponent,
    IonContent,
    IonIcon,
    LoadFailedComponent,
    ReelFooterComponent,
    RunFormComponent,
    RunSummaryComponent,
    SingleReelDrawingComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './single-reel-edit.page.html',
  styleUrl: './single-reel-edit.page.scss',
})
export class SingleReelEditPage {
  readonly reelId = input<string>();
  readonly reelName = input<string>();
  readonly runCount = input<number>();

  private readonly data = inject(BuilderData);
  protected readonly editor = new ReelEditor('single');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly focusFirstProblem = injectProblemFocus();
  private readonly injector = inject(Injector);
  protected readonly keyboard = inject(SoftKeyboard);
  private readonly messages = inject(Messages);

  /**
   * Without params the loader does not follow the inputs: a later change of `reelId` loads nothing
   * again.
   */
  protected readonly loaded = resource({ loader: () => this.load() });
  /**
   * Undefined while loading and after a failure, so that name and runs fall back to '' and an
   * empty list.
   */
  private readonly reel = computed(() => (this.loaded.hasValue() ? this.loaded.value() : undefined));
  protected readonly definition = computed(() => this.reel()?.definition);
  protected readonly name = linkedSignal(() => this.reel()?.reelName ?? '');
  protected readonly runs = linkedSignal<readonly Run[]>(() => this.reel()?.runs ?? []);
  /** The run that is edited, as far as it has got. */
  protected readonly open = linkedSignal<Run | undefined>(() => (this.reelId() ? undefined : this.reel()?.runs[0]));
  protected readonly openKey = computed(() => this.open()?.key);
  protected readonly showsProblems = signal(false);
  /** The run whose wires are just being wound onto the drawing. */
  protected readonly winding = signal<string | undefined>(undefined);
  /**
   * Where no limit is known it counts as 0, and no run can be added. With a limit of 4, three runs
   * leave room for one more.
   */
  protected readonly canAddRun = computed(() => this.runs().length < (limitOf(this.definition()?.maxRuns) ?? 0));

  protected async editRun(run: Run): Promise<void> {
    const open = this.open();
    if (open && (isUntouched(open) || isComplete(open, this.definition()!))) this.put(open);
    else if (open) {
      const number = this.runs().findIndex(({ key }) => key === open.key) + 1;
      const message = `Run ${number} has not been completed. Do you want to remove the information you entered to continue?`;
      if (!(await this.messages.confirm({ message }, 'Yes', 'Cancel'))) return;
      // The fresh run takes the old key, so it replaces the discarded entries at the same place in
      // the list.
      this.put(newRun(this.definition()!, open.key));
    }
    this.openRun(run);
    this.scrollTo(run);
  }

  /**
   * `run` is the state to compare with, `open` what was entered since. An incomplete run stays
   * open and the list stays as it is.
   */
  protected saveUpdates(run: Run): void {
    const open = this.open()!;
    if (!isComplete(open, this.definition()!)) return this.tellProblems();
    const saved = { ...open, isDrawn: true };
    // This has to come before `winding` is set, because `put` ends in `change`, which clears it.
    this.put(saved);
    // Both lists of colours are compared as comma-separated text. A run not drawn before gives '',
    // so its first colours count as a change; saving the same colours again winds nothing.
    if (String(strandsOf(saved)) !== String(strandsOf(run))) {
      this.winding.set(saved.key);
      this.scrollTo(saved);
    }
    const next = this.runs()[this.runs().findIndex(({ key }) => key === run.key) + 1];
    // The following run opens only if it has no `wires`; even an empty array keeps it closed.
    // After the last run `next` is undefined, and no run stays open.
    this.openRun(next?.wires ? undefined : next);
  }

  protected addRun(): void {
    if (this.canAddRun()) this.change([...this.runs(), newRun(this.definition()!)]);
  }

  protected async removeRun(run: Run): Promise<void> {
    const isOpen = run.key === this.openKey();
    const message = 'Are you sure you want to remove this run? Any unsaved work will be lost.';
    if ((isOpen || run.wires?.length) && !(await this.messages.confirm({ message }, 'Yes, Leave', 'Cancel'))) return;
    // Closed first, or `open` would still hold a run that has left the list, and `save` would
    // check it.
    if (isOpen) this.openRun(undefined);
    this.change(this.runs().filter(({ key }) => key !== run.key));
  }

  /** To the place of the one before it, or the one after it. */
  protected moveRun(at: number, to: number): void {
    const runs = this.runs();
    // Both values come from the array before the swap, and `with` copies, so the signal sees a new
    // list. With `at` 2 and `to` 1 the two runs change places.
    this.change(runs.with(at, runs[to]).with(to, runs[at]));
    this.scrollTo(runs[at]);
  }

  protected async rename(): Promise<void> {
    this.name.set(await this.editor.rename(this.name()));
  }

  /** A run that is not finished is opened, and says what is missing. */
  protected async save(): Promise<void> {
    const [definition, open] = [this.definition()!, this.open()];
    const isUnfinished = (run: Run) => !isComplete(run, definition);
    if (open && isUnfinished(open)) return this.tellProblems();
    if (open) this.put(open);
    const unfinished = this.runs().find(isUnfinished);
    if (unfinished) {
      // Opening resets `showsProblems`, so the problems can only be told afterwards.
      this.openRun(unfinished);
      return this.tellProblems();
    }
    const reel = storedReel({ id: this.id(), reelName: this.name() }, this.runs(), definition);
    await this.editor.save(reel, !!this.reelId());
  }

  protected id(): string {
    return this.reel()!.id;
  }

  private openRun(run: Run | undefined): void {
    this.showsProblems.set(false);
    this.open.set(run);
  }

  private tellProblems(): void {
    this.showsProblems.set(true);
    this.focusFirstProblem();
  }

  private put(run: Run): void {
    this.change(this.runs().map((each) => (each.key === run.key ? run : each)));
  }

  private change(runs: readonly Run[]): void {
    // Any change of the list ends the winding, so that moving or removing a run does not leave it
    // marked.
    this.winding.set(undefined);
    this.runs.set(runs);
  }

  private scrollTo({ key }: Run): void {
    const show = () =>
      this.element.querySelector(`[data-run="${key}"]`)?.scrollIntoView({ block: 'start', behavior: 'smooth' });
    // The target may only get its place with the next rendering. The injector is passed because
    // this runs outside an injection context.
    afterNextRender(show, { injector: this.injector });
  }

  private async load() {
    const definition = prepared((await this.data.getWireReels())!.SingleReel);
    const id = this.reelId();
    if (id) {
      const reel = await this.editor.find(id);
      return { definition, id, reelName: reel.reelName, runs: runsOf(reel, definition) };
    }
    // Each place gets a run from its own call of `newRun`; without a `runCount` the reel starts
    // empty.
    const runs = Array.from({ length: this.runCount() ?? 0 }, () => newRun(definition));
    return { definition, id: crypto.randomUUID(), reelName: this.reelName() ?? '', runs };
  }
}
