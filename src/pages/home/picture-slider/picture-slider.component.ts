/*
 * Shows pictures one at a time, with a dot for each if there are several. After rendering, an
 * effect loads the moving part and starts it on the element; that part reports the slide on view
 * back through `current`, which marks the dot.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { AttachedPictureDirective } from '../../../components/attached-picture.directive';

const INTERVAL = 7000;

/**
 * Pictures that take turns. The first stands there at once; what moves them loads afterwards and changes nothing
 * of the layout.
 */
@Component({
  selector: 'picture-slider',
  imports: [AttachedPictureDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div #slider class="swiper">
      <div class="swiper-wrapper">
        @for (picture of pictures(); track $index) {
          <img attached class="swiper-slide" [src]="picture" alt="" draggable="false" />
        }
      </div>
    </div>
    @if (pictures().length > 1) {
      <div class="dots" aria-hidden="true">
        @for (picture of pictures(); track $index) {
          <span [class.current]="$index === current()"></span>
        }
      </div>
    }
  `,
  styleUrl: './picture-slider.component.scss',
})
export class PictureSliderComponent {
  readonly pictures = input.required<string[]>();

  protected readonly current = signal(0);
  private readonly slider = viewChild.required<ElementRef<HTMLElement>>('slider');

  constructor() {
    // Reads `pictures`, so a new list first runs the cleanup and then starts again on the new
    // images.
    afterRenderEffect((onCleanup) => {
      // A single picture, or none, needs no movement, and the import is spared.
      if (this.pictures().length < 2) return;
      const element = this.slider().nativeElement;
      let isGone = false;
      let stop: (() => void) | undefined;
      onCleanup(() => {
        isGone = true;
        stop?.();
      });
      void import('./swiper').then(({ startSwiper }) => {
        // The component may be destroyed or its pictures replaced while the import is under way.
        // Cleanup has then run with `stop` still unset, so starting now would leave a slider that
        // nobody stops.
        if (!isGone) stop = startSwiper(element, INTERVAL, (slide) => this.current.set(slide));
      });
    });
  }
}
