import { Injectable } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import type { BackButtonEvent } from '@ionic/core';

/** Before Ionic's own handling of overlays, which knows nothing of the pages in a modal. */
const BEFORE_OVERLAYS = 101;
const AFTER_ALL = 0;

/** Nobody goes back more often than this in one go. */
const MAX_SPARE_ENTRIES = 20;

/** Back on the device or in the browser closes the page on top; on the first page it leaves the application. */
@Injectable({ providedIn: 'root' })
export class BackButton {
  start(): void {
    const leave = Capacitor.isNativePlatform() ? () => App.minimizeApp() : followBrowser();
    document.addEventListener('ionBackButton', (event) => {
      const { register } = (event as BackButtonEvent).detail;
      register(BEFORE_OVERLAYS, async (processNext) => {
        const overlay = topOverlay();
        if (!overlay) return processNext();
        // What is below an overlay stays, also where the overlay itself can't be dismissed.
        if (!(await goBack(overlay.querySelector('ion-nav'))) && overlay.backdropDismiss)
          await overlay.dismiss(undefined, 'backdrop');
      });
      register(AFTER_ALL, async () => {
        if (!(await goBack(document.querySelector('page-tabs .shown ion-nav')))) await leave();
      });
    });
  }
}

/**
 * Each Back in a browser uses up an entry of its history. Browsers pass over entries that were made without the user's
 * doing, so every click makes one. Returns what takes the user to the first entry, from where Back leaves.
 */
function followBrowser(): () => void {
  const entry = () => Number(history.state) || 0;
  let current = entry();
  const addEntry = () => current < MAX_SPARE_ENTRIES && history.pushState(++current, '');
  window.addEventListener('click', addEntry, true);
  window.addEventListener('popstate', () => {
    const isBack = entry() < current;
    current = entry();
    if (isBack) document.dispatchEvent(new Event('backbutton'));
  });
  return () => {
    if (!current) return;
    history.go(-current);
    current = 0;
  };
}

async function goBack(nav: HTMLIonNavElement | null): Promise<boolean> {
  return !!nav && (await nav.canGoBack()) && nav.pop();
}

type Overlay = HTMLIonModalElement | HTMLIonAlertElement | HTMLIonPopoverElement | HTMLIonActionSheetElement;

function topOverlay(): Overlay | undefined {
  const overlays = document.querySelectorAll<Overlay>(
    'ion-modal, ion-alert, ion-popover, ion-loading, ion-action-sheet',
  );
  const shown = [...overlays].filter((overlay) => !overlay.classList.contains('overlay-hidden'));
  return shown.sort((a, b) => Number(getComputedStyle(b).zIndex) - Number(getComputedStyle(a).zIndex))[0];
}
