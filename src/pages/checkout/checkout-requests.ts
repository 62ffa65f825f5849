import { Injectable, inject } from '@angular/core';
import type { Address } from '../../models/address';
import { dayText } from '../../models/day';
import type { CartReply, LotGroups, LsiCartLine } from '../../models/cart';
import type { Cart } from '../../models/general-data';
import { read } from '../../models/record-reader';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { PurchasedOrder } from '../../services/organisation/google-analytics.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import { ActiveCart, isSavedSince } from '../cart/active-cart';
import type { ShippingContact } from '../shipping/delivery-details';
import type { CreditCardType } from './payment/card';

/** What the organisation answers to an order of a cart that has changed since the user checked it. */
export const CART_CHANGED = 'Cart LastModifiedDate mismatch';

/** What the checkout stores for the order that the cart is on its way to become. */
interface DeliveryFields {
  Ship_Address_Line_1__c?: string;
  Ship_To_Address_Line_2__c?: string;
  Ship_Address_City__c?: string;
  Ship_Address_State__c?: string;
  Ship_Address_Zip__c?: string;
  Bill_To_Address_Line_1__c?: string;
  Bill_To_Address_Line_2__c?: string;
  Bill_To_Address_City__c?: string;
  Bill_To_Address_State__c?: string;
  Bill_To_Address_Zip__c?: string;
  Required_By_Date_Field__c?: string;
  Customer_PO_Number__c?: string;
  Job_Name__c?: string;
  Guest_Email__c?: string;
  Ship_Instructions__c?: string;
  Ship_To_Contact_Name__c?: string;
  Ship_To_Contact_Phone__c?: string;
}

export interface OrderInCheckout extends DeliveryFields, PurchasedOrder {
  Id: string;
  Web_Order_Number__c?: string;
}

export type ShippingInfoResult = Pick<
  CartReply,
  'currentCart' | 'shippingMatrixEntryWrappers' | 'anyItemsHidePrice'
> & {
  currentWebOrder?: OrderInCheckout;
  shippingContacts?: ShippingContact[];
  termsAndConditionsUrl?: string;
};

/** What the user has entered for the order. */
export interface ShippingInfo {
  shipTo: Address;
  billTo: Address;
  requiredBy?: string;
  poNumber?: string;
  jobName?: string;
  email?: string;
  shippingInstructions: string;
  carrierName?: string | null;
  carrierAccountNumber?: string | null;
  contactName: string;
  contactPhone?: string;
}

export interface OrderVerificationData {
  lsiCartLines: LsiCartLine[];
  currentCart: Cart;
  currentWebOrder: OrderInCheckout;
  quoteItemsMap: LotGroups;
  selectedShippingLabel?: string;
  webOrderPayment?: { Payment_Type__c?: string };
}

export interface OrderReply {
  success: boolean;
  /** With success: the new, empty cart. */
  currentCart?: Cart;
  errorMessage?: string;
}

/** The requests between the cart and the placed order. */
@Injectable({ providedIn: 'root' })
export class CheckoutRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private readonly cart = inject(ActiveCart);

  // Address

  getShippingInfo(): Promise<ShippingInfoResult> {
    return this.whileActive(() => this.cart.readCart('/Mobile/ShippingInfo'));
  }

  saveShippingInfo(info: ShippingInfo): Promise<Cart> {
    // The organisation may keep what a request leaves out: what is empty now must not stay from an earlier time.
    const webOrder: Record<keyof DeliveryFields, string | null | undefined> = {
      Ship_Address_Line_1__c: info.shipTo.addressLine1,
      Ship_To_Address_Line_2__c: info.shipTo.addressLine2 ?? null,
      Ship_Address_City__c: info.shipTo.city,
      Ship_Address_State__c: info.shipTo.state,
      Ship_Address_Zip__c: info.shipTo.zip,
      Bill_To_Address_Line_1__c: info.billTo.addressLine1,
      Bill_To_Address_Line_2__c: info.billTo.addressLine2 ?? null,
      Bill_To_Address_City__c: info.billTo.city,
      Bill_To_Address_State__c: info.billTo.state,
      Bill_To_Address_Zip__c: info.billTo.zip,
      Required_By_Date_Field__c: info.requiredBy ?? null,
      Customer_PO_Number__c: info.poNumber ?? null,
      Job_Name__c: info.jobName ?? null,
      Guest_Email__c: info.email,
      Ship_Instructions__c: info.shippingInstructions,
      Ship_To_Contact_Name__c: info.contactName,
      Ship_To_Contact_Phone__c: info.contactPhone ?? null,
    };
    const cart = this.generalData.getActiveCart();
    const cartId = cart.Id;
    const body = {
      cartId,
      websiteId: this.generalData.getWebsite().Id,
      accountId: this.generalData.requireActiveAccount().Id,
      webOrderJson: JSON.stringify(webOrder),
      locationId: this.generalData.getActiveProfitCenter().PC_Location_Number__c,
      carrierName: info.carrierName,
      carrierAccountNumber: info.carrierAccountNumber,
    };
    return this.cart.set<Cart>({
      cartId,
      content: body,
      send: () => this.post('/Mobile/SaveShippingInfo', body),
      find: async () => {
        const { currentCart, currentWebOrder } = await this.readOrder();
        const isStored =
          isSavedSince(cart, currentCart) &&
          hasSameTexts(currentWebOrder, webOrder) &&
          hasSameTexts(currentCart, {
            Carrier__c: info.carrierName,
            Carrier_Account_Number__c: info.carrierAccountNumber,
          });
        return isStored ? currentCart : undefined;
      },
    });
  }

  // Payment

  getPaymentFormUrl(): Promise<{ success?: boolean; formUrl?: string } | null> {
    return this.post('/Mobile/PaymentForm', {
      cartId: this.generalData.getActiveCart().Id,
      websiteId: this.generalData.getWebsite().Id,
    });
  }

  /** All that the organisation learns of a card. */
  async storePayment(cardType: CreditCardType, expirationDate: string, creditCardHolderName: string): Promise<void> {
    const cartId = this.cart.id;
    const body = { cartId, cardType, expirationDate, creditCardHolderName };
    await this.cart.set<unknown>({
      cartId,
      content: body,
      send: () => this.post('/Mobile/Payment', body),
      find: async () => undefined, // the organisation tells only the kind of card, but a late one must not replace the next
    });
  }

  // Order

  retrieveOrderVerification(): Promise<OrderVerificationData> {
    return this.whileActive(() => this.readOrder());
  }

  private async readOrder(): Promise<OrderVerificationData> {
    const path = '/Mobile/RetrieveOrderVerification';
    const { currentCart, currentWebOrder, ...reply } =
      (await this.cart.readCart<Partial<OrderVerificationData> | null>(path)) ?? {};
    if (!currentCart || !currentWebOrder) throw new Error('Incomplete order');
    return { lsiCartLines: [], quoteItemsMap: {}, currentCart, currentWebOrder, ...reply };
  }

  /** Places the order, unless the cart has changed since `cartLastModifiedDate`. */
  submitOrderVerification(
    tokenId: string | undefined,
    additionalOrderConfirmationRecipients: string,
    cartLastModifiedDate: string | undefined,
  ): Promise<OrderReply> {
    const { cartId, websiteId, ...context } = this.generalData.cartContext();
    const order = {
      cartId,
      websiteId,
      tokenId,
      additionalOrderConfirmationRecipients,
      allowSms: this.generalData.getPermissions().allowSms,
      ...context,
      cartLastModifiedDate,
      version: '2',
    };
    return this.post('/Mobile/OrderVerification', order, LONG_REQUEST_TIME);
  }

  /** Whether the cart has become an order: for the case that the answer to the submission was lost. */
  async isOrdered(cartId: string): Promise<boolean> {
    const { records } = await this.backend.query<Cart>(
      `SELECT Id, Status__c FROM Cart__c WHERE Id = ${quoted(cartId)}`,
    );
    return records.length > 0 && records[0].Status__c !== 'Active';
  }

  /** Fails where the cart has been ordered elsewhere: nobody is to check that out again. */
  private async whileActive<Reply>(read: () => Promise<Reply>): Promise<Reply> {
    const reply = read();
    reply.catch(() => undefined); // what has become of the cart tells more
    await this.cart.require(this.cart.id, false);
    return reply;
  }

  private post<Reply>(path: string, body: object, time?: number): Promise<Reply> {
    return this.backend.apex('POST', path, body, time);
  }
}

/** Days are sent in one form and kept in another. */
function hasSameTexts(record: object, texts: Record<string, string | null | undefined>): boolean {
  const { text } = read<unknown>(record);
  return Object.entries(texts).every(([field, sent]) => dayText(text(field)).trim() === dayText(sent).trim());
}
