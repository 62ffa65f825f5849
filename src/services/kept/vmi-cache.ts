import { Injectable, inject } from '@angular/core';
import { resolveActiveAccount } from '../../models/active-account';
import { GeneralDataService } from '../organisation/general-data.service';
import { CacheStore } from './cache-store';
import { CacheService, VMI_GROUP_KEY, hasCopy } from './cache.service';
import { DeviceDatabase } from './device-database';

/** The default values of an account's stock forms. */
export interface VmiTransactionSettings {
  /** The id of the account's record. */
  pcAccountId: string;
  jobName?: string;
  poNumber?: string;
  employeeNumber?: string;
  notes?: string;
}

const SETTINGS_KEY = 'vmi-settings';

/** What the device holds for the stock pages, as far as the rest of the application asks before they are loaded. */
@Injectable({ providedIn: 'root' })
export class VmiCache {
  private readonly cache = inject(CacheService);
  private readonly database = inject(DeviceDatabase);
  private readonly generalData = inject(GeneralDataService);
  private readonly store = inject(CacheStore);

  /** Whether orders can be placed without a connection. */
  async isVmiDataCachedForPlaceOrder(): Promise<boolean> {
    const [data, accounts, settings] = await Promise.all([
      this.cache.retrieveGeneralData(),
      this.cache.retrievePermissibleAccounts(),
      this.retrieveVmiTransactionSettings(),
    ]);
    return !!data?.vmiEnabledAccounts?.length && !!resolveActiveAccount(data, accounts) && settings.length > 0;
  }

  /** Whether anything of this user's waits for the organisation, or for the user. */
  async hasWork(): Promise<boolean> {
    return (await this.database.read(['vmi-work'], ({ store }) => store.index('userId').count(this.userId))) > 0;
  }

  /** Whether there is something that only this device has, and sends only while its user is logged in. */
  async hasUnsentWork(): Promise<boolean> {
    const work = await this.database.read(['vmi-work'], ({ store }) => store.index('userId').getAll(this.userId));
    return work.some((each) => !hasCopy(each) && each.state !== 'retired');
  }

  private get userId(): string {
    return this.generalData.getGeneralDataLocal()?.user.Id ?? '';
  }

  async retrieveVmiTransactionSettings(): Promise<VmiTransactionSettings[]> {
    return (await this.store.read<VmiTransactionSettings[]>(SETTINGS_KEY)) ?? [];
  }

  saveVmiTransactionSettings(settings: VmiTransactionSettings[]): Promise<void> {
    return this.store.write(SETTINGS_KEY, settings, VMI_GROUP_KEY);
  }

  /** For the next form, also without a connection. */
  async keepVmiTransactionSettings(settings: VmiTransactionSettings): Promise<void> {
    const replace = (all: VmiTransactionSettings[] | null) => [
      ...(all ?? []).filter(({ pcAccountId }) => pcAccountId !== settings.pcAccountId),
      settings,
    ];
    await this.store.change(SETTINGS_KEY, replace, VMI_GROUP_KEY);
  }
}
