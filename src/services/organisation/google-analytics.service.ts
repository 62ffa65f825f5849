import { Injectable, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Device } from '@capacitor/device';
import type { CartLineItemRequest } from '../../models/add-to-cart-request';
import type { CartLine } from '../../models/general-data';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import { GeneralDataService } from './general-data.service';
import { postForm } from './post-form';

type Value = string | number | undefined;
type Parameters = Record<string, Value>;

/** What the collector is told of a placed order. */
export interface PurchasedOrder {
  Generated_Reference_ID__c?: string;
  Order_Total__c?: number;
  Ship_Charges__c?: number;
  Tax_Amount__c?: number;
}

/** Tells the website's analytics collector what is used. A hit that fails is forgotten. */
@Injectable({ providedIn: 'root' })
export class GoogleAnalyticsService {
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);

  private appName = '';
  private packageName = '';
  private versionNumber = '';
  private clientId = '';

  /** Called once, at the start of the application. */
  setupSubscriptions(): void {
    void this.identify();
    this.events.on('analytics:screenview', (name) => this.device.isOnline() && this.sendScreenView(name));
    this.events.on('analytics:addToCart', ({ lineItems }) => this.sendAddToCartAction(lineItems));
    this.events.on('analytics:bacode:success', () => this.sendBarcodeScanSuccessEvent());
    this.events.on('analytics:bacode:opened', () => this.sendBarcodeScanOpenedEvent());
  }

  sendScreenView(name: string): void {
    this.send({ t: 'screenview', cd: name });
  }

  sendCheckoutScreenView(step: number, name: string): void {
    this.send({ t: 'screenview', cd: name, pa: 'checkout', cos: step });
  }

  sendPurchase(order: PurchasedOrder, lines: readonly { cartLine: Omit<CartLine, 'Id'> }[]): void {
    this.send({
      t: 'screenview',
      pa: 'purchase',
      cd: 'Order Confirmation',
      ti: order.Generated_Reference_ID__c,
      tr: order.Order_Total__c,
      ts: order.Ship_Charges__c,
      tt: order.Tax_Amount__c,
      ...products(
        lines.map(({ cartLine }) => ({
          productId: cartLine.Product_ID__c,
          catalogNumber: cartLine.Catalog_Number__c,
          manufacturerCode: cartLine.Manufacturer_Code__c,
          costPerUnit: cartLine.Total_Cost__c, // the collector's reports count on the line's total
          quantity: cartLine.Quantity_Ordered__c,
        })),
      ),
    });
  }

  sendProductDetailScreenView(productId: Value, catalogNumber: Value, manufacturerCode: Value): void {
    this.send({
      t: 'screenview',
      cd: 'Product',
      pa: 'detail',
      pr1id: productId,
      pr1nm: catalogNumber,
      pr1br: manufacturerCode,
    });
  }

  sendAddToCartAction(lines: readonly CartLineItemRequest[]): void {
    this.sendClick('add to cart', { pa: 'add', ...products(lines) });
  }

  sendRemoveFromCartEvent(lines: readonly CartLineItemRequest[]): void {
    this.sendClick('remove from cart', { pa: 'remove', ...products(lines) });
  }

  sendAddProductByPhotoEvent = () => this.sendClick('add product by photo');
  sendBarcodeScanOpenedEvent = () => this.sendClick('barcode scan opened');
  sendBarcodeScanSuccessEvent = () => this.sendClick('barcode scan success');
  sendCreditCardScanOpenedEvent = () => this.sendClick('credit card scan opened');
  sendCreditCardScanSuccessEvent = () => this.sendClick('credit card scan success');

  private sendClick(label: string, more: Parameters = {}): void {
    this.send({ t: 'event', ec: 'UX', ea: 'click', el: label, ...more });
  }

  /** The website decides whether and where its hits go. A parameter without a value is left out. */
  private send(hit: Parameters): void {
    const { website, mobileSettings } = this.generalData.getGeneralDataLocal() ?? {};
    const trackingId = website?.Tracking_ID__c;
    const url = mobileSettings?.Google_Analytics_API_URL__c;
    if (!trackingId || !website?.Include_Google_Analytics__c || !url) return;
    const parameters: Parameters = {
      v: '1',
      tid: trackingId,
      cid: this.clientId,
      an: this.appName,
      aid: this.packageName,
      av: this.versionNumber,
      ...hit,
    };
    const given = Object.entries(parameters).filter(([, value]) => value !== null && value !== undefined);
    postForm(
      url,
      given.map(([name, value]) => [name, String(value)]),
    ).catch(() => undefined);
  }

  private async identify(): Promise<void> {
    if (this.device.isBrowser()) {
      this.appName = 'MyApp';
      this.packageName = 'com.zuv.customerportal.mobile';
      this.versionNumber = '0';
      // A browser has no device id, and none is stored in it.
      this.clientId = crypto.randomUUID();
      return;
    }
    const [app, device] = await Promise.all([App.getInfo(), Device.getId()]);
    this.appName = app.name;
    this.packageName = app.id;
    this.versionNumber = app.version;
    this.clientId = device.identifier;
  }
}

type ProductFact = 'productId' | 'catalogNumber' | 'manufacturerCode' | 'costPerUnit' | 'quantity';

/** Five parameters a product, numbered from 1. */
function products(lines: readonly Partial<Record<ProductFact, Value>>[]): Parameters {
  return Object.assign(
    {},
    ...lines.map((line, index) => {
      const product = `pr${index + 1}`;
      return {
        [`${product}id`]: line.productId,
        [`${product}nm`]: line.catalogNumber,
        [`${product}br`]: line.manufacturerCode,
        [`${product}pr`]: line.costPerUnit,
        [`${product}qt`]: line.quantity,
      };
    }),
  );
}
