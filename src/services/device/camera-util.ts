import { Injectable, inject } from '@angular/core';
import { BarcodeScanner } from '@capacitor-mlkit/barcode-scanning';
import { Camera, CameraResultType, CameraSource } from '@capacitor/camera';
import { Capacitor } from '@capacitor/core';
import { Filesystem } from '@capacitor/filesystem';
import { PermissionStatus } from '../../models/permission-status';
import { isSameFile } from '../../models/photo-file';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import { Messages } from '../messages';
import { isPlausible } from './barcode-camera';
import type { Barcode, BarcodeCamera, BarcodeView } from './barcode-camera';
import type { openBarcodeCamera as openDeviceCamera } from './barcode-camera.device';
import { PermissionUtil } from './permission-util';

const PHOTO_SIDE = 640;
const PHOTO_QUALITY = 50;

/** Scans codes and takes pictures. */
@Injectable({ providedIn: 'root' })
export class CameraUtil {
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly permission = inject(PermissionUtil);

  /** Whether the camera may be used now; asks the user, or offers the settings. Fails where there is no camera. */
  async canPerformBarcodeScan(): Promise<boolean> {
    if (this.device.isBrowser()) {
      if (!navigator.mediaDevices) throw new Error('Camera not present');
      return true;
    }
    return this.checkCamera().catch(() => this.checkCamera());
  }

  /** Settles with the first code, or with nothing once `closing` has come. */
  async scanBarcode(
    view: BarcodeView,
    closing: AbortSignal,
    opened: (camera: BarcodeCamera) => void,
  ): Promise<string | undefined> {
    this.events.publish('analytics:bacode:opened');
    const openBarcodeCamera = await this.loadCamera();
    let end: (code?: string) => void = () => undefined;
    const code = new Promise<string | undefined>((resolve) => (end = resolve));
    closing.addEventListener('abort', () => end());
    const camera = await openBarcodeCamera(view, (codes: Barcode[]) => {
      const found = codes.find(isPlausible);
      if (found) end(found.text);
    });
    try {
      if (closing.aborted) return undefined;
      opened(camera);
      return await code;
    } finally {
      await camera.stop();
    }
  }

  async loadCamera(): Promise<typeof openDeviceCamera> {
    const camera = this.device.isBrowser() ? import('./barcode-camera.browser') : import('./barcode-camera.device');
    return (await camera).openBarcodeCamera;
  }

  /** The address of a new picture; null when the user took none. With `offerChoice` it can come from the library. */
  async takePicture(offerChoice = false): Promise<string | null> {
    if (!this.device.isBrowser() && !(await this.canPerformBarcodeScan())) return null;
    const source = offerChoice ? await this.askForSource() : CameraSource.Camera;
    if (!source) return null;
    try {
      const { path, webPath } = await Camera.getPhoto({
        source,
        resultType: CameraResultType.Uri,
        quality: PHOTO_QUALITY,
        width: PHOTO_SIDE,
        height: PHOTO_SIDE,
        correctOrientation: true,
        webUseInput: true,
      });
      if (!path) return await shrinkPicture(webPath!);
      // Pictures can come under the same name, and an image element would show the earlier one.
      return `${path.includes('file://') ? '' : 'file://'}${path}?t=${Date.now()}`;
    } catch {
      return null;
    }
  }

  /** The address of a new picture, which replaces an earlier one; null where the earlier one stays. */
  async retakePicture(earlier?: string): Promise<string | null> {
    const taken = await this.takePicture().catch(() => null);
    if (taken && earlier && !isSameFile(earlier, taken)) this.removePicture(earlier);
    return taken;
  }

  getFileInfo(url: string): Promise<{ size: number; type: string }> {
    return readFile(url);
  }

  /** The content as a data address, or its Base64 part alone. */
  async getBase64FromImageFile(url: string, dataOnly = false): Promise<string> {
    const reader = new FileReader();
    const read = new Promise((resolve, reject) => {
      reader.onload = resolve;
      reader.onerror = () => reject(reader.error);
    });
    reader.readAsDataURL(await readFile(url));
    await read;
    const address = reader.result as string;
    return dataOnly ? address.slice(address.indexOf(',') + 1) : address;
  }

  /** Removes a picture that is no longer needed. Android does that by itself. */
  async cleanup(url: string): Promise<void> {
    if (this.device.isBrowser()) URL.revokeObjectURL(url);
    else if (Capacitor.getPlatform() === 'ios') await Filesystem.deleteFile({ path: url.split('?')[0] });
  }

  /** The same for those to whom it doesn't matter whether it works. */
  removePicture(url: string): void {
    this.cleanup(url).catch(() => undefined);
  }

  private async checkCamera(): Promise<boolean> {
    if (!(await BarcodeScanner.isSupported()).supported) throw new Error('Camera not present');
    const status = await this.permission.checkCameraPermission();
    if (status === PermissionStatus.SETTINGSALERT) await this.permission.displayAlertToSwitchToSettings();
    return status === PermissionStatus.GRANTED;
  }

  private async askForSource(): Promise<CameraSource | undefined> {
    const alert = await this.messages.alert({
      header: 'Upload Image',
      message: 'How would you like to select an image?',
      buttons: [
        { text: 'Select from Library', role: CameraSource.Photos },
        { text: 'Take Photo', role: CameraSource.Camera },
      ],
    });
    const { role } = await alert.onDidDismiss();
    return [CameraSource.Photos, CameraSource.Camera].find((source) => source === role);
  }
}

async function readFile(url: string): Promise<Blob> {
  const response = await fetch(Capacitor.convertFileSrc(url));
  if (!response.ok) throw new Error(`The file could not be read: ${response.status}`);
  return response.blob();
}

/** A browser hands out the picture as the camera took it; a device's plugin has made it small already. */
async function shrinkPicture(url: string): Promise<string> {
  const picture = await createImageBitmap(await readFile(url));
  URL.revokeObjectURL(url);
  const scale = Math.min(1, PHOTO_SIDE / Math.max(picture.width, picture.height));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(picture.width * scale);
  canvas.height = Math.round(picture.height * scale);
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height);
  const small = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', PHOTO_QUALITY / 100));
  if (!small) throw new Error('The picture could not be made smaller');
  return URL.createObjectURL(small);
}
