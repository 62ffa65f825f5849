/*
 * Lays out a close button, a centred title and an optional second button in an Ionic toolbar. The
 * close button acts by itself through the page stack, while the second one only tells the owner
 * that it was clicked.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar } from '@ionic/angular';
import { injectPageStack } from '../../services/navigation/page-stack';

/** The title bar of a small modal, with a button that closes it and, if it has a label, one more. */
@Component({
  selector: 'modal-header',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button aria-label="Close" (click)="stack.goBack('modal')">
            <ion-icon slot="icon-only" name="zuv-close" aria-hidden="true" />
          </ion-button>
        </ion-buttons>
        <ion-title>{{ headerText() }}</ion-title>
        <ion-buttons slot="end">
          @if (buttonLabel()) {
            <ion-button (click)="buttonClick.emit()">{{ buttonLabel() }}</ion-button>
          }
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }
    /* As in the other headers. */
    ion-title {
      position: static;
      flex: 1;
      padding: 0 12px;
      font-size: 16px;
      font-weight: 600;
      line-height: 1.2;
      letter-spacing: 0;
      text-align: center;
      text-wrap: balance;
      white-space: normal;
    }
    [slot='end'] {
      min-width: 44px;
    }
  `,
  styleUrl: '../theme-toolbar.scss',
})
export class ModalHeaderComponent {
  readonly headerText = input.required<string>();
  /**
   * Empty means no second button. Its slot stays in place at a minimum width of 44px, so the title
   * does not spread into it.
   */
  readonly buttonLabel = input('');
  /**
   * A click does not close the modal; that is up to the owner.
   */
  readonly buttonClick = output<void>();
  /**
   * Closing goes straight to this stack, and no output tells the owner of it.
   */
  protected readonly stack = injectPageStack();
}
