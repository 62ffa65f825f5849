import { ChangeDetectionStrategy, Component, computed, inject, input, output, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular';
import type { ProductSearchResult } from '../../models/product-search-result';
import { StringUtil } from '../../models/string-util';
import { CartRequests } from '../../services/cart-requests';
import { GeneralDataService } from '../../services/general-data.service';
import { AmountPipe } from '../amount.pipe';
import { AvailabilityLineComponent } from '../availability/availability.component';

/** A product of a list: all that is needed to choose it, and to put the smallest order of it into the cart. */
@Component({
  selector: 'product-row',
  imports: [AmountPipe, AvailabilityLineComponent, IonSpinner],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './product-row.component.html',
  styleUrl: './product-row.component.scss',
})
export class ProductRowComponent {
  readonly product = input.required<ProductSearchResult>();
  readonly chosen = output<void>();

  private readonly cart = inject(CartRequests);
  private readonly permissions = inject(GeneralDataService).getPermissions();

  protected readonly showPrice = computed(
    () => this.permissions.showPrices && !this.permissions.accountClosed && this.product().showPrices,
  );
  /** A price of zero means that there is none to show; a missing one leaves the place empty. */
  protected readonly callForPrice = computed(
    () => StringUtil.isDefined(this.product().price) && !Number(this.product().price),
  );
  protected readonly smallestOrder = computed(() => this.product().minOrderQuantity || 1);
  protected readonly adding = signal(false);

  protected async add(): Promise<void> {
    if (this.adding()) return;
    this.adding.set(true);
    // The user has been told of a failure.
    await this.cart.addItemToCart(this.product(), this.smallestOrder()).catch(() => undefined);
    this.adding.set(false);
  }
}
