import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';

/** What stands in place of something that could not be loaded, or below the part of a list that has come. */
@Component({
  selector: 'load-failed',
  imports: [IonButton, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="notice" role="alert">
      <ion-icon name="zuv-alert" aria-hidden="true" />
      {{ message() }}
    </div>
    <ion-button fill="outline" (click)="tryAgain.emit()">Try Again</ion-button>
  `,
  styles: `
    :host {
      display: block;
      padding-bottom: 24px;
      text-align: center;
    }
    .notice {
      padding-bottom: 16px;
      color: var(--zuv-text);
    }
    ion-icon {
      color: var(--zuv-error);
    }
    ion-button {
      height: 48px;
      margin: 0;
    }
  `,
})
export class LoadFailedComponent {
  /** Such as "The orders could not be loaded." */
  readonly message = input.required<string>();
  readonly tryAgain = output<void>();
}
