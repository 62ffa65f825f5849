import { ChangeDetectionStrategy, Component, ElementRef, inject, input, output } from '@angular/core';
import type { OnDestroy, OnInit } from '@angular/core';

/** The end of what is drawn. While it is less than `screens` away it says so, once a frame. */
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
  readonly near = output<void>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private observer?: IntersectionObserver;

  ngOnInit(): void {
    const observer = (this.observer = new IntersectionObserver((entries) => {
      if (!entries.at(-1)!.isIntersecting) return;
      this.near.emit();
      // An observer tells changes only; a new one begins by telling how things are.
      observer.unobserve(this.element);
      observer.observe(this.element);
    }));
    observer.observe(this.element);
  }

  ngOnDestroy(): void {
    this.observer?.disconnect();
  }
}
