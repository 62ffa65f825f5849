import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { AvailabilityLineComponent } from '../../../components/availability/availability.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { SaveOnLeavingDirective } from '../../../components/save-on-leaving.directive';
import type { LsiCartLine } from '../../../models/cart';
import { fileAddress } from '../../../models/file-address';
import { CartUtil } from '../../../services/cart-util';
import { GeneralDataService } from '../../../services/general-data.service';
import { ListLines } from '../list-lines';

/** One line of a list. Its quantity is saved as soon as it is left. */
@Component({
  selector: 'list-details-item',
  imports: [AvailabilityLineComponent, NumberSelectorComponent, SaveOnLeavingDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './list-details-item.component.html',
  styleUrl: './list-details-item.component.scss',
  host: { '[class.quantity-error]': 'lines.errors().has(line().cartLine.Id)' },
})
export class ListDetailsItemComponent {
  readonly line = input.required<LsiCartLine>();
  readonly addToCart = output<void>();

  private readonly cartUtil = inject(CartUtil);
  private readonly fullSiteUrl = inject(GeneralDataService).getFullSiteUrl();
  protected readonly lines = inject(ListLines);

  protected readonly name = computed(() => this.line().catalogNumber || this.line().productName);
  protected readonly price = computed(() => this.cartUtil.getPriceForDisplay(this.line()));
  protected readonly photo = computed(() => {
    const { attachmentImageId: id } = this.line();
    return id && fileAddress(this.fullSiteUrl, id);
  });

  protected type(quantity: number | ''): void {
    const { Id, Quantity_Ordered__c: shown } = this.line().cartLine;
    // The control reports what a reload brings, too.
    if (quantity !== shown) this.lines.type(Id, quantity);
  }

  protected readonly updateItemQuantity = () => this.lines.save(this.line().cartLine.Id);
}
