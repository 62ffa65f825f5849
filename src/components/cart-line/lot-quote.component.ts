import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { LotGroup, LsiCartLine } from '../../models/cart';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { AccordionHeaderComponent } from '../accordion/accordion-header.component';
import { AmountPipe } from '../amount.pipe';
import { QuoteLinkComponent } from './quote-link.component';

/** A line that orders a whole quote, with the quote's lots. All are open until the user closes some. */
@Component({
  selector: 'lot-quote',
  imports: [AccordionHeaderComponent, AmountPipe, IonIcon, QuoteLinkComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './lot-quote.component.html',
  styleUrl: './lot-quote.component.scss',
})
export class LotQuoteComponent {
  readonly line = input.required<LsiCartLine>();
  readonly lots = input<readonly LotGroup[]>([]);
  /** In the checkout, as for `<product-line>`. */
  readonly withoutLinks = input(false, { transform: booleanAttribute });

  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack();

  protected readonly quoteId = computed(() => this.line().cartLine.Sales_Quote__c!);
  protected readonly quote = computed(() => this.line().cartLine.Sales_Quote__r);
  protected readonly showPrices = computed(() => this.generalData.getPermissions().showPrices);
  protected readonly closed = linkedSignal<readonly LotGroup[], ReadonlySet<LotGroup>>({
    source: this.lots,
    computation: () => new Set(),
  });

  protected toggle(lot: LotGroup, open: boolean): void {
    this.closed.update((closed) => new Set(open ? [...closed].filter((other) => other !== lot) : [...closed, lot]));
  }

  protected openProduct(productId: string): void {
    void this.stack.open('ProductDetailPage', { productId, product: null });
  }
}
