import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { Run } from '../single-reel';
import { edgesOf, outlineOf, strandsOf } from './windings';

/** A single reel from the side, wound up to one of its runs. */
@Component({
  selector: 'single-reel-drawing',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="reel" aria-hidden="true">
      @for (edge of edges(); track $index) {
        <i class="edge" [class.hidden]="edge.isHidden" [style.top.px]="edge.top"></i>
      }
      @for (outline of outlines(); track outline.run) {
        <div
          class="run"
          [class.last]="outline.isLast"
          [class.bare]="outline.isLast && !outline.strands.length"
          [class.winds]="outline.isLast && winds()"
          [style.top.px]="outline.top"
          [style.height.px]="outline.height"
        >
          @for (color of outline.strands; track $index) {
            <i [style.--color]="color && '#' + color" [class.none]="!color"></i>
          }
        </div>
      }
    </div>
  `,
  styleUrl: './single-reel-drawing.component.scss',
})
export class SingleReelDrawingComponent {
  readonly runs = input.required<readonly Run[]>();
  /** The run up to which it is wound; the first is 1. */
  readonly number = input.required<number>();
  /** Its wires are wound onto the reel at this moment. */
  readonly winds = input(false);

  protected readonly edges = computed(() => edgesOf(this.runs(), this.number()));
  protected readonly outlines = computed(() =>
    this.runs()
      .slice(0, this.number())
      .map((run, at) => ({
        run,
        isLast: at + 1 === this.number(),
        strands: strandsOf(run),
        ...outlineOf(at + 1, this.runs().length),
      })),
  );
}
