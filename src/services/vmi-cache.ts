import { Injectable } from '@angular/core';

/** The group of cached entries that working with the customer's stock needs without a connection. */
export const VMI_GROUP_KEY = 'vmi-order';

/** The stock screens' part of the cache. */
@Injectable({ providedIn: 'root' })
export class VmiCache {
  /** Whether orders can be placed without a connection. Nothing fills this part of the cache yet. */
  async isVmiDataCachedForPlaceOrder(): Promise<boolean> {
    return false;
  }
}
