import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ProductLinkComponent } from '../../../components/product-link/product-link.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { itemNumber } from '../../../models/cart';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { injectSimilarProducts } from '../similar';

/** All alternatives to a product. */
@Component({
  selector: 'page-similar-products',
  imports: [
    HeaderNavComponent,
    IonContent,
    LoadFailedComponent,
    PageHeaderComponent,
    ProductLinkComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content class="wide" scroll-to-top>
      <page-header headerText="Similar Products" />
      <div class="product-links">
        @for (similar of similarProducts(); track $index) {
          <product-link [product]="similar" (chosen)="goToProductDetails(similar)">
            {{ similar.manufacturer }}<br />
            @if (itemNumber(similar); as number) {
              Item #: {{ number }}
            }
          </product-link>
        }
      </div>
      @if (failure(); as failure) {
        <load-failed message="The products could not be loaded." [failure]="failure" (tryAgain)="load()" />
      }
    </ion-content>
  `,
})
export class SimilarProductsPage implements OnInit {
  readonly product = input.required<ProductSearchResult>();

  private readonly events = inject(EventBus);
  private readonly findSimilar = injectSimilarProducts();
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();

  protected readonly itemNumber = itemNumber;
  protected readonly similarProducts = signal<ProductSearchResult[]>([]);
  protected readonly failure = signal<unknown>(undefined);

  protected goToProductDetails(product: ProductSearchResult): void {
    void this.stack.open('ProductDetailPage', { productId: null, product });
  }

  ngOnInit(): void {
    if (this.product().comparatorId) void this.load();
  }

  protected async load(): Promise<void> {
    this.failure.set(undefined);
    const find = () => this.findSimilar(this.product(), 99);
    try {
      this.similarProducts.set(await this.messages.whileLoading('Loading similar products…', find));
    } catch (error) {
      this.failure.set(error);
    }
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Similar Products');
  }
}
