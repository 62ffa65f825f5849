import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { lightFormat, subDays } from 'date-fns';
import { logFault } from '../backend-error';
import { DeviceUtil } from '../device-util';
import { Settings } from '../settings';
import { downloadBase64 } from './download';

export type Metal = 'copper' | 'aluminum';
export type Orientation = 'portrait' | 'landscape';

const chartSymbols: Record<Metal, string> = { copper: 'HG1', aluminum: 'lmahds03' };
const chartSpans = [30, 60];
const orientations: Orientation[] = ['portrait', 'landscape'];

const chartFile = (metal: Metal, orientation: Orientation, days: number) => `${metal}-${days}-${orientation}.png`;

function eachChart<T>(make: (metal: Metal, orientation: Orientation, days: number) => T): T[] {
  const metals: Metal[] = ['copper', 'aluminum'];
  return metals.flatMap((metal) => chartSpans.flatMap((days) => orientations.map((side) => make(metal, side, days))));
}

/** The metals' price charts, which the device keeps whoever uses it. */
@Injectable({ providedIn: 'root' })
export class PriceCharts {
  private readonly device = inject(DeviceUtil);
  private readonly settings = inject(Settings);

  /** Renews the price charts of the metals, one after the other; one that fails keeps its earlier image. */
  async downloadCommodityPriceCharts(): Promise<void> {
    if (this.device.isBrowser()) return;
    const downloads = eachChart((metal, orientation, days) => async () => {
      if (orientation === 'landscape' && !this.device.isTablet()) return;
      const data = await downloadBase64(this.chartAddress(metal, orientation, days));
      await Filesystem.writeFile({ ...this.chartPlace(metal, orientation, days), data });
    });
    for (const download of downloads) await download().catch(logFault);
  }

  /**
   * Copper before aluminum, 30 days before 60, portrait before landscape; null for a chart that is not on the device.
   */
  getAllCommodityChartUrls(): Promise<(string | null)[]> {
    return Promise.all(eachChart((...chart) => this.getCommodityChartUrl(...chart)));
  }

  async getCommodityChartUrl(metal: Metal, orientation: Orientation, days: number): Promise<string | null> {
    if (this.device.isBrowser()) return this.device.isOnline() ? this.chartAddress(metal, orientation, days) : null;
    try {
      const { uri } = await Filesystem.stat(this.chartPlace(metal, orientation, days));
      return Capacitor.convertFileSrc(uri);
    } catch {
      return null;
    }
  }

  private chartAddress(metal: Metal, orientation: Orientation, days: number): string {
    const today = new Date();
    const query = new URLSearchParams({
      s: chartSymbols[metal],
      v: '20180228052000',
      d1: lightFormat(subDays(today, days), 'yyyyMMdd'),
      d2: lightFormat(today, 'yyyyMMdd'),
      h: String(Math.round(this.device.getDeviceWidth(true) / 2)),
      w: String(this.device.getDeviceWidth(orientation === 'portrait')),
    });
    return `${this.settings.current.chartsUrl}?${query}`;
  }

  private chartPlace(metal: Metal, orientation: Orientation, days: number): { path: string; directory: Directory } {
    const directory = Capacitor.getPlatform() === 'ios' ? Directory.Temporary : Directory.Data;
    return { path: chartFile(metal, orientation, days), directory };
  }
}
