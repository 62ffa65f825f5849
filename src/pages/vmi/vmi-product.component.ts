import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { ValueDisplayPipe } from '../../components/value-display.pipe';
import { StringUtil } from '../../models/string-util';
import type { VmiProduct } from '../stock-work/work-records';

/** What a product of managed stock is and where it lies. What stands inside its element follows below. */
@Component({
  selector: 'vmi-product',
  imports: [IonIcon, ValueDisplayPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = this.product();
    <div class="picture">
      <ion-icon name="zuv-vmi" aria-hidden="true" />
      @if (product.thumbnailUrl; as picture) {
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
      @if (leadsOn()) {
        <button type="button" class="whole" (click)="chosen.emit()">{{ name() }}</button>
      } @else {
        <strong>{{ name() }}</strong>
      }
      <p>{{ product.MfrCode }}</p>
      @if (product.Description) {
        <p>Short description: {{ product.Description }}</p>
      }
      <p>Customer Part #: {{ product.CusPartNum | valueDisplay }}</p>
      @if (displayBinLocation()) {
        <p>Bin Location: {{ product.BinLocation | valueDisplay }}</p>
      }
      <ng-content />
    </div>
  `,
  styleUrl: './order-line.scss',
})
export class VmiProductComponent {
  readonly product = input.required<VmiProduct & { sku?: string }>();
  readonly displayBinLocation = input(false, { transform: booleanAttribute });

  /** The whole of it can be tapped. */
  readonly leadsOn = input(false, { transform: booleanAttribute });
  readonly chosen = output<void>();

  /** A code that was taken without a connection is all that is known of its product. */
  protected readonly name = computed(() => nameOf(this.product()) || this.product().sku);
}

export function nameOf({ MfrCode, CatalogNumber }: VmiProduct): string {
  return [MfrCode, CatalogNumber].filter(StringUtil.isNotBlank).join(' ').trim();
}
