import { Directive, inject, resource } from '@angular/core';
import { DeviceUtil } from '../../services/device-util';
import { EventBus } from '../../services/events';
import { PriceCharts } from '../../services/kept/price-charts';

/** What the pages of the reference tools have in common: they go on working when the connection is lost. */
@Directive({ host: { '[class.opened-offline]': 'openedOffline' } })
export abstract class ResourcePage {
  protected readonly device = inject(DeviceUtil);
  protected readonly events = inject(EventBus);
  private readonly priceCharts = inject(PriceCharts);

  protected readonly openedOffline = !this.device.isOnline();
  private readonly chartUrls = resource({ loader: () => this.priceCharts.getAllCommodityChartUrls() });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Resources');
  }

  /** The chart's image on the device, if there is one. */
  protected chartUrl(metal: 'copper' | 'aluminum', days: 30 | 60, portrait = true): string | null | undefined {
    if (!this.chartUrls.hasValue()) return undefined;
    const index = (metal === 'copper' ? 0 : 4) + (days === 30 ? 0 : 2) + (portrait ? 0 : 1);
    return this.chartUrls.value()[index];
  }
}
