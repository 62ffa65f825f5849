import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** Less than this share, or this many pixels, out of sight need no arrow. */
const WORTH_AN_ARROW = 0.05;
const NEAR_THE_END = 50;

/** A row that scrolls sideways, with an arrow at each end behind which it goes on. */
@Component({
  selector: 'sideways-scroll',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div #area class="area" (scroll)="look()"><ng-content /></div>
    <ion-icon name="zuv-arrow-back" aria-hidden="true" [class.shown]="goesOn().before" />
    <ion-icon name="zuv-arrow-forward" aria-hidden="true" [class.shown]="goesOn().after" />
  `,
  styles: `
    :host {
      display: block;
      position: relative;
      min-height: 0;
    }
    .area {
      display: flex;
      gap: 16px;
      height: 100%;
      padding: 4px 16px 16px;
      overflow: auto hidden;
    }
    ion-icon {
      position: absolute;
      top: calc(50% - 20px);
      left: 16px;
      padding: 9px;
      border-radius: 50%;
      background: rgb(29 38 48 / 85%);
      color: #fff;
      font-size: 22px;
      opacity: 0;
      pointer-events: none;
      transition: opacity 0.2s;
    }
    ion-icon:last-child {
      right: 16px;
      left: auto;
    }
    .shown {
      opacity: 1;
    }
  `,
  host: { '(window:resize)': 'look()' },
})
export class SidewaysScrollComponent {
  /** Whatever changes with what stands in the row. */
  readonly content = input.required<unknown>();

  private readonly area = viewChild.required<ElementRef<HTMLElement>>('area');
  protected readonly goesOn = signal({ before: false, after: false });

  constructor() {
    afterRenderEffect(() => {
      this.content();
      this.look();
    });
  }

  protected look(): void {
    const { scrollWidth, clientWidth, scrollLeft } = this.area().nativeElement;
    const hidden = scrollWidth - clientWidth;
    const canScroll = hidden / scrollWidth > WORTH_AN_ARROW;
    this.goesOn.set({
      before: canScroll && scrollLeft > NEAR_THE_END,
      after: canScroll && hidden - scrollLeft > NEAR_THE_END,
    });
  }
}
