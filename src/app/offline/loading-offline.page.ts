import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent, IonSpinner } from '@ionic/angular';
import { DeviceUtil } from '../../services/device-util';
import { NetworkService } from '../../services/device/network.service';
import { injectEvents } from '../../services/events';
import { injectPageStack } from '../../services/navigation/page-stack';

/** The offline hub: offers what works without a connection. It closes when the connection returns. */
@Component({
  selector: 'page-loading-offline',
  imports: [IonContent, IonSpinner],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-content>
      <h1 class="for-screen-reader">No connection</h1>
      <div class="centred"><ion-spinner name="crescent" aria-label="Waiting for the connection" /></div>
    </ion-content>
  `,
})
export class LoadingOfflinePage {
  private readonly device = inject(DeviceUtil);
  private readonly network = inject(NetworkService);
  private readonly stack = injectPageStack();
  private inFocus = false;
  private isCovered = false;

  constructor() {
    const events = injectEvents();
    events.on('openvmiofflineloading', () => this.open('VmiManagerLandingPage'));
    events.on('openresourcesofflineloading', () => this.open('ResourcesPage'));
    events.on('closeLoadingOffline', () => this.inFocus && this.stack.closeModal());
  }

  ionViewWillEnter(): void {
    this.inFocus = true;
    this.isCovered = false;
    if (this.device.isOnline()) void this.stack.closeModal();
    else void this.network.displayNoNetworkAlertForAction();
  }

  ionViewWillLeave(): void {
    this.inFocus = false;
    this.isCovered = true;
  }

  private async open(page: 'ResourcesPage' | 'VmiManagerLandingPage'): Promise<void> {
    if (!this.inFocus) return;
    this.inFocus = false; // the chosen page stays open even if the connection returns at once
    await this.stack.open(page, { offline: true });
    if (!this.isCovered) this.ionViewWillEnter(); // the page could not be opened: ask again
  }
}
