/*
 * Wraps whatever row is projected into it and lays a remove button over the top right corner. A
 * tap just emits an event; asking the user and removing the line are left to the parent. The line
 * input serves the button's label alone.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { lineName } from '../../models/cart';
import type { LsiCartLine } from '../../models/cart';

/** The place of a line in the list, with the button that takes it out. */
@Component({
  selector: 'removable-line',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-content />
    <button type="button" [attr.aria-label]="'Remove ' + lineName(line())" (click)="remove.emit()">
      <ion-icon name="zuv-remove" aria-hidden="true" />
    </button>
  `,
  styles: `
    /* What is far from the screen is not drawn: hundreds of lines stay quick. */
    :host {
      display: block;
      position: relative;
      border-bottom: 1px solid var(--zuv-line);
      background: #fff;
      content-visibility: auto;
      contain-intrinsic-size: auto 200px;
    }
    button {
      position: absolute;
      top: 0;
      right: 0;
      width: 48px;
      height: 48px;
      padding: 0;
      border: 0;
      background: none;
      color: var(--zuv-muted);
      font-size: 20px;
    }
    ion-icon {
      display: block;
      margin: auto;
    }
  `,
})
export class RemovableLineComponent {
  readonly line = input.required<LsiCartLine>();
  readonly remove = output<void>();

  /**
   * A template cannot call an imported function directly, so it is offered as a member.
   */
  protected readonly lineName = lineName;
}
