import { Injectable } from '@angular/core';
import type { Address } from '../../models/address';
import { Draft } from '../../services/draft';
import type { DeliveryDetails } from '../shipping/delivery-details';

/** What the user has chosen and typed for an order. Nothing of a card is ever among it. */
export interface OrderDetails extends DeliveryDetails {
  billingAddress?: Address;
  recipients?: string;
}

/**
 * The order under way, which the shopping cart asks for the carrier too: what was entered last counts. It begins anew
 * for another cart, and for another account, which has other addresses and contacts.
 */
@Injectable({ providedIn: 'root' })
export class CheckoutDraft extends Draft<OrderDetails> {}
