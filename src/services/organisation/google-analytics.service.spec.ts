import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import { GeneralDataService } from './general-data.service';
import { GoogleAnalyticsService } from './google-analytics.service';

const isOnline = signal(true);
const website = { Tracking_ID__c: 'UA-1', Include_Google_Analytics__c: true };
const mobileSettings = { Google_Analytics_API_URL__c: 'https://collector.example/collect' };
const collector = vi.fn();
let data: object | undefined;
let analytics: GoogleAnalyticsService;
let events: EventBus;

/** What the collector got since the last look, without what every hit begins with. */
async function hits(): Promise<string[]> {
  await new Promise((sent) => setTimeout(sent));
  const bodies = collector.mock.calls.map(([, { body }]) => decodeURIComponent(body.replaceAll('+', ' ')));
  collector.mockClear();
  return bodies.map((body) =>
    body.replace(/^v=1&tid=UA-1&cid=[\w-]{36}&an=MyApp&aid=com\.zuv\.customerportal\.mobile&av=0&/, ''),
  );
}

beforeEach(() => {
  data = { website, mobileSettings };
  isOnline.set(true);
  vi.stubGlobal('fetch', collector.mockReset().mockRejectedValue(new Error('blocked')));
  TestBed.configureTestingModule({
    providers: [
      { provide: DeviceUtil, useValue: { isOnline, isBrowser: () => true } },
      { provide: GeneralDataService, useValue: { getGeneralDataLocal: () => data } },
    ],
  });
  analytics = TestBed.inject(GoogleAnalyticsService);
  events = TestBed.inject(EventBus);
  analytics.setupSubscriptions();
});
afterEach(() => vi.unstubAllGlobals());

it('counts what the pages report', async () => {
  events.publish('analytics:screenview', 'Home');
  const line = { productId: '7', catalogNumber: 'EMT-075', costPerUnit: 1.5, quantity: 2 };
  events.publish('analytics:addToCart', { cartId: 'c', siteId: 's', lineItems: [line] });
  events.publish('analytics:addToCart', { cartId: 'c', siteId: 's', lineItems: [] });
  events.publish('analytics:bacode:opened');
  analytics.sendCheckoutScreenView(2, 'Payment Information');
  const click = 't=event&ec=UX&ea=click&el=';
  expect(await hits()).toEqual([
    't=screenview&cd=Home',
    `${click}add to cart&pa=add&pr1id=7&pr1nm=EMT-075&pr1pr=1.5&pr1qt=2`,
    `${click}add to cart&pa=add`,
    `${click}barcode scan opened`,
    't=screenview&cd=Payment Information&pa=checkout&cos=2',
  ]);
});

it("reports a purchase with each line's total", async () => {
  const order = { Generated_Reference_ID__c: 'W1', Order_Total__c: 30, Ship_Charges__c: 0, Tax_Amount__c: 2 };
  const line = { Product_ID__c: '7', Catalog_Number__c: 'A', Manufacturer_Code__c: 'M', Quantity_Ordered__c: 4 };
  const lines = [10, 20].map((Total_Cost__c) => ({ cartLine: { ...line, Total_Cost__c, Cost_Per_Unit__c: 1 } }));
  analytics.sendPurchase(order, lines);
  expect(await hits()).toEqual([
    't=screenview&pa=purchase&cd=Order Confirmation&ti=W1&tr=30&ts=0&tt=2' +
      '&pr1id=7&pr1nm=A&pr1br=M&pr1pr=10&pr1qt=4&pr2id=7&pr2nm=A&pr2br=M&pr2pr=20&pr2qt=4',
  ]);
});

it('sends nothing where the website wants none, and no screen without a connection', async () => {
  isOnline.set(false);
  events.publish('analytics:screenview', 'Home');
  expect(await hits()).toEqual([]);
  const off = [undefined, { ...website, Include_Google_Analytics__c: false }, { ...website, Tracking_ID__c: '' }];
  for (const each of off) {
    data = each && { website: each, mobileSettings };
    analytics.sendBarcodeScanSuccessEvent();
  }
  expect(await hits()).toEqual([]);
});
