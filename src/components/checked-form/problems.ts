import { ElementRef, Injector, afterNextRender, inject } from '@angular/core';
import type { AbstractControl } from '@angular/forms';

/**
 * What the user is to be told about a control: nothing before it was changed, nor while it is being typed, unless the
 * validator wants it said `atOnce`.
 */
export function problemOf({ dirty, touched, value, errors }: AbstractControl): string | undefined {
  return dirty && (touched || !value || errors?.['atOnce']) ? errors?.['problem'] : undefined;
}

/** Brings the user to the first field of a page that is marked as wrong. */
export function focusFirstProblem(page: HTMLElement): void {
  const field = page.querySelector<HTMLElement>('button.invalid, [aria-invalid=true]');
  field?.focus({ preventScroll: true });
  field?.scrollIntoView({ block: 'center', behavior: 'smooth' });
}

/** For a component that has just marked what is wrong in it: brings the user there once that is drawn. */
export function injectProblemFocus(): () => void {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const injector = inject(Injector);
  return () => afterNextRender(() => focusFirstProblem(element), { injector });
}
