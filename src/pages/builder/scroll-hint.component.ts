import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** Less than this share out of sight needs no hint. */
const WORTH_A_HINT = 0.05;
const SHOWN_FOR = 5000;

/** An arrow at the bottom of the page that tells of more below, until the user scrolls or some seconds have passed. */
@Component({
  selector: 'scroll-hint',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<ion-icon name="zuv-arrow-down" />`,
  styles: `
    :host {
      position: absolute;
      z-index: 2;
      bottom: 16px;
      left: 50%;
      display: grid;
      place-items: center;
      width: 44px;
      height: 44px;
      border-radius: 10px;
      background: rgb(29 38 48 / 85%);
      color: #fff;
      font-size: 24px;
      opacity: 0;
      translate: -50%;
      pointer-events: none;
      transition: opacity 0.5s;
    }
    :host(.shown) {
      opacity: 1;
    }
  `,
  host: { 'aria-hidden': 'true', '[class.shown]': 'isShown()' },
})
export class ScrollHintComponent {
  protected readonly isShown = signal(false);
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  show(area: HTMLElement): void {
    if ((area.scrollHeight - area.clientHeight) / area.scrollHeight <= WORTH_A_HINT) return;
    this.isShown.set(true);
    area.addEventListener('scroll', () => this.fade(), { once: true });
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.fade(), SHOWN_FOR);
  }

  fade(): void {
    this.isShown.set(false);
  }
}
