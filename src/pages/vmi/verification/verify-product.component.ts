import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../../components/amount.pipe';
import { ValueDisplayPipe } from '../../../components/value-display.pipe';
import { priceUnitText } from '../../../models/amount';
import { StringUtil } from '../../../models/string-util';
import { extendedPrice } from '../vmi-records';
import type { VmiOrderLine } from '../vmi-records';

/** A line of an order, as it will be or was submitted. */
@Component({
  selector: 'verify-product',
  imports: [AmountPipe, IonIcon, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let line = product();
    <div class="picture">
      <ion-icon name="zuv-vmi" aria-hidden="true" />
      @if (line.thumbnailUrl; as picture) {
        <img
          #image
          (error)="image.hidden = true"
          [src]="picture"
          alt=""
          width="72"
          height="72"
          loading="lazy"
          decoding="async"
        />
      }
    </div>
    <div class="texts">
      <strong>{{ name() }}</strong>
      <p>{{ line.MfrCode }}</p>
      @if (line.Description) {
        <p>Short description: {{ line.Description }}</p>
      }
      <p>Customer Part #: {{ line.CusPartNum | valueDisplay }}</p>
      @if (displayBinLocation()) {
        <p>Bin Location: {{ line.BinLocation | valueDisplay }}</p>
      }
      @if (line.lineNotes) {
        <p>Line Notes: {{ line.lineNotes }}</p>
      }
      @if (line.AdjustmentType; as type) {
        <p>Adjustment: {{ type === 'ScanIn' ? 'Scan In' : 'Scan Out' }}</p>
      }
      @if (line.Price && line.PriceUOM) {
        <p>Unit Price: {{ line.Price | amount }} {{ unit() }}</p>
      }
      <p class="sum">
        <span>Qty: {{ line.QtyOrdered }}</span>
        <strong>{{ price() | amount }}</strong>
      </p>
    </div>
  `,
  styleUrl: '../order-line.scss',
})
export class VerifyProductComponent {
  readonly product = input.required<VmiOrderLine>();
  readonly displayBinLocation = input(false, { transform: booleanAttribute });

  /** A code that was taken without a connection is all that is known of its product. */
  protected readonly name = computed(() => {
    const { MfrCode, CatalogNumber, sku } = this.product();
    return [MfrCode, CatalogNumber].filter(StringUtil.isNotBlank).join(' ').trim() || sku;
  });
  protected readonly unit = computed(() => priceUnitText(this.product().PriceUOM));
  protected readonly price = computed(() => extendedPrice(this.product(), this.product().QtyOrdered));
}
