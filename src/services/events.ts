import { DestroyRef, Injectable, inject } from '@angular/core';
import type { AddToCartRequest } from '../models/add-to-cart-request';
import type { OAuthResult } from '../models/oauth-result';
import type { PageWrapper } from '../models/tab-option';

/** Every topic of the application with its payload. A feature adds its own here. */
export interface AppEvents {
  'login:success': OAuthResult;
  'login:success:resume': OAuthResult;
  'login:failure': void;
  doLogout: void;
  /** True at a logout; false or nothing when only cached data has to go. */
  deleteCache: boolean | void;
  deleteCacheDone: boolean | void;

  'network:online': void;
  enableTabs: void;
  disableTabs: void;
  goToOfflineLoading: void;
  closeLoadingOffline: void;
  openresourcesofflineloading: void;
  openvmiofflineloading: void;

  submitOfflineVmiOrders: void;

  tabChanged: PageWrapper | void;
  tabSwitchedFromMyLists: void;
  tabConfigUpdated: (string | null)[];
  goToHomeTab: void;

  'cart:updated': void;
  'go:to:cart': void;
  'quote:added:cart': void;
  /** Saved items went back into the cart, or something was added to it from a page over it. */
  'cartLines:updated': void;
  'savedForLater:updated': void;
  'go:to:savedForLater': void;
  'go:to:cart:page': void;
  /** True when the cart is to open after the product builder has closed. */
  'close:product:picker': boolean;
  'cart:request:quote': string;
  /** A quote request has been submitted. */
  'quoteRequest:submitted': void;
  /** Its items have changed, though the user was told otherwise. Names the request. */
  'quoteRequest:itemsChanged': string;
  'quoteRequest:view:details': string | null;
  'quoteRequest:continue:shopping': void;
  /** A web order has been placed, approved or rejected. */
  'webOrder:changed': void;
  /** One was started, renamed or added to. */
  'discussion:changed': void;
  'webOrder:view:details': string | null;
  'salesOrder:view:details': string | null;
  'salesQuote:view:details': string | null;

  /** A change of the user's product lists has worked after all, though the user was told otherwise. */
  'myLists:changed:late': void;

  /** A saved address was changed after all, though the user was told otherwise. */
  'addresses:changed:late': void;
  /** A user was saved after all, though the administrator was told otherwise. */
  'users:changed:late': void;

  /** A product's limits in the managed stock were changed after all, though the user was told otherwise. */
  'stock:changed:late': void;

  /** A tool, or the settings of a catalog of tools, was saved: lists of them are out of date. */
  'tools:changed': 'tool' | 'catalog';
  /** One was saved after all, though the user was told otherwise: follows on "tools:changed". */
  'tools:changed:late': void;

  'jobDocument:added': void;
  /** Material of this job was released after all, though the user was told otherwise. */
  'job:released:late': string;

  'analytics:screenview': string;
  'analytics:addToCart': AddToCartRequest;
  /** Spelled as the collector knows it. */
  'analytics:bacode:opened': void;
  'analytics:bacode:success': void;
}

export type Topic = keyof AppEvents;
type Handler<T extends Topic> = (payload: AppEvents[T]) => void;

@Injectable({ providedIn: 'root' })
export class EventBus {
  private readonly handlers = new Map<Topic, Handler<never>[]>();

  /** Runs the handlers at once. If one fails, the others still run. */
  publish<T extends Topic>(
    topic: T,
    ...payload: undefined extends AppEvents[T] ? [AppEvents[T]?] : [AppEvents[T]]
  ): void {
    for (const handler of [...(this.handlers.get(topic) ?? [])] as Handler<T>[]) {
      try {
        handler(payload[0] as AppEvents[T]);
      } catch (error) {
        console.error(`A handler of "${topic}" failed`, error);
      }
    }
  }

  /** Subscribes until the returned function is called. Inside a component, `injectEvents` ends it by itself. */
  on<T extends Topic>(topic: T, handler: Handler<T>): () => void {
    const entry: Handler<T> = (payload) => handler(payload);
    this.handlers.set(topic, [...(this.handlers.get(topic) ?? []), entry]);
    return () =>
      this.handlers.set(
        topic,
        (this.handlers.get(topic) ?? []).filter((other) => other !== entry),
      );
  }
}

/** The event bus for a component or service: what it subscribes ends with it. */
export function injectEvents(): EventBus {
  const bus = inject(EventBus);
  const destroyRef = inject(DestroyRef);
  return {
    publish: bus.publish.bind(bus),
    on: (topic, handler) => {
      const off = bus.on(topic, handler);
      const forget = destroyRef.onDestroy(off);
      return () => {
        off();
        forget();
      };
    },
  } as EventBus;
}
