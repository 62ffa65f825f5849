import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ConfirmationComponent } from '../../../components/confirmation/confirmation.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';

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
  /** What "View …" leads to, once the builder has closed. */
  readonly showDetails = input.required<() => void>();

  protected readonly stack = injectPageStack();
  protected readonly email = inject(GeneralDataService).getUser()['Email'];

  constructor() {
    this.stack.takeOverBack(() => this.stack.closeModal());
    inject(EventBus).publish('analytics:screenview', 'Product Builder Order Confirmation');
  }

  /** The details open on what is in sight by then, though this page is gone: an output would say nothing any more. */
  protected async viewDetails(): Promise<void> {
    const showDetails = this.showDetails();
    await this.stack.closeModal();
    showDetails();
  }
}
