import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  ViewEncapsulation,
  afterNextRender,
  inject,
  input,
  viewChild,
} from '@angular/core';
import type { AccordionItem } from '../../models/accordion-item';

const EDGE = 8;
/** From the middle of the button to the bubble, with the triangle between them. */
const GAP = 12;

/** An item's help text in a bubble under the help button. A tap anywhere closes it. */
@Component({
  selector: 'item-tooltip',
  changeDetection: ChangeDetectionStrategy.OnPush,
  encapsulation: ViewEncapsulation.None,
  template: `
    <button type="button" class="layer" [attr.aria-label]="accordionItem().tooltipText" (click)="backdropClicked()">
      <span #bubble class="bubble">{{ accordionItem().tooltipText }}</span>
    </button>
  `,
  styleUrl: './tooltip.component.scss',
})
export class TooltipComponent {
  readonly accordionItem = input.required<AccordionItem>();
  /** The tap on the help button. */
  readonly event = input.required<Event>();

  /** Set by the popover that shows it. */
  popover?: HTMLIonPopoverElement;
  private readonly bubble = viewChild.required<ElementRef<HTMLElement>>('bubble');

  constructor() {
    // The bubble has no size before the popover is on screen.
    const sized = new ResizeObserver(() => this.place());
    afterNextRender(() => sized.observe(this.bubble().nativeElement));
    inject(DestroyRef).onDestroy(() => sized.disconnect());
  }

  protected backdropClicked(): void {
    void this.popover?.dismiss();
  }

  /** The triangle points at the button, from above where there is no room below; the bubble stays on the screen. */
  private place(): void {
    const bubble = this.bubble().nativeElement;
    const target = (this.event().target as HTMLElement).getBoundingClientRect();
    const screen = document.body.getBoundingClientRect(); // without what lies behind the clock
    const middle = target.left + target.width / 2;
    const width = bubble.offsetWidth;
    const left = Math.max(EDGE, Math.min(middle - width / 2, screen.width - width - EDGE));
    const height = bubble.offsetHeight;
    const center = target.top + target.height / 2 - screen.top;
    const above = center + GAP + height > screen.height - EDGE;
    bubble.classList.toggle('above', above);
    bubble.style.top = `${above ? center - GAP - height : center + GAP}px`;
    bubble.style.left = `${left}px`;
    bubble.style.setProperty('--pointer', `${middle - left}px`);
  }
}
