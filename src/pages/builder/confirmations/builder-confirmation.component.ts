import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { ConfirmationComponent } from '../../../components/confirmation/confirmation.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { EventBus } from '../../../services/events';
import { GeneralDataService } from '../../../services/general-data.service';
import { injectPageStack } from '../../../services/page-stack';

/** The end of what the builder has sent. Every way from here closes the builder. */
@Component({
  selector: 'builder-confirmation',
  imports: [ConfirmationComponent, HeaderNavComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav closes hideLogo hideCart [headerText]="heading()" />
    <confirmation-content
      icon="zuv-requested-quotes"
      action="Continue Shopping"
      [message]="message()"
      [number]="number()"
      [emails]="email"
      [detailsLabel]="detailsLabel()"
      (viewDetails)="viewDetails()"
      (done)="stack.closeModal()"
    />
  `,
  host: { style: 'display: contents' },
})
export class BuilderConfirmationComponent {
  readonly heading = input.required<string>();
  readonly message = input.required<string>();
  readonly number = input.required<string>();
  readonly detailsLabel = input.required<string>();
  readonly details = output<void>();

  protected readonly stack = injectPageStack();
  protected readonly email = inject(GeneralDataService).getUser()['Email'];

  constructor() {
    this.stack.takeOverBack(() => this.stack.closeModal());
    inject(EventBus).publish('analytics:screenview', 'Product Builder Order Confirmation');
  }

  /** The details open on what is in sight by then. */
  protected async viewDetails(): Promise<void> {
    await this.stack.closeModal();
    this.details.emit();
  }
}
