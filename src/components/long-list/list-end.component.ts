import { ChangeDetectionStrategy, Component, ElementRef, inject, input, output } from '@angular/core';
import type { OnDestroy, OnInit } from '@angular/core';

/**
 * Marks the end of the rows drawn so far. While it is less than `screens` screens away, it emits `near` every frame.
 */
@Component({
  selector: 'list-end',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '',
  styles: `
    :host {
      position: absolute;
      bottom: 0;
      width: 1px;
      max-height: 100%;
      visibility: hidden;
      pointer-events: none;
    }
  `,
  host: { '[style.height.vh]': 'screens() * 100' },
})
export class ListEndComponent implements OnInit, OnDestroy {
  readonly screens = input(1);
  /** Waits until the user has been elsewhere. */
  readonly anew = input(false);
  readonly near = output<void>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private observer?: IntersectionObserver;

  ngOnInit(): void {
    let isWaiting = this.anew();
    const observer = (this.observer = new IntersectionObserver((entries) => {
      const { isIntersecting } = entries.at(-1)!;
      isWaiting &&= isIntersecting;
      if (!isIntersecting || isWaiting) return;
      this.near.emit();
      // An observer reports changes only; observing anew makes it report the current state.
      observer.unobserve(this.element);
      observer.observe(this.element);
    }));
    observer.observe(this.element);
  }

  ngOnDestroy(): void {
    this.observer?.disconnect();
  }
}
