import { Directive, inject, input, numberAttribute, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';

const NEAR_TOP = 44;
const SMALLEST_MOVE = 5;

/**
 * Hides the element of class "top-band" while the user scrolls down, and shows it again on scrolling up. The value is
 * the least number of pixels that count as scrolling up; so near to the end none do, since a list bounces there.
 */
@Directive({
  selector: 'ion-content[hides-top-band]',
  host: {
    '[class.top-band-away]': 'away()',
    '(ionScrollEnd)': 'scrolled($event.target)',
  },
})
export class HidesTopBandDirective {
  readonly wayUp = input(0, { alias: 'hides-top-band', transform: (value: unknown) => numberAttribute(value, 0) });

  protected readonly away = signal(false);
  private last = 0;

  constructor() {
    inject(IonContent).scrollEvents = true;
  }

  protected async scrolled(content: HTMLIonContentElement): Promise<void> {
    const { scrollTop, scrollHeight, clientHeight } = await content.getScrollElement();
    if (Math.abs(scrollTop - this.last) <= SMALLEST_MOVE) return;
    const wayUp = this.wayUp();
    const isWayUp = this.last - scrollTop > wayUp && (!wayUp || scrollHeight - clientHeight - scrollTop > wayUp);
    // The band may begin below other things. Hidden before it has left its place, it would leave a gap there.
    const above = content.querySelector('.top-band')?.previousElementSibling?.getBoundingClientRect().bottom;
    const scrolledPast = above === undefined ? scrollTop : content.getBoundingClientRect().top - above;
    this.away.set(scrolledPast >= NEAR_TOP && !isWayUp);
    this.last = scrollTop;
  }
}
