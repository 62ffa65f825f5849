import { Injectable, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Device } from '@capacitor/device';
import { Network } from '@capacitor/network';
import { ScreenOrientation } from '@capacitor/screen-orientation';
import { Subject } from 'rxjs';
import { StringUtil } from '../models/string-util';

/** Tablets of less than 768 pixels across that customers use. */
const tabletModels = [
  ...['SM-T387W', 'SM-T387V', 'T350', 'T355', 'T380', 'T385', 'SM-T590', 'SM-T595', 'T550'],
  ...['T555', 'P550', 'P555', 'T280', 'T285', 'T580', 'T585', 'P580', 'P585'],
];

interface Screen {
  model: string;
  userAgent: string;
  width: number;
  height: number;
}

export function isTabletScreen({ model, userAgent, width, height }: Screen): boolean {
  const reported = /iPad/.test(`${model} ${userAgent}`) || (/Android/.test(userAgent) && !/Mobile/.test(userAgent));
  return (
    reported || tabletModels.some((code) => StringUtil.lowercaseContains(code, model)) || Math.min(width, height) >= 768
  );
}

/**
 * What the application needs to know of the device. Until `start` has run, the answers are those of a phone that is
 * online.
 */
@Injectable({ providedIn: 'root' })
export class DeviceUtil {
  private readonly online = signal(true);
  private readonly portrait = signal(true);
  private readonly changes = new Subject<{ online: boolean }>();
  private model = '';
  private tablet?: boolean;

  readonly isOnline = this.online.asReadonly();
  /** Every change that the network reports, also one from a connection to another. */
  readonly connectionChanges = this.changes.asObservable();
  /** Whether the screen stands upright now. */
  readonly screenOrientationPortrait = this.portrait.asReadonly();

  async start(): Promise<void> {
    if (this.isBrowser()) return this.followWindow();
    const [network, device] = await Promise.all([Network.getStatus(), Device.getInfo(), this.followOrientation()]);
    this.online.set(network.connected);
    this.model = device.model;
    // Not by its connection type: that is "unknown" behind a VPN.
    await Network.addListener('networkStatusChange', ({ connected }) => this.connectionChanged(connected));
  }

  isBrowser(): boolean {
    return !Capacitor.isNativePlatform();
  }

  /** Decided once; turning the device does not change the answer. */
  isTablet(): boolean {
    const { innerWidth: width, innerHeight: height, navigator } = window;
    return (this.tablet ??= isTabletScreen({ model: this.model, userAgent: navigator.userAgent, width, height }));
  }

  /** The width that the screen has when upright, or when it lies on its side, however it is held now. */
  getDeviceWidth(portrait: boolean): number {
    return portrait === this.portrait() ? window.innerWidth : window.innerHeight;
  }

  getDeviceHeight(portrait: boolean): number {
    return this.getDeviceWidth(!portrait);
  }

  private connectionChanged(online: boolean): void {
    this.online.set(online);
    this.changes.next({ online });
  }

  /** A browser answers at once, while the plugins would have to be loaded over the network first. */
  private followWindow(): void {
    this.online.set(navigator.onLine);
    window.addEventListener('online', () => this.connectionChanged(true));
    window.addEventListener('offline', () => this.connectionChanged(false));
    // The window's shape counts, not that of the screen.
    const measure = () => this.portrait.set(window.innerHeight >= window.innerWidth);
    measure();
    window.addEventListener('resize', measure);
  }

  private async followOrientation(): Promise<void> {
    const read = ({ type }: { type: string }) => this.portrait.set(type.startsWith('portrait'));
    read(await ScreenOrientation.orientation());
    await ScreenOrientation.addListener('screenOrientationChange', read);
  }
}
