import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { DeviceUtil } from '../device-util';
import { EventBus } from '../events';
import type { Topic } from '../events';
import { CacheService } from '../kept/cache.service';
import { VmiCache } from '../kept/vmi-cache';
import { Messages } from '../messages';
import { Modals } from '../navigation/modals';
import { NetworkService } from './network.service';
import { Theme } from './theme';

describe('NetworkService', () => {
  let connectionChanges: Subject<{ online: boolean }>;
  const known = vi.fn();
  const vmiCached = vi.fn();
  const worksOffline = vi.fn();
  let online: boolean;
  let heard: Topic[];
  let toasts: string[];
  let network: NetworkService;

  const start = () => {
    connectionChanges = new Subject();
    heard = [];
    toasts = [];
    const messages = {
      toast: async ({ message }: { message: string }) => {
        toasts.push(message);
        return { onDidDismiss: async () => undefined, dismiss: async () => undefined };
      },
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: CacheService, useValue: { retrieveUserHasLoggedIn: known } },
        { provide: VmiCache, useValue: { isVmiDataCachedForPlaceOrder: vmiCached, hasWork: async () => true } },
        { provide: DeviceUtil, useValue: { connectionChanges, isOnline: () => online, isBrowser: () => false } },
        { provide: Theme, useValue: { resetStatusBarColor: vi.fn() } },
        { provide: Messages, useValue: messages },
        { provide: Modals, useValue: { worksOffline, code: { canShowStock: async () => true } } },
      ],
    });
    const topics: Topic[] = [
      'disableTabs',
      'enableTabs',
      'network:online',
      'goToOfflineLoading',
      'submitOfflineVmiOrders',
    ];
    const events = TestBed.inject(EventBus);
    topics.forEach((topic) => events.on(topic, () => heard.push(topic)));
    network = TestBed.inject(NetworkService);
    network.setupNetworkSubscriptions();
  };
  const signal = async (isOnline: boolean) => {
    online = isOnline;
    connectionChanges.next({ online });
    await new Promise((settled) => setTimeout(settled));
  };

  beforeEach(() => {
    online = true;
    known.mockResolvedValue(true);
    vmiCached.mockResolvedValue(true);
  });

  it('answers any number of losses by one hub, and their end by one notice and one submission', async () => {
    start();
    await signal(false);
    await signal(false);
    await signal(true);
    await signal(true);
    expect(heard).toEqual([
      ...['disableTabs', 'goToOfflineLoading', 'disableTabs'],
      ...['network:online', 'enableTabs', 'submitOfflineVmiOrders', 'network:online', 'enableTabs'],
    ]);
    expect(toasts).toEqual(['Reconnected to internet.']);
  });

  it('takes a start without a connection for a loss', async () => {
    online = false;
    start();
    await signal(true);
    expect(toasts).toEqual(['Reconnected to internet.']);
  });

  it.each([
    [
      'a notice on a page that works offline',
      { needs: 'always', cached: false },
      ["You've lost internet connection."],
      false,
    ],
    [
      'a notice inside the stock pages with their data',
      { needs: 'withStockData' },
      ["You've lost internet connection."],
      false,
    ],
    ['the hub inside the stock pages without it', { needs: 'withStockData', cached: false }, [], true],
    ['nothing where nobody has signed in before', { known: false }, [], false],
  ])('brings %s', async (_case, state: Record<string, string | boolean>, notices, hub) => {
    start();
    known.mockResolvedValue(state['known'] ?? true);
    vmiCached.mockResolvedValue(state['cached'] ?? true);
    worksOffline.mockResolvedValue(state['needs']);
    await signal(false);
    expect(toasts).toEqual(notices);
    expect(heard.includes('goToOfflineLoading')).toBe(hub);
  });

  it('asks the internet again while the device stays connected', async () => {
    start();
    vi.useFakeTimers();
    vi.spyOn(network, 'checkOnline').mockRejectedValueOnce(new Error()).mockResolvedValue(true);
    const reachable = network.whenReachable();
    await vi.advanceTimersByTimeAsync(1000);
    vi.useRealTimers();
    await reachable;
  });
});
