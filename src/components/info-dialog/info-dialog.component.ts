import { ChangeDetectionStrategy, Component, ViewEncapsulation, booleanAttribute, input } from '@angular/core';
import { IonButton, createAnimation } from '@ionic/angular';
import type { Animation } from '@ionic/angular';
import { injectPageStack } from '../../services/navigation/page-stack';

const scale = (modal: HTMLElement): Animation =>
  createAnimation()
    .addElement(modal.shadowRoot!.querySelector('.modal-wrapper')!)
    .easing('cubic-bezier(.1, .7, .1, 1)')
    .duration(300);

/** How `openModal` shows a page that is an `info-dialog`: it grows out of the page and shrinks back into it. */
export const infoDialogLook = {
  cssClass: 'fullScreen info-dialog',
  enterAnimation: (modal: HTMLElement) =>
    scale(modal).fromTo('transform', 'scale(2)', 'scale(1)').fromTo('opacity', '0', '1'),
  leaveAnimation: (modal: HTMLElement) =>
    scale(modal).fromTo('transform', 'scale(1)', 'scale(0.5)').fromTo('opacity', '1', '0'),
};

/** A box in the middle of the screen that explains or asks something. "OK" or a tap beside the box closes it. */
@Component({
  selector: 'info-dialog',
  imports: [IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The styles also apply to the modal around the page and to the page's own text.
  encapsulation: ViewEncapsulation.None,
  template: `
    <button type="button" class="beside" tabindex="-1" aria-label="Close" (click)="stack.goBack()"></button>
    <section class="box">
      <h1>{{ heading() }}</h1>
      <div class="text"><ng-content /></div>
      <div class="buttons">
        @if (canCancel()) {
          <ion-button fill="outline" (click)="stack.goBack()">Cancel</ion-button>
        }
        <ion-button (click)="stack.close(result())">OK</ion-button>
      </div>
    </section>
  `,
  styleUrl: './info-dialog.component.scss',
})
export class InfoDialogComponent {
  readonly heading = input.required<string>();
  /** For a dialog that asks something: what "OK" closes it with; every other way closes it with nothing. */
  readonly result = input<unknown>();
  readonly canCancel = input(false, { transform: booleanAttribute });
  protected readonly stack = injectPageStack<unknown>();
}
