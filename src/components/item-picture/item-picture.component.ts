/*
 * Draws an icon and, given an address, lays an image of the full box over it, whose white
 * background covers the icon even where the picture is transparent. If loading fails, the image
 * hides itself and the icon beneath shows.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** The small picture of a product or tool. An icon stands for one that is missing or doesn't come. */
@Component({
  selector: 'item-picture',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-icon [name]="icon()" aria-hidden="true" />
    @if (address(); as address) {
      <img #image (error)="image.hidden = true" [src]="address" alt="" loading="lazy" decoding="async" />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      flex: none;
      place-items: center;
      align-self: start;
      width: var(--size, 100%);
      aspect-ratio: 1;
      border-radius: 8px;
      background: var(--zuv-band);
      color: var(--zuv-muted);
      font-size: 24px;
    }
    img {
      position: absolute;
      width: 100%;
      height: 100%;
      border-radius: 8px;
      background: #fff;
      object-fit: contain;
    }
  `,
})
export class ItemPictureComponent {
  /**
   * Null, undefined or an empty text creates no image element, so nothing is requested.
   */
  readonly address = input<string | null>();
  readonly icon = input('zuv-vmi');
}
