import { Injectable, inject } from '@angular/core';
import { BarcodeScanner } from '@capacitor-mlkit/barcode-scanning';
import { PermissionStatus } from '../../models/permission-status';
import { Messages } from '../messages';

/** The device's permission to use the camera. A browser asks by itself when the camera opens. */
@Injectable({ providedIn: 'root' })
export class PermissionUtil {
  private readonly messages = inject(Messages);

  /** What holds now; asks the user only where the system still allows to ask. */
  async checkCameraPermission(): Promise<PermissionStatus> {
    const { camera } = await BarcodeScanner.checkPermissions();
    if (camera === 'granted') return PermissionStatus.GRANTED;
    return camera === 'denied' ? PermissionStatus.SETTINGSALERT : this.requestCameraPermission();
  }

  async requestCameraPermission(): Promise<PermissionStatus> {
    const { camera } = await BarcodeScanner.requestPermissions();
    return camera === 'granted' ? PermissionStatus.GRANTED : PermissionStatus.DENIED;
  }

  async displayAlertToSwitchToSettings(): Promise<void> {
    const yes = await this.messages.confirm({
      header: 'Camera and Storage Access Needed',
      message: 'Would you like to open settings to enable permissions?',
    });
    if (yes) await BarcodeScanner.openSettings();
  }
}
