import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { itemNumber } from '../../models/cart';
import type { ProductSearchResult } from '../../models/product-search-result';
import { StringUtil } from '../../models/string-util';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { ItemPictureComponent } from '../item-picture/item-picture.component';
import { AmountPipe } from '../amount.pipe';
import { AvailabilityLineComponent } from '../availability/availability.component';

/** A product of a list: all that is needed to choose it. */
@Component({
  selector: 'product-row',
  imports: [AmountPipe, AvailabilityLineComponent, ItemPictureComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './product-row.component.html',
  styleUrl: './product-row.component.scss',
})
export class ProductRowComponent {
  readonly product = input.required<ProductSearchResult>();
  /** False for a choice that is no purchase: then there is no price, and no word about the stock. */
  readonly hasOffer = input(true);
  readonly chosen = output<void>();

  protected readonly itemNumber = itemNumber;
  private readonly permissions = inject(GeneralDataService).getPermissions();

  protected readonly showPrice = computed(
    () => this.permissions.showPrices && !this.permissions.accountClosed && this.product().showPrices,
  );
  /** A price of 0 reads "Call for Price"; without any price the place stays empty. */
  protected readonly callForPrice = computed(
    () => StringUtil.isDefined(this.product().price) && !Number(this.product().price),
  );
}
