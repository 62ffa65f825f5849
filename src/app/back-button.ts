import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import type { BackButtonEvent } from '@ionic/core';

/** Overlays close themselves on the device's back button at priority 100; a modal's pages go back before that. */
const BEFORE_OVERLAYS = 101;
const AFTER_ALL = 0;

/** The entry of the browser's history that its Back may use up. */
const SPARE_ENTRY = 'spare';

/** The device's back button, or the browser's: back in the stack of pages on top, and out of the application at the end. */
@Injectable({ providedIn: 'root' })
export class BackButton {
  start(): void {
    if (!Capacitor.isNativePlatform()) this.followBrowser();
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

  /** From a tab's first page, a second Back leaves the application. */
  private followBrowser(): void {
    // Browsers pass over entries that were made without the user's doing.
    const keepSpareEntry = () => history.state !== SPARE_ENTRY && history.pushState(SPARE_ENTRY, '');
    window.addEventListener('click', keepSpareEntry, true);
    window.addEventListener('popstate', () => document.dispatchEvent(new Event('backbutton')));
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
