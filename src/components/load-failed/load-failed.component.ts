import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';

/** What stands in place of something that could not be loaded, or below the part of a list that has come. */
@Component({
  selector: 'load-failed',
  imports: [IonButton, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <p><ion-icon name="zuv-alert" aria-hidden="true" /> {{ message() }}</p>
    @if (reason()) {
      <p class="reason">{{ reason() }}</p>
    }
    <ion-button fill="outline" (click)="tryAgain.emit()">Try Again</ion-button>
  `,
  styles: `
    :host {
      display: block;
      padding: 24px;
      line-height: 1.45;
      text-align: center;
    }
    p {
      margin: 0 0 12px;
    }
    .reason {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    ion-icon {
      color: var(--zuv-error);
      font-size: 22px;
      vertical-align: -5px;
    }
    ion-button {
      height: 48px;
      margin: 0;
    }
  `,
  host: { role: 'alert' },
})
export class LoadFailedComponent {
  /** Such as "The orders could not be loaded." */
  readonly message = input.required<string>();
  /** What the organisation itself says about it. */
  readonly reason = input<string>();
  readonly tryAgain = output<void>();
}
