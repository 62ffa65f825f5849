import { Injectable, inject } from '@angular/core';
import { Capacitor, CapacitorHttp } from '@capacitor/core';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { lightFormat, subDays } from 'date-fns';
import type { Account, GeneralData } from '../models/general-data';
import { StringUtil } from '../models/string-util';
import { DATA_API } from './backend-client';
import { CacheStore } from './cache-store';
import { DeviceDatabase } from './device-database';
import { DeviceUtil } from './device-util';
import { EventBus } from './events';
import { GeneralDataService } from './general-data.service';
import { deviceTimeout } from './request-time';
import { Settings } from './settings';

export type Metal = 'copper' | 'aluminum';
export type Orientation = 'portrait' | 'landscape';

/** The group of cached entries that working with the customer's stock needs without a connection. */
export const VMI_GROUP_KEY = 'vmi-order';

/** Where opened documents lie until the user leaves. */
export const DOCUMENTS = { path: 'documents', directory: Directory.Data };

const FALLBACK_LOGO = './assets/imgs/zuv-logo.png';
const chartSymbols: Record<Metal, string> = { copper: 'HG1', aluminum: 'lmahds03' };
const chartSpans = [30, 60];
const orientations: Orientation[] = ['portrait', 'landscape'];

const chartFile = (metal: Metal, orientation: Orientation, days: number) => `${metal}-${days}-${orientation}.png`;

function eachChart<T>(make: (metal: Metal, orientation: Orientation, days: number) => T): T[] {
  const metals: Metal[] = ['copper', 'aluminum'];
  return metals.flatMap((metal) => chartSpans.flatMap((days) => orientations.map((side) => make(metal, side, days))));
}

/** Downloads a file outside the web view, in which these servers' answers would be blocked (CORS). */
async function downloadBase64(url: string, headers?: Record<string, string>): Promise<string> {
  const response = await CapacitorHttp.get({ url, headers, responseType: 'blob', ...deviceTimeout });
  if (response.status !== 200) throw new Error(`A download failed with status ${response.status}`);
  return response.data;
}

/** What outlives the running application: whose data is on the device, that data, and images. */
@Injectable({ providedIn: 'root' })
export class CacheService {
  static readonly GENERAL_DATA_KEY = 'general-data';
  static readonly PERMISSIBLE_ACCOUNTS_KEY = 'permissible-accounts';
  static readonly USER_ID_KEY = 'sf-user-id';
  static readonly USER_LOGGED_IN_KEY = 'userHasLoggedIn';

  private readonly database = inject(DeviceDatabase);
  private readonly store = inject(CacheStore);
  private readonly generalData = inject(GeneralDataService);
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly settings = inject(Settings);
  private websiteLogo?: Promise<string>;

  constructor() {
    this.events.on('deleteCache', (isLogout) => void this.deleteCachedVmiDataForOfflineOrder(isLogout));
  }

  // The user's data

  cacheUserHasLoggedIn(): Promise<void> {
    return this.store.write(CacheService.USER_LOGGED_IN_KEY, true);
  }

  retrieveUserHasLoggedIn(): Promise<true | null> {
    return this.store.read(CacheService.USER_LOGGED_IN_KEY);
  }

  retrieveUserId(): Promise<string | null> {
    return this.store.read(CacheService.USER_ID_KEY);
  }

  retrieveGeneralData(): Promise<GeneralData | null> {
    return this.store.read(CacheService.GENERAL_DATA_KEY);
  }

  retrievePermissibleAccounts(): Promise<Account[] | null> {
    return this.store.read(CacheService.PERMISSIBLE_ACCOUNTS_KEY);
  }

  /** Stores what the application needs to start without a connection. */
  async cacheVmiDataForOfflineOrder(): Promise<void> {
    await this.store.write(CacheService.GENERAL_DATA_KEY, this.generalData.data());
    await this.store.write(CacheService.PERMISSIBLE_ACCOUNTS_KEY, this.generalData.originalPermissibleAccounts());
  }

  /** After a start without a connection: continues with the data of the last one. */
  async setGd(): Promise<void> {
    const [data, accounts] = await Promise.all([this.retrieveGeneralData(), this.retrievePermissibleAccounts()]);
    if (this.generalData.data()) return; // a login has brought newer data meanwhile
    this.generalData.data.set(data ?? undefined);
    this.generalData.originalPermissibleAccounts.set(accounts);
  }

  /**
   * Marks the device's data as the signed-in user's, after removing another user's. Only true means that work
   * waiting on the device is this user's to submit. While removing fails, the data stays marked as the other's.
   */
  async verifyUserIdForCache(): Promise<boolean> {
    const userId = this.generalData.data()?.user.Id;
    const cachedId = await this.retrieveUserId();
    const isSameUser =
      StringUtil.isBlank(userId) || StringUtil.isBlank(cachedId) || StringUtil.lowercaseEqualsTrim(userId, cachedId);
    if (!isSameUser && !(await this.deleteCachedVmiDataForOfflineOrder(false))) return false;
    if (StringUtil.isNotBlank(userId)) await this.store.write(CacheService.USER_ID_KEY, userId);
    await this.cacheUserHasLoggedIn();
    return isSameUser;
  }

  /** Removes what is kept of the user. A failure does not hold up a logout; the result tells of it. */
  async deleteCachedVmiDataForOfflineOrder(isLogout: boolean | void): Promise<boolean> {
    const { GENERAL_DATA_KEY, PERMISSIBLE_ACCOUNTS_KEY, USER_ID_KEY, USER_LOGGED_IN_KEY } = CacheService;
    const keys = [GENERAL_DATA_KEY, PERMISSIBLE_ACCOUNTS_KEY];
    if (isLogout) this.database.close();
    // Undefined means that the user stays signed in: the logo, the opened documents and the user's marker are kept,
    // without which nobody would be told of a lost connection.
    if (isLogout !== undefined) {
      this.websiteLogo = undefined;
      await this.removeDocuments();
      keys.push(USER_ID_KEY, USER_LOGGED_IN_KEY);
    }
    const removed = await this.store.remove({ keys, groups: [VMI_GROUP_KEY], stores: ['vmi-work'] }).then(
      () => true,
      (error) => {
        console.error('The cached data could not be removed', error);
        return false;
      },
    );
    this.events.publish('deleteCacheDone', isLogout);
    return removed;
  }

  private async removeDocuments(): Promise<void> {
    if (this.device.isBrowser()) return;
    // Fails where none was opened yet.
    await Filesystem.rmdir({ ...DOCUMENTS, recursive: true }).catch(() => undefined);
  }

  // Images

  /** The address of the website's logo, or of the application's own. */
  async getWebsiteLogo(): Promise<string> {
    if (this.device.isBrowser() || !this.device.isOnline()) return FALLBACK_LOGO;
    return (this.websiteLogo ??= this.downloadLogo().catch(() => FALLBACK_LOGO));
  }

  /** Renews the price charts of the metals, one after the other; one that fails keeps its earlier image. */
  async downloadCommodityPriceCharts(): Promise<void> {
    if (this.device.isBrowser()) return;
    const downloads = eachChart((metal, orientation, days) => async () => {
      if (orientation === 'landscape' && !this.device.isTablet()) return;
      const data = await downloadBase64(this.chartAddress(metal, orientation, days));
      await Filesystem.writeFile({ ...this.chartPlace(metal, orientation, days), data });
    });
    for (const download of downloads) await download().catch(() => undefined);
  }

  /**
   * Copper before aluminum, 30 days before 60, portrait before landscape; null for a chart that is not on the device.
   */
  getAllCommodityChartUrls(): Promise<(string | null)[]> {
    return Promise.all(eachChart((...chart) => this.getCommodityChartUrl(...chart)));
  }

  async getCommodityChartUrl(metal: Metal, orientation: Orientation, days: number): Promise<string | null> {
    if (this.device.isBrowser()) return this.device.isOnline() ? this.chartAddress(metal, orientation, days) : null;
    try {
      const { uri } = await Filesystem.stat(this.chartPlace(metal, orientation, days));
      return Capacitor.convertFileSrc(uri);
    } catch {
      return null;
    }
  }

  private chartAddress(metal: Metal, orientation: Orientation, days: number): string {
    const today = new Date();
    const query = new URLSearchParams({
      s: chartSymbols[metal],
      v: '20180228052000',
      d1: lightFormat(subDays(today, days), 'yyyyMMdd'),
      d2: lightFormat(today, 'yyyyMMdd'),
      h: String(Math.round(this.device.getDeviceWidth(true) / 2)),
      w: String(this.device.getDeviceWidth(orientation === 'portrait')),
    });
    return `${this.settings.current.chartsUrl}?${query}`;
  }

  private chartPlace(metal: Metal, orientation: Orientation, days: number): { path: string; directory: Directory } {
    const directory = Capacitor.getPlatform() === 'ios' ? Directory.Temporary : Directory.Data;
    return { path: chartFile(metal, orientation, days), directory };
  }

  private async downloadLogo(): Promise<string> {
    const id = this.generalData.getLogoAttachmentId();
    if (!id) return FALLBACK_LOGO;
    const path = `${DATA_API}/sobjects/Attachment/${encodeURIComponent(id)}/body`;
    const authorization = { Authorization: `Bearer ${this.generalData.getAccessToken()}` };
    return `data:image/jpeg;base64,${await downloadBase64(this.generalData.getFullSiteUrl() + path, authorization)}`;
  }
}
