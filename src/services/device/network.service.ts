import { Injectable, inject } from '@angular/core';
import { CapacitorHttp } from '@capacitor/core';
import { logFault } from '../backend-error';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import { CacheService } from '../kept/cache.service';
import { VmiCache } from '../kept/vmi-cache';
import { Messages, SingleMessage } from '../messages';
import { Modals } from '../navigation/modals';
import { deviceTimeout } from '../request-time';
import { Settings } from '../settings';
import { Theme } from './theme';

const LONGEST_PAUSE = 10_000;

/** Follows the connection for the whole application and tells the user and the pages of it. */
@Injectable({ providedIn: 'root' })
export class NetworkService {
  private readonly cache = inject(CacheService);
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly settings = inject(Settings);
  private readonly theme = inject(Theme);
  private readonly vmiCache = inject(VmiCache);

  /** The connection was lost and has not returned; losing it again changes nothing. */
  private lossUnanswered = false;

  setupNetworkSubscriptions(): void {
    this.device.connectionChanges.subscribe(({ online }) =>
      online ? this.connectionReturned() : this.connectionLost(),
    );
    // A start without a connection triggers no event by itself.
    if (!this.device.isOnline()) this.connectionLost();
  }

  /** Whether there is a connection, in a browser too. A screen that asks follows every change. */
  readonly isOnline = this.device.isOnline;

  /** Asks the internet itself; fails without an answer. */
  async checkOnline(): Promise<boolean> {
    if (this.device.isBrowser()) return this.isOnline();
    const url = `${this.settings.current.probeUrl}?rand=${Math.floor(Math.random() * 10001)}`;
    const { status } = await CapacitorHttp.get({ url, params: {}, headers: {}, ...deviceTimeout });
    return status >= 200 && status <= 303;
  }

  /** Settles once the internet answers. A connection that is there may still be waking up: then it asks again. */
  whenReachable(): Promise<void> {
    return (this.reaching ??= this.reach().finally(() => (this.reaching = undefined)));
  }

  private reaching?: Promise<void>;

  private async reach(): Promise<void> {
    for (let pause = 1000; !(await this.checkOnline().catch(() => false)); pause = Math.min(2 * pause, LONGEST_PAUSE))
      await this.nextChance(pause);
  }

  private nextChance(pause: number): Promise<void> {
    return new Promise((settle) => {
      const end = () => {
        clearTimeout(timer);
        stopListening();
        settle();
      };
      const timer = this.isOnline() ? setTimeout(end, pause) : undefined;
      const stopListening = this.events.on('network:online', end);
    });
  }

  private connectionLost(): void {
    if (!this.lossUnanswered) {
      this.lossUnanswered = true;
      void this.tellOfLoss();
    }
    this.events.publish('disableTabs');
    this.theme.resetStatusBarColor();
  }

  private async tellOfLoss(): Promise<void> {
    const known = await this.cache.retrieveUserHasLoggedIn().catch(logFault);
    if (!known) return;
    const needs = await this.modals.worksOffline();
    const goesOn = needs === 'always' || (needs === 'withStockData' && (await this.vmiWorksOffline()));
    if (this.isOnline()) return; // the connection came back meanwhile
    if (goesOn) void this.displayDisconnectedToast();
    else this.events.publish('goToOfflineLoading');
  }

  private connectionReturned(): void {
    const answersLoss = this.lossUnanswered;
    this.lossUnanswered = false;
    this.events.publish('network:online');
    this.events.publish('enableTabs');
    if (answersLoss) {
      void this.displayReconnectedToast();
      this.submitQueuedWork().catch(logFault);
    }
    if (this.hubAlert.isShown) {
      void this.hubAlert.close();
      this.events.publish('closeLoadingOffline');
    }
    this.theme.resetStatusBarColor();
  }

  private async submitQueuedWork(): Promise<void> {
    const known = await this.cache.retrieveUserHasLoggedIn().catch(logFault);
    if (known && (await this.vmiCache.hasWork())) this.events.publish('submitOfflineVmiOrders');
  }

  private vmiWorksOffline(): Promise<boolean> {
    return this.vmiCache.isVmiDataCachedForPlaceOrder().catch((error) => !!logFault(error));
  }

  // Messages, each at most once on screen

  private readonly reconnectedToast = new SingleMessage(() =>
    this.messages.toast({
      message: 'Reconnected to internet.',
      buttons: ['OK'],
      cssClass: 'reconnect-toast',
    }),
  );

  private readonly disconnectedToast = new SingleMessage(() =>
    this.messages.toast({
      message: "You've lost internet connection.",
      buttons: ['OK'],
      cssClass: 'no-connection-toast',
    }),
  );

  private readonly reminder = new SingleMessage(() =>
    this.messages.alert({
      header: 'No internet connection.',
      message: ' We will notify you when you are reconnected.',
    }),
  );

  private readonly hubAlert = new SingleMessage(async () => {
    const vmiCached = await this.messages.whileLoading(
      '',
      async () => (await this.vmiWorksOffline()) && this.modals.code.canShowStock(),
    );
    if (this.isOnline()) return undefined; // the connection came back meanwhile
    const resources = (text: string) => ({
      text,
      handler: () => this.events.publish('openresourcesofflineloading'),
    });
    const whenReconnected = 'We will notify you when you are reconnected.';
    return this.messages.alert({
      header: 'No internet connection.',
      cssClass: 'no-network-alert',
      backdropDismiss: false,
      ...(vmiCached
        ? {
            message: `While offline, would you like to manage your Vendor Managed Inventory or view our offline resources tool? ${whenReconnected}`,
            buttons: [
              resources('Offline Resources'),
              { text: 'VMI', handler: () => this.events.publish('openvmiofflineloading') },
            ],
          }
        : {
            message: `While offline you will be redirected to our offline resources page. ${whenReconnected}`,
            buttons: [resources('Visit Offline Resources')],
          }),
    });
  });

  async displayReconnectedToast(): Promise<void> {
    await this.disconnectedToast.close();
    await this.reconnectedToast.open();
  }

  async displayDisconnectedToast(): Promise<void> {
    await this.reconnectedToast.close();
    await this.disconnectedToast.open();
  }

  displayNoNetworkAlertReminder(): Promise<void> {
    return this.reminder.open();
  }

  /** The offline hub's question: what to do without a connection. */
  displayNoNetworkAlertForAction(): Promise<void> {
    return this.hubAlert.open();
  }
}
