import { DestroyRef, inject } from '@angular/core';
import type { BackButtonEvent } from '@ionic/core';

const BEFORE_ALL = 1000;

/** Keeps the device's back button from doing anything for as long as the calling page is there. */
export function blockBackButton(): void {
  const block = (event: Event) => (event as BackButtonEvent).detail.register(BEFORE_ALL, () => undefined);
  document.addEventListener('ionBackButton', block);
  inject(DestroyRef).onDestroy(() => document.removeEventListener('ionBackButton', block));
}
