import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, output } from '@angular/core';
import { ItemPictureComponent } from '../../components/item-picture/item-picture.component';
import { LabelledValueComponent } from '../../components/labelled-value/labelled-value.component';
import { ValueDisplayPipe } from '../../components/value-display.pipe';
import { StringUtil } from '../../models/string-util';
import type { VmiProduct } from '../stock-work/work-records';

/** What a product of managed stock is and where it lies. What stands inside its element follows below. */
@Component({
  selector: 'vmi-product',
  imports: [ItemPictureComponent, LabelledValueComponent, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = this.product();
    <item-picture [address]="product.thumbnailUrl" />
    <div>
      @if (leadsOn()) {
        <button type="button" class="name whole" (click)="chosen.emit()">{{ name() }}</button>
      } @else {
        <strong class="name">{{ name() }}</strong>
      }
      @if (product.Description && !hideDescription()) {
        <labelled-value class="description" isMarkup label="Short description:" [value]="product.Description" />
      }
      <div class="labelled-values">
        <labelled-value label="Customer Part #:" [value]="product.CusPartNum | valueDisplay" />
        @if (displayBinLocation()) {
          <labelled-value label="Bin Location:" [value]="product.BinLocation | valueDisplay" />
        }
      </div>
    </div>
    <div class="below"><ng-content /></div>
  `,
  styleUrl: './order-line.scss',
})
export class VmiProductComponent {
  readonly product = input.required<VmiProduct & { sku?: string }>();
  readonly displayBinLocation = input(false, { transform: booleanAttribute });
  readonly hideDescription = input(false, { transform: booleanAttribute });

  /** The whole of it can be tapped. */
  readonly leadsOn = input(false, { transform: booleanAttribute });
  readonly chosen = output<void>();

  /** A code that was taken without a connection is all that is known of its product. */
  protected readonly name = computed(() => nameOf(this.product()) || this.product().sku);
}

/** What it is called and found by. */
export function nameOf({ MfrCode, CatalogNumber, ItemNum = '' }: VmiProduct): string {
  return [MfrCode, CatalogNumber].filter(StringUtil.isNotBlank).join(' ').trim() || ItemNum;
}
