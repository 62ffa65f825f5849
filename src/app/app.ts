import { ChangeDetectionStrategy, Component, Injector, computed, inject, signal } from '@angular/core';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { ScreenOrientation } from '@capacitor/screen-orientation';
import { SplashScreen } from '@capacitor/splash-screen';
import { IonApp, IonButton, IonSpinner } from '@ionic/angular';
import type { OAuthResult } from '../models/oauth-result';
import { logFault } from '../services/backend-error';
import { DeviceUtil } from '../services/device-util';
import { NetworkService } from '../services/device/network.service';
import { PushService } from '../services/device/push.service';
import { Theme } from '../services/device/theme';
import { EventBus } from '../services/events';
import { CacheService } from '../services/kept/cache.service';
import { PriceCharts } from '../services/kept/price-charts';
import { VmiCache } from '../services/kept/vmi-cache';
import { Messages } from '../services/messages';
import { Modals } from '../services/navigation/modals';
import { PageCode } from '../services/navigation/page-code';
import { BackendClient } from '../services/organisation/backend-client';
import { GeneralDataService } from '../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../services/organisation/google-analytics.service';
import { LoginService } from '../services/organisation/login.service';
import { OAuth } from '../services/organisation/oauth';
import { Overlays } from '../services/overlays';
import { Settings } from '../services/settings';
import { BackButton } from './back-button';
import { keepFieldInSight } from './field-in-sight';
import { dropSecondTaps } from './second-tap';
import { TabsUtil } from './tabs/tabs-util';
import { TabsPage } from './tabs/tabs.page';

const LONGEST_LOGIN_PAUSE = 60_000;
/** A logout waits no longer than this for the organisation to forget the device. */
const LOGOUT_TIMEOUT = 5000;

/** The first screen's own requests come first. */
const CODE_DELAY = 500;

/** Starts the application, signs in, loads the user's data and shows the tabs. */
@Component({
  selector: 'app-root',
  imports: [IonApp, IonButton, IonSpinner, TabsPage],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './app.html',
  styleUrl: './app.scss',
})
export class MyApp {
  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly backend = inject(BackendClient);
  private readonly cache = inject(CacheService);
  protected readonly code = inject(PageCode);
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly injector = inject(Injector);
  private readonly login = inject(LoginService);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly network = inject(NetworkService);
  private readonly oauth = inject(OAuth);
  private readonly overlays = inject(Overlays);
  private readonly priceCharts = inject(PriceCharts);
  private readonly push = inject(PushService);
  private readonly settings = inject(Settings);
  private readonly tabsUtil = inject(TabsUtil);
  private readonly theme = inject(Theme);
  private readonly vmiCache = inject(VmiCache);

  /** Holds one number while the tabs are shown; a new number rebuilds them. Empty while the application loads. */
  protected readonly tabPages = signal<number[]>([]);
  private readonly problem = signal(false);
  /** The start has failed. The user can try again; a returning connection does so by itself. */
  protected readonly isStuck = computed(
    () =>
      !this.tabPages().length &&
      !this.isLoggedOut() &&
      (this.problem() || !!this.login.problem() || this.login.isDeclined()),
  );
  /** Nobody is signed in, since the user has closed the login page. */
  protected readonly isLoggedOut = computed(
    () => !this.tabPages().length && this.login.isDeclined() && this.network.isOnline(),
  );

  private started = false;
  private loaded = false;
  private hubOpen = false;
  private hubWanted = false;
  private cartOpen = false;
  private wasAway = false;
  private latest?: OAuthResult;
  private failedLogins = 0;
  private nextLogin?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(BackButton).start();
    dropSecondTaps();
    keepFieldInSight();
    void this.start();
  }

  private async start(): Promise<void> {
    try {
      await this.settings.load();
      await this.device.start();
    } catch (error) {
      this.fail(error);
      return;
    }
    this.started = true;
    this.theme.apply();
    this.subscribe();
    this.network.setupNetworkSubscriptions();
    if (this.network.isOnline()) {
      void this.login.doLogin(false);
      void this.priceCharts.downloadCommodityPriceCharts();
    } else {
      this.problem.set(true); // seen by those who can't work offline
      this.signInWhenOnline(false);
    }
    this.analytics.setupSubscriptions();
    if (Capacitor.isNativePlatform()) {
      // Android pauses and resumes the application for each of its questions, too, but stops it only when the user leaves.
      await App.addListener('appStateChange', ({ isActive }) => (this.wasAway ||= !isActive));
      await App.addListener('resume', () => this.wasAway && this.resume());
      await SplashScreen.hide();
      if (!this.device.isTablet()) await ScreenOrientation.lock({ orientation: 'portrait' });
    }
  }

  /** Repeats a start that has failed. */
  protected tryAgain(): void {
    if (this.started && !this.network.isOnline()) return;
    this.problem.set(false);
    void (this.started ? this.login.doLogin(false) : this.start());
  }

  private subscribe(): void {
    const { events } = this;
    events.on('login:success', (session) => this.signedIn(session));
    events.on('login:success:resume', (session) => this.signedInAgain(session));
    events.on('login:failure', () => this.loginFailed());
    events.on('go:to:cart', () => this.openCart());
    events.on('network:online', () => this.isStuck() && this.tryAgain());
    events.on('network:online', () => this.prepareCode());
    events.on('goToOfflineLoading', () => this.openOfflineHub());
    events.on('tabConfigUpdated', () => this.showTabs());
    events.on('submitOfflineVmiOrders', () => this.submitStockWork().catch(logFault));
    events.on('doLogout', () => {
      this.messages.showLoading('Logging out…'); // stays up: the logout replaces the application
      void this.push.disable();
      events.publish('deleteCache', true);
    });
    this.oauth.onLogoutElsewhere(
      () => this.backend.userId,
      () => this.leaveToo(),
    );
    events.on('deleteCacheDone', (isLogout) => isLogout && this.logOut());
  }

  // Signing in

  private async signedIn(session: OAuthResult): Promise<void> {
    // Open pages, and what services remember, are still those of the user before.
    const { userId } = this.backend;
    if (userId && userId !== session.userId) return location.reload();
    if (this.loaded) return this.signedInAgain(session);
    this.latest = session;
    this.failedLogins = 0;
    this.problem.set(false);
    try {
      await this.generalData.createDataService(session);
    } catch (error) {
      if (this.latest === session) this.fail(error);
      return;
    }
    if (this.latest !== session) return; // the user left while the data loaded, and came back
    this.loaded = true;
    this.theme.apply();
    // If the device can store nothing, no work waits there to be submitted.
    this.claimCache().catch((error) => console.warn('The device keeps no data', error));
    void this.push.setupPushNotifications();
    if (!this.hubOpen || this.tabPages().length) this.enter();
    setTimeout(() => this.prepareCode(), CODE_DELAY);
  }

  private async resume(): Promise<void> {
    this.wasAway = false;
    if (this.login.isUnderWay) return; // such as that of a user who comes from the login page
    this.push.hold();
    await this.network.whenReachable();
    await this.login.doLogin(true);
  }

  private async signedInAgain(session: OAuthResult): Promise<void> {
    // The user left while the application was still starting, or has logged in as somebody else.
    if (!this.loaded || this.backend.userId !== session.userId) return this.signedIn(session);
    this.failedLogins = 0;
    const loading = this.generalData.createDataService(session);
    void this.push.setupPushNotifications();
    this.push.release();
    try {
      await loading;
      await this.claimCache();
    } catch (error) {
      logFault(error);
      // The data loaded earlier is still usable. If the fault lasts, the next request tells the user.
    }
  }

  private signInWhenOnline(isResume: boolean): void {
    const stopWaiting = this.events.on('network:online', () => {
      stopWaiting();
      void this.login.doLogin(isResume);
    });
  }

  /** Tries again after a pause that grows with every failure; who has closed the login page is asked when it matters. */
  private loginFailed(): void {
    if (this.nextLogin || this.login.isDeclined()) return;
    const pause = Math.min(1000 * 2 ** this.failedLogins++, LONGEST_LOGIN_PAUSE);
    if (this.failedLogins > 2) this.problem.set(true);
    this.nextLogin = setTimeout(() => {
      this.nextLogin = undefined;
      if (this.network.isOnline()) void this.login.doLogin(this.loaded);
      else this.signInWhenOnline(this.loaded);
    }, pause);
  }

  /** Marks the device's data as this user's, and submits what of it waits for the user's return. */
  private async claimCache(): Promise<void> {
    await this.cache.verifyUserIdForCache();
    if (await this.vmiCache.hasWork()) this.events.publish('submitOfflineVmiOrders');
  }

  /** Few users have work waiting: its code loads for them alone. */
  private async submitStockWork(): Promise<void> {
    const { Outbox } = await import('../pages/stock-work/outbox');
    await this.injector.get(Outbox).sendAll();
  }

  private async logOut(): Promise<void> {
    await Promise.race([this.push.remove(), new Promise((over) => setTimeout(over, LOGOUT_TIMEOUT))]);
    await this.oauth.signOut(this.backend.userId, this.backend.refreshToken);
  }

  /** The user has logged out in another window. Where somebody else has logged in there since, this one becomes theirs. */
  private async leaveToo(): Promise<void> {
    const owner = await this.cache.retrieveUserId().catch(logFault);
    if (owner && owner !== this.generalData.data()?.user.Id) location.reload();
    else this.events.publish('doLogout');
  }

  // What is on screen

  /** Opens the application to the user, and to the notification that brought the user here. */
  private enter(): void {
    this.showTabs();
    setTimeout(() => this.push.release()); // after the tabs are rendered, which open the notification's record
  }

  private showTabs(): void {
    this.tabPages.update(([page = 0]) => [page + 1]);
  }

  /** In a browser, what the user taps next, and then what has to work without a connection. */
  private async prepareCode(): Promise<void> {
    this.overlays.preload().catch(() => undefined);
    this.oauth.preload().catch(() => undefined);
    const permissions = this.loaded ? this.generalData.getPermissions() : undefined;
    const tabs = permissions ? this.tabsUtil.customTabs(permissions) : [];
    await this.code.prepare(['CartPage', ...tabs.map(({ page }) => page), 'MorePage']);
    await this.code.prepareOffline({ managesStock: !!permissions?.isVmiEnabled });
  }

  private fail(error: unknown): void {
    console.error('The application could not start', error);
    this.problem.set(true);
    if (Capacitor.isNativePlatform()) void SplashScreen.hide();
  }

  /** A cart that is open already comes to the front by itself. */
  private async openCart(): Promise<void> {
    if (!this.network.isOnline()) return this.network.displayNoNetworkAlertReminder();
    if (this.cartOpen) return;
    this.cartOpen = true;
    await this.modals.open('CartPage').finally(() => (this.cartOpen = false));
  }

  /** Covers the application until the connection returns or the user goes back. */
  private async openOfflineHub(): Promise<void> {
    this.hubWanted = this.hubOpen;
    if (this.hubOpen) return;
    this.hubOpen = true;
    try {
      if (!this.generalData.getGeneralDataLocal()) {
        await this.cache.setGd().catch(logFault);
        this.theme.apply();
      }
      await this.modals.open('LoadingOfflinePage');
    } finally {
      this.hubOpen = false;
    }
    // Lost again while the hub was closing, or nothing to go back to.
    const needed = this.hubWanted || !this.loaded;
    if (needed && !this.device.isOnline()) void this.openOfflineHub();
    else if (this.loaded && !this.tabPages().length) this.enter();
  }
}
