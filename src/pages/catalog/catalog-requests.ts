import { Injectable, inject } from '@angular/core';
import { JsonUtil } from '../../models/json-util';
import { DeviceUtil } from '../../services/device-util';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';

export interface RecentlyViewedItem {
  /** The search service's id of the product. */
  Product_ID__c: string;
}

/** A slide's picture: under an address of its own, or attached to the slide's record. */
export interface SlideWrapper {
  imageUrl?: string;
  slide?: { Attachments?: { records?: { Id: string }[] } };
}

export interface HomePageData {
  slideWrappers?: SlideWrapper[];
  recentlyViewedItems?: RecentlyViewedItem[];
}

/** What the organisation keeps for the catalog and the home screen; products come from the search service. */
@Injectable({ providedIn: 'root' })
export class CatalogRequests {
  private readonly backend = inject(BackendClient);
  private readonly device = inject(DeviceUtil);
  private readonly generalData = inject(GeneralDataService);

  /** Sorts searches from now on, such as by "ProductPopularityCount%20desc", also when it cannot be stored. */
  async setSortBy(newSortBy: string): Promise<void> {
    this.generalData.patch({ user: { ...this.generalData.getUser(), Portal_Search_Sort_By__c: newSortBy } });
    await this.backend.apex('POST', '/Mobile/StoreSortBy', { newSortBy });
  }

  async getHomePageData(): Promise<HomePageData | null> {
    const text = await this.backend.apex<string>('POST', '/Mobile/Home', {
      websiteId: this.generalData.getWebsite().Id,
      deviceType: this.device.isTablet() ? 'tablet' : 'phone',
      version: '1',
    });
    return JsonUtil.parseJson(text);
  }

  async saveProductKeyword(catalogNumber: string | undefined, keyword: string): Promise<void> {
    const profitCenterId = this.generalData.getActiveProfitCenter().Id;
    await this.backend.apex('POST', '/Mobile/ProductKeyword', { profitCenterId, catalogNumber, keyword });
  }

  async addProductToRecentlyViewedProducts(productId: string): Promise<void> {
    const cartId = this.generalData.getActiveCart().Id;
    await this.backend.apex('POST', '/Mobile/AddRVPController', { productId, cartId });
  }

  getRecentlyViewedProducts(): Promise<RecentlyViewedItem[] | null> {
    const cartId = this.generalData.getActiveCart().Id;
    return this.backend.apex('POST', '/Mobile/GetRVPController', { cartId });
  }
}
