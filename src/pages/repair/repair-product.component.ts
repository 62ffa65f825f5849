/*
 * Lays out a picture beside up to three numbers, each on its own line and each left out where it
 * is empty. It works from its inputs alone, and none of them is required, so a parent can bind
 * values that are still loading.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { AttachedPictureDirective } from '../../components/attached-picture.directive';

/** A broken thing: its picture and the numbers that are known of it. It stands in a `row`. */
@Component({
  selector: 'repair-product',
  imports: [AttachedPictureDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (picture(); as address) {
      <img attached [src]="address" alt="" />
    }
    <span>
      @if (catalogNumber()) {
        <strong>Cat: {{ catalogNumber() }}</strong>
      }
      @if (serialNumber()) {
        <span>S/N: {{ serialNumber() }}</span>
      }
      @if (manufacturerCode()) {
        <span>Mfr: {{ manufacturerCode() }}</span>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 16px;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    img {
      flex: none;
      width: 88px;
      height: 88px;
      border-radius: 8px;
      object-fit: contain;
    }
    span > * {
      display: block;
    }
  `,
})
export class RepairProductComponent {
  /**
   * Null and undefined both mean that there is no picture; the image element is then not made at
   * all.
   */
  readonly picture = input<string | null>();
  readonly catalogNumber = input<string>();
  readonly serialNumber = input<string>();
  readonly manufacturerCode = input<string>();
}
