import { Injectable, signal } from '@angular/core';
import type { Address } from '../../models/address';
import type { ContactChoice } from '../shipping/shipping-requests';

/** What the user has chosen and typed for an order. Nothing of a card is ever among it. */
export interface OrderDetails {
  shippingAddress?: Address;
  billingAddress?: Address;
  contact?: ContactChoice;
  carrierName?: string | null;
  carrierAccountNumber?: string | null;
  requiredBy?: string;
  poNumber?: string;
  jobName?: string;
  shippingInstructions?: string;
  recipients?: string;
}

/** Keeps the details of the order under way while the user goes back and forth between cart and order. */
@Injectable({ providedIn: 'root' })
export class CheckoutDraft {
  private owner?: string;
  private readonly entered = signal<OrderDetails>({});
  readonly details = this.entered.asReadonly();

  /** Starts empty for another cart, and for another account, which has other addresses and contacts. */
  begin(cartId: string, accountId: string | undefined): void {
    const owner = `${cartId} ${accountId}`;
    if (owner !== this.owner) this.entered.set({});
    this.owner = owner;
  }

  change(details: OrderDetails): void {
    this.entered.update((entered) => ({ ...entered, ...details }));
  }

  clear(): void {
    this.entered.set({});
  }
}
