import { Directive, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';

const NEAR_TOP = 44;
const SMALLEST_MOVE = 5;

/** Lets the element of class "top-band" in a page's content give way while the user scrolls down, until the way up. */
@Directive({
  selector: 'ion-content[hides-top-band]',
  host: { '[class.top-band-away]': 'away()', '(ionScrollEnd)': 'scrolled($event.target)' },
})
export class HidesTopBandDirective {
  protected readonly away = signal(false);
  private last = 0;

  constructor() {
    inject(IonContent).scrollEvents = true;
  }

  protected async scrolled(content: HTMLIonContentElement): Promise<void> {
    const { scrollTop } = await content.getScrollElement();
    if (Math.abs(scrollTop - this.last) <= SMALLEST_MOVE) return;
    this.away.set(scrollTop >= NEAR_TOP && scrollTop > this.last);
    this.last = scrollTop;
  }
}
