import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar } from '@ionic/angular';
import { injectPageStack } from '../../services/page-stack';

/** The title bar of a small modal, with a button that closes it and, if it has a label, one more. */
@Component({
  selector: 'modal-header',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonTitle, IonToolbar],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-header>
      <ion-toolbar color="primary">
        <ion-buttons slot="start">
          <ion-button aria-label="Close" (click)="stack.goBack('modal')">
            <ion-icon slot="icon-only" name="zuv-close" />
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
    ion-button {
      min-width: 44px;
      min-height: 44px;
    }
  `,
})
export class ModalHeaderComponent {
  readonly headerText = input.required<string>();
  readonly buttonLabel = input('');
  readonly buttonClick = output<void>();
  protected readonly stack = injectPageStack();
}
