import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import type { StoredWire } from '../../builder/reel-records';
import { colorCodeOf } from '../wire-color';

/** How the cells were when something last changed that shows. */
export interface ReelDrawing {
  cells: readonly StoredWire[];
  /** The number of the cell onto which its wire is wound, or all. */
  winds?: number | 'all';
  /** The number of the cell that loses its wire. */
  fades?: number;
}

/** A parallel reel from the front: its cells side by side, each in its wire's colour. */
@Component({
  selector: 'parallel-reel-drawing',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (shown of [drawing()]; track shown) {
      <div class="reel" aria-hidden="true">
        @for (cell of shown.cells; track cell.wireNumberInReel) {
          @let color = colorOf(cell);
          <div
            class="cell"
            [class.winds]="!cell.empty && (shown.winds === 'all' || shown.winds === cell.wireNumberInReel)"
            [class.fades]="shown.fades === cell.wireNumberInReel"
            [style.--color]="color"
            [style.--wait]="shown.winds === 'all' ? '0.5s' : '0s'"
          >
            <i class="strand"></i>
            @if (color) {
              <i class="wire" (animationend)="shown.fades === cell.wireNumberInReel && faded.emit()"></i>
            }
          </div>
        }
      </div>
    }
  `,
  styleUrl: './parallel-reel-drawing.component.scss',
})
export class ParallelReelDrawingComponent {
  readonly drawing = input.required<ReelDrawing>();
  readonly faded = output<void>();

  protected colorOf(cell: StoredWire): string | null {
    const code = colorCodeOf(cell);
    return code ? `#${code}` : null;
  }
}
