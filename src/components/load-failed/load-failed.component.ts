import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { isForbidden, reasonGiven } from '../../services/backend-error';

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
    @if (isForbidden()) {
      <p>You have no access to this any more. Please ask your company’s administrator.</p>
    } @else {
      <ion-button fill="outline" (click)="tryAgain.emit()">Try Again</ion-button>
    }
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
      height: auto;
      min-height: 48px;
      margin: 0;
    }
  `,
  host: { role: 'alert' },
})
export class LoadFailedComponent {
  /** Such as "The orders could not be loaded." */
  readonly message = input.required<string>();
  /** Tells what the organisation itself says about it, and whether another try can help. */
  readonly failure = input.required<unknown>();
  readonly tryAgain = output<void>();

  protected readonly reason = computed(() => reasonGiven(this.failure()));
  protected readonly isForbidden = computed(() => isForbidden(this.failure()));
}
