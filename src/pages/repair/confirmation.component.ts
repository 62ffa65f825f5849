import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../components/page-button/page-button.component';
import { EmailUtil } from '../../models/email-util';
import { EventBus } from '../../services/events';
import { injectPageStack } from '../../services/page-stack';

/** Tells that something was sent, and leads to it or home. Going back would only lead to what is done. */
@Component({
  selector: 'repair-confirmation',
  imports: [HeaderNavComponent, IonContent, IonFooter, IonIcon, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" hideBack />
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
    <ion-footer><page-button label="Return Home" (buttonClick)="returnHome()" /></ion-footer>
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
export class RepairConfirmationComponent {
  readonly message = input.required<string>();
  readonly number = input<string>();
  /** Separated by commas or semicolons. */
  readonly emails = input<string>();
  readonly notes = input<string>();
  readonly icon = input.required<string>();
  readonly detailsLabel = input.required<string>();
  readonly viewDetails = output<void>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();
  protected readonly recipients = computed(() => EmailUtil.formatEmailsCsv(this.emails()));

  constructor() {
    this.stack.takeOverBack(() => undefined);
  }

  protected async returnHome(): Promise<void> {
    await this.stack.closeToRoot();
    this.events.publish('goToHomeTab');
  }
}
