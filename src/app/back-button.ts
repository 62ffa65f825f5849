import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import type { BackButtonEvent } from '@ionic/core';

/** Overlays close themselves on the device's back button at priority 100; a modal's pages go back before that. */
const BEFORE_OVERLAYS = 101;
const AFTER_ALL = 0;

/** The device's back button: back in the stack of pages on top, and out of the application at the end. */
@Injectable({ providedIn: 'root' })
export class BackButton {
  start(): void {
    document.addEventListener('ionBackButton', (event) => {
      const { register } = (event as BackButtonEvent).detail;
      register(BEFORE_OVERLAYS, async (processNext) => {
        const overlay = topOverlay();
        // While something is on its way there is no way back, least of all for the page below.
        if (overlay?.localName === 'ion-loading') return;
        if (!(await goBack(overlay?.querySelector('ion-nav')))) processNext();
      });
      register(AFTER_ALL, async () => {
        const nav = document.querySelector<HTMLIonNavElement>('page-tabs .shown ion-nav');
        if (!(await goBack(nav))) await App.minimizeApp().catch(() => undefined);
      });
    });
  }
}

async function goBack(nav: HTMLIonNavElement | null | undefined): Promise<boolean> {
  return !!nav && (await nav.canGoBack()) && nav.pop();
}

function topOverlay(): Element | undefined {
  const overlays = document.querySelectorAll('ion-modal, ion-alert, ion-popover, ion-loading, ion-action-sheet');
  const shown = [...overlays].filter((overlay) => !overlay.classList.contains('overlay-hidden'));
  return shown.sort((a, b) => Number(getComputedStyle(b).zIndex) - Number(getComputedStyle(a).zIndex))[0];
}
