/*
 * Runs one scan as soon as the page is rendered and closes the modal with its result. An abort
 * signal shared by closing, destruction and the scan stops the camera work and keeps a finished
 * scan from closing the page again. On a device the application is made see-through for the length
 * of the scan. After an error the page stays open and shows the reason.
 */
import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  ViewEncapsulation,
  afterNextRender,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { DeviceUtil } from '../../services/device-util';
import type { BarcodeCamera } from '../../services/device/barcode-camera';
import { CameraUtil } from '../../services/device/camera-util';
import { Theme } from '../../services/device/theme';
import { injectPageStack } from '../../services/navigation/page-stack';

/** The full-screen barcode scanner. It closes with the first code, or with nothing. */
@Component({
  selector: 'page-scanner-backdrop',
  changeDetection: ChangeDetectionStrategy.OnPush,
  // On a device the camera's picture lies behind the application, which becomes transparent for it.
  encapsulation: ViewEncapsulation.None,
  templateUrl: './scanner-backdrop.page.html',
  styleUrl: './scanner-backdrop.page.scss',
})
export class ScannerBackdropPage {
  /**
   * Exists for the type checker only, which reads from it what this page closes with; no field is
   * created at run time.
   */
  declare readonly closesWith: string;
  private readonly cameraUtil = inject(CameraUtil);
  private readonly theme = inject(Theme);
  private readonly stack = injectPageStack<this['closesWith']>();
  private readonly isDevice = !inject(DeviceUtil).isBrowser();

  protected readonly camera = signal<BarcodeCamera | undefined>(undefined);
  protected readonly light = signal(false);
  /** Why there is no picture. */
  protected readonly problem = signal('');

  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  private readonly frame = viewChild.required<ElementRef<HTMLElement>>('frame');
  /**
   * Once aborted it stays so, hence an instance scans only once.
   */
  private readonly closing = new AbortController();

  constructor() {
    // The video and frame elements can be queried only after the template is rendered.
    afterNextRender(() => this.scan());
    inject(DestroyRef).onDestroy(() => this.closing.abort());
  }

  protected async closeBackdrop(code?: string): Promise<void> {
    // Must come before closing, so that a scan still running sees the abort and doesn't close too.
    this.closing.abort();
    await this.stack.closeModal(code);
  }

  protected async toggleLight(): Promise<void> {
    const on = !this.light();
    // The signal follows the torch: if switching fails, light keeps its old value.
    await this.camera()?.setTorch(on);
    this.light.set(on);
  }

  private async scan(): Promise<void> {
    try {
      if (!(await this.cameraUtil.canPerformBarcodeScan())) return await this.closeBackdrop();
      // The page may have been closed during the wait for the permission check.
      if (this.closing.signal.aborted) return;
      this.showThrough(true);
      const view = { video: this.video().nativeElement, frame: this.frame().nativeElement };
      const code = await this.cameraUtil.scanBarcode(view, this.closing.signal, (camera) => this.camera.set(camera));
      if (!this.closing.signal.aborted) await this.closeBackdrop(code);
    } catch (error) {
      this.problem.set(explain(error));
    } finally {
      // Runs on every way out, so the application doesn't stay transparent.
      this.showThrough(false);
    }
  }

  /** Lets the device's camera picture through the application, below a black status bar. */
  private showThrough(on: boolean): void {
    if (!this.isDevice) return;
    document.documentElement.classList.toggle('camera-behind', on);
    if (Capacitor.getPlatform() !== 'android') return;
    if (on) this.theme.blackenStatusBar();
    else this.theme.resetStatusBarColor();
  }
}

function explain(error: unknown): string {
  const { name, message } = error as Error;
  if (name === 'NotAllowedError') return 'The camera may not be used. Allow it in the settings of your browser.';
  // The message is compared word for word; any other wording gets the general answer below.
  if (name === 'NotFoundError' || message === 'Camera not present') return 'There is no camera on this device.';
  return 'The camera could not be opened.';
}
