import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input } from '@angular/core';
import type { LsiCartLine } from '../../models/cart';
import { fileAddress } from '../../models/file-address';
import { injectPageStack } from '../../services/navigation/page-stack';
import { CartUtil } from '../../services/organisation/cart-util';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { AttachedPictureDirective } from '../attached-picture.directive';
import { AvailabilityLineComponent } from '../availability/availability.component';
import { ItemPictureComponent } from '../item-picture/item-picture.component';
import { QuoteLinkComponent } from './quote-link.component';

/** The product that a line orders: picture, texts, price and availability. Its content stands under the picture. */
@Component({
  selector: 'product-line',
  imports: [AttachedPictureDirective, AvailabilityLineComponent, ItemPictureComponent, QuoteLinkComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './product-line.component.html',
  styleUrl: './product-line.component.scss',
})
export class ProductLineComponent {
  readonly line = input.required<LsiCartLine>();
  /** In a product list, which names numbers in its own way and leads nowhere. */
  readonly isListed = input(false, { transform: booleanAttribute });
  /** In the checkout: what the user changed elsewhere would go out with the order, on a card entered before. */
  readonly withoutLinks = input(false, { transform: booleanAttribute });

  private readonly cartUtil = inject(CartUtil);
  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack();

  protected readonly data = computed(() => this.generalData.data()!);
  protected readonly price = computed(() => this.cartUtil.getPriceForDisplay(this.line()));
  protected readonly photo = computed(() => {
    const { attachmentImageId, attachmentImage } = this.line();
    if (!attachmentImageId) return undefined;
    return attachmentImage || fileAddress(this.generalData.getFullSiteUrl(), attachmentImageId);
  });

  protected openProduct(): void {
    void this.stack.open('ProductDetailPage', { productId: this.line().zuvProductId, product: null });
  }
}
