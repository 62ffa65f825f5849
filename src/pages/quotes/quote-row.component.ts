import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** A quote of a list, or a request for one. What else there is to tell is its content. */
@Component({
  selector: 'quote-row',
  imports: [DatePipe, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" class="row" (click)="chosen.emit()">
      <span class="text">
        <strong>{{ number() }}</strong>
        <span class="detail">Acct: {{ account() }}</span>
      </span>
      <span class="end">
        <span>{{ date() | date: 'MM/dd/yyyy' }}</span>
        <ng-content />
      </span>
      <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
    </button>
  `,
  host: { style: 'display: block' },
})
export class QuoteRowComponent {
  readonly number = input.required<string | number | undefined>();
  readonly account = input.required<string | undefined>();
  readonly date = input.required<Date | undefined>();
  readonly chosen = output<void>();
}
