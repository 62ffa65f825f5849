import { Injectable, inject } from '@angular/core';
import type { ActionSheetOptions, AlertOptions, LoadingOptions, ToastOptions } from '@ionic/core';
import { logFault } from './backend-error';
import { Overlays } from './overlays';
import { pageAtRest, placeToasts, whenPageChanges } from './toast-place';
import { moveAlertFromFinger, moveSheetFromFinger } from './under-finger';

/** A toast that stays no longer than this makes way for the next one. */
export const BRIEF = 5000;

const ANSWERS = 'ion-toast, ion-alert, ion-action-sheet';

/** How long a new alert heeds no tap beside it. */
const UNHEEDED = 500;

type Message = HTMLIonAlertElement | HTMLIonToastElement;

/** Every alert, toast and loading indicator of the application. */
@Injectable({ providedIn: 'root' })
export class Messages {
  private readonly overlays = inject(Overlays);
  private toasts: HTMLIonToastElement[] = [];

  /** Shows an alert (with one button "OK" unless told otherwise) and resolves once it is on screen. */
  async alert(options: AlertOptions): Promise<HTMLIonAlertElement> {
    return covering(async () => {
      const { header, subHeader, message, backdropDismiss = true } = options;
      const named = header || subHeader;
      const alert = await this.overlays.alert({
        buttons: ['OK'],
        // Without a title, what it says is its name.
        htmlAttributes: named ? undefined : { 'aria-label': String(message), 'aria-describedby': undefined },
        ...options,
        backdropDismiss: false,
      });
      moveAlertFromFinger(alert);
      await alert.present();
      // A tap beside it that was meant for the page must not answer it.
      setTimeout(() => (alert.backdropDismiss = backdropDismiss), UNHEEDED);
      return alert;
    });
  }

  /** Asks a yes-or-no question; true when the user chose `yes`. */
  async confirm(options: AlertOptions, yes = 'Yes', no = 'No'): Promise<boolean> {
    const alert = await this.alert({
      ...options,
      buttons: [
        { text: no, role: 'cancel' },
        { text: yes, role: 'yes' },
      ],
    });
    return (await alert.onDidDismiss()).role === 'yes';
  }

  /** Offers a choice of actions at the lower edge. */
  async actionSheet(options: ActionSheetOptions): Promise<void> {
    const htmlAttributes = { 'aria-label': options.header ?? 'Options' };
    await covering(async () => {
      const sheet = await this.overlays.actionSheet({ htmlAttributes, ...options });
      moveSheetFromFinger(sheet);
      await sheet.present();
    });
  }

  /** For whoever was told that it has failed. */
  async savedLate(name: string): Promise<void> {
    await this.toast({ message: `“${name}” has been saved after all.`, duration: 10_000, buttons: ['OK'] });
  }

  /** Takes the place of what was said before, and lies above what stays longer. */
  async toast(options: ToastOptions): Promise<HTMLIonToastElement> {
    const toast = await this.overlays.toast({ duration: 3000, ...options });
    await pageAtRest();
    const makesWay = ({ duration, message }: HTMLIonToastElement) =>
      message === toast.message || (duration > 0 && duration <= BRIEF);
    for (const before of this.toasts.filter(makesWay)) void before.dismiss();
    this.toasts = this.toasts.filter((before) => !makesWay(before));
    this.toasts.push(toast);
    const place = () => placeToasts(this.toasts);
    place();
    const stayInPlace = whenPageChanges(place);
    void toast.onWillDismiss().then(() => {
      stayInPlace();
      this.toasts = this.toasts.filter((other) => other !== toast);
    });
    await toast.present();
    return toast;
  }

  /**
   * Shows an indicator while `work` runs and takes it down whatever happens; a failure goes on to the caller. Taps get
   * through as soon as the indicator fades: the caller has the result before that, and must take it in at once.
   */
  async whileLoading<T>(message: string, work: () => Promise<T>): Promise<T> {
    const close = this.showLoading(message);
    try {
      return await work();
    } catch (error) {
      logFault(error);
      throw error;
    } finally {
      void close();
    }
  }

  /** Shows an indicator until the returned function is called; `whileLoading` suits nearly every case. */
  showLoading(message?: string, options: LoadingOptions = {}): () => Promise<void> {
    const shown = covering(async () => {
      const loading = await this.overlays.loading({ message, ...options });
      await loading.present();
      return loading;
    }).catch(() => undefined); // the work matters more than its indicator
    return async () => {
      await (await shown)?.dismiss();
    };
  }
}

/** Closes what says this: it has turned out to be untrue. */
export function takeBack(text: string | undefined): void {
  const shown = document.querySelectorAll<HTMLIonAlertElement | HTMLIonToastElement>('ion-alert, ion-toast');
  for (const each of text ? shown : [])
    if (each.message === text || ('subHeader' in each && each.subHeader === text)) void each.dismiss();
}

/** The second of two quick taps comes before what the first one shows covers the screen: it must not order twice. */
async function covering<T>(show: () => Promise<T>): Promise<T> {
  const dropTap = (event: Event) => {
    if (!event.isTrusted) return; // the application's own, such as for a download
    const isQuickAnswer = event.target instanceof Element && event.target.closest(ANSWERS);
    if (isQuickAnswer) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('click', dropTap, true);
  try {
    return await show();
  } finally {
    window.removeEventListener('click', dropTap, true);
  }
}

/** A message that is on screen at most once: asking again while it shows does nothing. */
export class SingleMessage<M extends Message> {
  private shown?: Promise<M | undefined>;

  /** `show` may find that there is nothing to say any more. */
  constructor(private readonly show: () => Promise<M | undefined>) {}

  get isShown(): boolean {
    return this.shown !== undefined;
  }

  async open(): Promise<void> {
    if (this.shown) return;
    const opening = (this.shown = this.show());
    try {
      await (await opening)?.onDidDismiss();
    } finally {
      this.shown = undefined;
    }
  }

  async close(): Promise<void> {
    await (await this.shown)?.dismiss();
  }
}
