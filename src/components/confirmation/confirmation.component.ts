import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { EmailUtil } from '../../models/email-util';
import { PageButtonComponent } from '../page-button/page-button.component';

/** Below a page's header: tells that something was sent, and leads to it or on. */
@Component({
  selector: 'confirmation-content',
  imports: [IonContent, IonFooter, IonIcon, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-content>
      <ng-content />
      <section class="outcome">
        <ion-icon name="zuv-check" aria-hidden="true" />
        <h1>{{ message() }}</h1>
        @if (number()) {
          <p>
            <strong>{{ number() }}</strong>
          </p>
        }
        @if (recipients()) {
          <p>An email confirmation has been sent to {{ recipients() }}.</p>
        }
        @if (notes()) {
          <p class="notes" [class.parted]="recipients()">{{ notes() }}</p>
        }
      </section>
      <button type="button" class="row" (click)="viewDetails.emit()">
        <ion-icon class="leading" [name]="icon()" aria-hidden="true" />
        <span class="text">{{ detailsLabel() }}</span>
        <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
      </button>
    </ion-content>
    <ion-footer><page-button [label]="action()" (buttonClick)="done.emit()" /></ion-footer>
  `,
  styles: `
    .notes {
      white-space: pre-line;
    }
    .parted {
      margin-top: 16px;
      padding-top: 16px;
      border-top: 1px solid var(--zuv-line);
    }
  `,
  host: { style: 'display: contents' },
})
export class ConfirmationComponent {
  readonly message = input.required<string>();
  readonly number = input<string>();
  /** Separated by commas or semicolons. */
  readonly emails = input<string>();
  readonly notes = input<string>();
  readonly icon = input.required<string>();
  readonly detailsLabel = input.required<string>();
  readonly action = input.required<string>();
  readonly viewDetails = output<void>();
  readonly done = output<void>();

  protected readonly recipients = computed(() => EmailUtil.formatEmailsCsv(this.emails()));
}
