import { Injectable, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import type { BackButtonEvent } from '@ionic/core';
import { Modals } from '../services/navigation/modals';

/** Before Ionic's own handling of overlays, which knows nothing of the pages in a modal. */
const BEFORE_OVERLAYS = 101;

/** Nobody goes back more often than this before the browser has answered the first time. */
const MAX_SPARE_ENTRIES = 20;

/** Where the application is left, and how to stay: a browser has gone back already when it tells. */
interface Exit {
  leave: () => unknown;
  stay: () => unknown;
}

/** Back on the device or in the browser goes back from the page on top; on the first page it leaves the application. */
@Injectable({ providedIn: 'root' })
export class BackButton {
  private readonly modals = inject(Modals);

  start(): void {
    const exit = Capacitor.isNativePlatform()
      ? { leave: () => App.minimizeApp(), stay: () => undefined }
      : followBrowser();
    document.addEventListener('ionBackButton', (event) =>
      // Waits for nothing: while the page asks something, Back has to close the question.
      (event as BackButtonEvent).detail.register(BEFORE_OVERLAYS, () => void this.goBack(exit)),
    );
  }

  private async goBack({ leave, stay }: Exit): Promise<void> {
    const overlay = topOverlay();
    const front = this.modals.front();
    const stack = front?.now();
    if (!overlay && !(await stack?.canGoBack())) {
      await leave();
      return;
    }
    stay();
    if (!overlay || (front && overlay.contains(front.element))) await stack?.goBack();
    // What is below an overlay stays, also where the overlay itself can't be dismissed.
    else if (overlay.backdropDismiss) await overlay.dismiss(undefined, 'backdrop');
  }
}

/**
 * Each Back in a browser uses up an entry of its history, which is given back as long as the user stays. Browsers pass
 * over entries that were made without the user's doing, so clicks make them.
 */
function followBrowser(): Exit {
  const entry = () => Number(history.state) || 0;
  let current = entry();
  const addEntry = () => current < MAX_SPARE_ENTRIES && history.pushState(++current, '');
  window.addEventListener('click', addEntry, true);
  window.addEventListener('popstate', () => {
    const isBack = entry() < current;
    current = entry();
    if (isBack) document.dispatchEvent(new Event('backbutton'));
  });
  return {
    // To the first entry, from where Back leaves.
    leave: () => {
      if (!current) return;
      history.go(-current);
      current = 0;
    },
    stay: () => history.forward(),
  };
}

type Overlay = HTMLIonModalElement | HTMLIonAlertElement | HTMLIonPopoverElement | HTMLIonActionSheetElement;

function topOverlay(): Overlay | undefined {
  const overlays = document.querySelectorAll<Overlay>(
    'ion-modal, ion-alert, ion-popover, ion-loading, ion-action-sheet',
  );
  const shown = [...overlays].filter(
    (overlay) => !overlay.classList.contains('overlay-hidden') && !isFadingIndicator(overlay),
  );
  // All alerts have the same index: the latest lies on top.
  return shown.sort((a, b) => Number(getComputedStyle(a).zIndex) - Number(getComputedStyle(b).zIndex)).at(-1);
}

/** Taps get through it to the page, so Back does, too. */
function isFadingIndicator(overlay: HTMLElement): boolean {
  return overlay.localName === 'ion-loading' && overlay.style.pointerEvents === 'none';
}
