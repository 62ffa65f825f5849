/*
 * Draws one full-width Ionic button from its inputs and reports a tap through an output, holding
 * no state of its own. The padding around the button is 16px; inside an ion-footer it shrinks to
 * 8px above and below, and with the inline class to 8px on all sides.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular';

/** A page's main action, as wide as the page. */
@Component({
  selector: 'page-button',
  imports: [IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-button
      expand="block"
      [fill]="outline() ? 'outline' : 'solid'"
      [disabled]="disabled()"
      (click)="buttonClick.emit()"
      >{{ label() }}</ion-button
    >
  `,
  styles: `
    :host {
      display: block;
      padding: 16px;
    }
    :host-context(ion-footer) {
      padding-block: 8px;
    }
    :host(.inline) {
      padding: 8px;
    }
    ion-button {
      height: auto;
      min-height: 44px;
      margin: 0;
      --padding-top: 4px;
      --padding-bottom: 4px;
      --padding-start: 8px;
      --padding-end: 8px;
    }
  `,
  host: { '[class.inline]': 'inline()' },
})
export class PageButtonComponent {
  readonly label = input('');
  /**
   * The bare attribute is enough: booleanAttribute reads an empty string as true, but the text
   * "false" as false.
   */
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly inline = input(false, { transform: booleanAttribute });
  readonly outline = input(false, { transform: booleanAttribute });
  readonly buttonClick = output<void>();
}
