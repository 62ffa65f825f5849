import { Injectable, inject } from '@angular/core';
import { Directory, Filesystem } from '@capacitor/filesystem';
import type { Account, GeneralData } from '../../models/general-data';
import { StringUtil } from '../../models/string-util';
import { logFault } from '../backend-error';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import { DATA_API } from '../organisation/backend-client';
import { GeneralDataService } from '../organisation/general-data.service';
import { CacheStore } from './cache-store';
import { DeviceDatabase } from './device-database';
import type { DeviceStores } from './device-database';
import { downloadBase64 } from './download';

/** The group of cached entries that working with the customer's stock needs without a connection. */
export const VMI_GROUP_KEY = 'vmi-order';

/** Where opened documents lie until the user leaves. */
export const DOCUMENTS = { path: 'documents', directory: Directory.Data };

/** Whether the organisation has the same, as it has of a saved draft. */
export const hasCopy = (work: DeviceStores['vmi-work']['value']) =>
  work.state === 'draft' && 'salesforceId' in work && !!work.salesforceId && !work.unsentSave && !work.mayHaveArrived;

const FALLBACK_LOGO = './assets/imgs/zuv-logo.png';

/** What the device keeps for its user, and who that is. */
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
  private websiteLogo?: Promise<string>;

  constructor() {
    this.events.on('deleteCache', (isLogout) => void this.deleteCachedVmiDataForOfflineOrder(isLogout));
  }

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
   * Marks the device's data as the signed-in user's, after removing another user's; false if there was another. While
   * removing fails, the data stays marked as the other's.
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

  /**
   * Removes what is kept of the user but for work that nobody else has, which waits for the user's return. A failure
   * does not hold up a logout; the result tells of it.
   */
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
    const removed = await this.store.remove({ keys, groups: [VMI_GROUP_KEY], work: hasCopy }).then(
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

  /** The address of the website's logo, or of the application's own. */
  async getWebsiteLogo(): Promise<string> {
    if (this.device.isBrowser() || !this.device.isOnline()) return FALLBACK_LOGO;
    return (this.websiteLogo ??= this.downloadLogo().catch((error) => logFault(error) ?? FALLBACK_LOGO));
  }

  private async downloadLogo(): Promise<string> {
    const id = this.generalData.getLogoAttachmentId();
    if (!id) return FALLBACK_LOGO;
    const path = `${DATA_API}/sobjects/Attachment/${encodeURIComponent(id)}/body`;
    const authorization = { Authorization: `Bearer ${this.generalData.getAccessToken()}` };
    return `data:image/jpeg;base64,${await downloadBase64(this.generalData.getFullSiteUrl() + path, authorization)}`;
  }
}
