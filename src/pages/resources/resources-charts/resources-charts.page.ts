import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PriceChartComponent } from '../price-chart/price-chart.component';
import { ResourcePage } from '../resource-page';

/** The price charts of copper and aluminum, on a page of their own where the screen is small. */
@Component({
  selector: 'page-resources-charts',
  imports: [HeaderNavComponent, IonContent, PriceChartComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [hideLogo]="true" headerText="Commodity Price" />
    <ion-content>
      @for (metal of metals(); track metal.name) {
        <section class="charts">
          <h2>{{ metal.name }}</h2>
          <price-chart [name]="metal.name" [charts]="metal.charts" />
        </section>
      }
    </ion-content>
  `,
  styleUrl: '../resource-page.scss',
  styles: 'section { margin-bottom: 16px; }',
})
export class ResourcesChartsPage extends ResourcePage {
  protected readonly metals = computed(() => [
    { name: 'Copper Prices', charts: this.spans('copper') },
    { name: 'Aluminum Prices', charts: this.spans('aluminum') },
  ]);

  private spans(metal: 'copper' | 'aluminum') {
    return [
      { label: '30 DAYS', url: this.chartUrl(metal, 30) },
      { label: '60 DAYS', url: this.chartUrl(metal, 60) },
    ];
  }
}
