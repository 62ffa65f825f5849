import { ChangeDetectionStrategy, Component, Directive, ViewContainerRef, inject, output, signal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import type { ScrollCustomEvent } from '@ionic/angular';

const NEAR_TOP = 50;

@Component({
  selector: 'button-to-top',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button
      type="button"
      class="button-to-top"
      aria-label="Back to top"
      [class.shown]="shown()"
      (click)="pressed.emit()"
    >
      <ion-icon name="zuv-arrow-up" aria-hidden="true" />
    </button>
  `,
  styleUrl: './button-to-top.component.scss',
  host: { slot: 'fixed' },
})
class ButtonToTopComponent {
  readonly shown = signal(false);
  readonly pressed = output<void>();
}

/** Gives a page's content a floating button back to the top, shown once the user has scrolled down. */
@Directive({
  selector: 'ion-content[scroll-to-top]',
  host: { style: '--padding-bottom: 86px' }, // the last row must not end under the button
})
export class ScrollToTopDirective {
  private readonly button = inject(ViewContainerRef).createComponent(ButtonToTopComponent);

  constructor() {
    const content = inject(IonContent);
    const element = inject<ViewContainerRef>(ViewContainerRef).element.nativeElement as HTMLIonContentElement;
    content.scrollEvents = true;
    element.append(this.button.location.nativeElement);
    this.button.instance.pressed.subscribe(() => element.scrollToTop(300));
    // Not a listener of the host, which would check the whole page for changes at every frame of a scroll.
    element.addEventListener('ionScroll', (event) =>
      this.button.instance.shown.set((event as ScrollCustomEvent).detail.scrollTop > NEAR_TOP),
    );
  }
}
