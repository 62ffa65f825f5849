/*
 * Wraps the shared confirmation content with a header and passes its inputs through. What the
 * details button does is left to the parent by way of `viewDetails`, while the way home is handled
 * here. Content placed inside the element is projected into the confirmation.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { ConfirmationComponent } from '../../components/confirmation/confirmation.component';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { EventBus } from '../../services/events';
import { injectPageStack } from '../../services/navigation/page-stack';

/** Tells that something was sent, and leads to it or home. Going back would only lead to what is done. */
@Component({
  selector: 'repair-confirmation',
  imports: [ConfirmationComponent, HeaderNavComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" hideBack />
    <confirmation-content
      action="Return Home"
      [message]="message()"
      [number]="number()"
      [emails]="emails()"
      [notes]="notes()"
      [icon]="icon()"
      [detailsLabel]="detailsLabel()"
      (viewDetails)="viewDetails.emit()"
      (done)="returnHome()"
      ><ng-content
    /></confirmation-content>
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

  constructor() {
    // The handler for going back does nothing, so the user leaves by the buttons instead.
    this.stack.takeOverBack(() => undefined);
  }

  protected async returnHome(): Promise<void> {
    // The pages are closed first, and the home tab is asked for only when that is done; if closing
    // fails, the event is not published.
    await this.stack.closeToRoot();
    this.events.publish('goToHomeTab');
  }
}
