import { Injectable, inject } from '@angular/core';
import type { AddToCartRequest, CartLineItemRequest } from '../models/add-to-cart-request';
import type { Cart } from '../models/general-data';
import type { ProductSearchResult } from '../models/product-search-result';
import { BackendClient, BackendError, quoted } from './backend-client';
import { EventBus } from './events';
import { GeneralDataService } from './general-data.service';
import { Messages } from './messages';

/** Lines in a cart, those saved for later included. */
const MOST_LINES = 250;

/** What an order needs to know of a product; lines of lists and quotes have it too. */
export type OrderableProduct = Partial<
  Pick<
    ProductSearchResult,
    | 'zuvProductId'
    | 'catalogNumber'
    | 'manufacturerCode'
    | 'stockIndicator'
    | 'price'
    | 'priceUnitOfMeasure'
    | 'partNumber'
    | 'partDescription'
    | 'isCustom'
  >
>;

/** Where a product comes from, when not from the catalog. */
export interface LineOrigin {
  quoteId?: string;
  quoteLineId?: string;
  /** The builder tells the user itself what it has added. */
  isFromProductBuilder?: boolean;
  /** The catalog's product for what was chosen in the builder. */
  matchup?: { MfrCode: string; CatalogNumber: string };
}

interface WireReel {
  toCacheable(): object;
}

/** Reads and changes the active cart. */
@Injectable({ providedIn: 'root' })
export class CartRequests {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);

  // Adding. The reply becomes the active cart. The user is told how it went: callers only end their indicator.

  addItemToCart(product: OrderableProduct, quantity: number, origin: LineOrigin = {}): Promise<Cart> {
    return this.addLine({ lineItems: [lineItemOf(product, quantity, origin)] }, !origin.isFromProductBuilder);
  }

  addBuilderItemToCart(item: object): Promise<Cart> {
    return this.addLine({ lineItems: [], pbItemString: JSON.stringify(item), pbItemSearchData: {} }, false);
  }

  addSingleReelToCart(reel: WireReel): Promise<Cart> {
    return this.addLine({ lineItems: [], singleReelString: JSON.stringify(reel.toCacheable()) });
  }

  addParallelReelToCart(reel: WireReel): Promise<Cart> {
    return this.addLine({ lineItems: [], parallelReelString: JSON.stringify(reel.toCacheable()) });
  }

  /** Adds all lines or none. */
  async addAllItemsToCart(lineItems: CartLineItemRequest[]): Promise<void> {
    await this.tellingFailure(async () => {
      await this.requireRoom(lineItems.length);
      await this.add({ lineItems });
    });
    void this.showAdded('Item(s) added to your cart.', 3000);
  }

  async addAllStandardQuoteItemsToCart(quoteId: string, lineCount: number): Promise<void> {
    await this.tellingFailure(() => this.requireRoom(lineCount));
    await this.addAllLotQuoteItemsToCart(quoteId);
  }

  /** Adds a quote whatever the number of its lines. */
  async addAllLotQuoteItemsToCart(quoteId: string): Promise<void> {
    const body = { quoteId, websiteId: this.generalData.getWebsite().Id };
    const cart = await this.tellingFailure(() =>
      this.backend.apex<Cart>('POST', '/Mobile/QuoteAddAllItemsToCart', body),
    );
    this.generalData.setActiveCart(cart);
    this.events.publish('quote:added:cart');
    void this.showAdded('Item(s) added to your cart.');
  }

  private async addLine(line: Omit<AddToCartRequest, 'cartId' | 'siteId'>, tellUser = true): Promise<Cart> {
    const adding = async () => {
      await this.requireRoom(1);
      return this.add(line);
    };
    if (!tellUser) return adding();
    const cart = await this.tellingFailure(adding);
    void this.showAdded('Item added to your cart.');
    return cart;
  }

  private async add(lines: Omit<AddToCartRequest, 'cartId' | 'siteId'>): Promise<Cart> {
    const body: AddToCartRequest = {
      cartId: this.generalData.getActiveCart().Id,
      siteId: this.generalData.getWebsite().Id,
      ...lines,
    };
    const cart = await this.backend.apex<Cart>('POST', '/CartLine', body);
    this.generalData.setActiveCart(cart);
    this.events.publish('analytics:addToCart', body);
    return cart;
  }

  private async requireRoom(newLines: number): Promise<void> {
    const cartId = quoted(this.generalData.getActiveCart().Id);
    const { totalSize } = await this.backend.query(`SELECT COUNT() FROM Cart_Line__c WHERE Cart__c = ${cartId}`);
    if (totalSize + newLines <= MOST_LINES) return;
    void this.generalData.showTooManyItemsAlert();
    throw new Error('Error adding to cart! Item(s) not added.  No more than 250 items can be added to the cart.');
  }

  /** On a bad connection a user must not believe that the cart holds what it does not. */
  private async tellingFailure<T>(adding: () => Promise<T>): Promise<T> {
    try {
      return await adding();
    } catch (error) {
      if (error instanceof BackendError)
        void this.messages.alert({ header: 'Error adding to cart!', subHeader: 'Item(s) not added.' });
      throw error;
    }
  }

  private showAdded(message: string, duration = 5000) {
    const view = { text: 'VIEW', handler: () => this.events.publish('go:to:cart') };
    return this.messages.toast({ message, duration, buttons: [view] });
  }
}

function lineItemOf(product: OrderableProduct, quantity: number, origin: LineOrigin): CartLineItemRequest {
  const { quoteId, quoteLineId, isFromProductBuilder, matchup } = origin;
  return {
    productId: product.zuvProductId,
    catalogNumber: product.catalogNumber,
    manufacturerCode: product.manufacturerCode,
    stockIndicator: product.stockIndicator,
    costPerUnit: product.price,
    quantity,
    costUnitOfMeasure: product.priceUnitOfMeasure,
    partNumber: product.partNumber,
    partDescription: product.partDescription,
    isCustom: product.isCustom,
    pbMatchupMfrCat: matchup && `${matchup.MfrCode}||${matchup.CatalogNumber}`.toUpperCase(),
    isFromProductBuilder,
    ...(quoteId && { quoteId, quoteLineId }),
  };
}
