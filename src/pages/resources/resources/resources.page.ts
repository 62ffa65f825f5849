import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonButton, IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { AmpacityCalculatorComponent } from '../calculator/ampacity-calculator.component';
import { ConduitFillCalcComponent } from '../calculator/conduit-fill-calc.component';
import { PriceChartComponent } from '../price-chart/price-chart.component';
import { ResourceCardComponent } from '../resource-card.component';
import { ResourcePage } from '../resource-page';

/** The electrical reference tools; all of them work without a connection. */
@Component({
  selector: 'page-resources',
  imports: [
    AmpacityCalculatorComponent,
    ConduitFillCalcComponent,
    HeaderNavComponent,
    IonButton,
    IonContent,
    PriceChartComponent,
    ResourceCardComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './resources.page.html',
  styleUrls: ['../resource-page.scss', './resources.page.scss'],
})
export class ResourcesPage extends ResourcePage {
  /** Whether the offline hub opened the page; going back leads there by itself then. */
  readonly offline = input<boolean>();

  protected readonly isTablet = this.device.isTablet();
  protected readonly charts = computed(() => {
    const portrait = this.device.screenOrientationPortrait();
    return [
      { label: 'Copper - 30 DAYS', url: this.chartUrl('copper', 30, portrait) },
      { label: 'Copper - 60 DAYS', url: this.chartUrl('copper', 60, portrait) },
      { label: 'Aluminum - 30 DAYS', url: this.chartUrl('aluminum', 30, portrait) },
      { label: 'Aluminum - 60 DAYS', url: this.chartUrl('aluminum', 60, portrait) },
    ];
  });

  private readonly stack = injectPageStack();

  /** The page has gone, whichever way back was taken; without a connection the hub takes over from here. */
  ionViewWillUnload(): void {
    if (!this.device.isOnline() && !this.offline()) this.events.publish('goToOfflineLoading');
  }

  protected viewCharts(): void {
    void this.stack.open('ResourcesChartsPage');
  }
}
