import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { AmountPipe } from '../amount.pipe';

/** What the order comes to, beside the button that places it or leads there. */
@Component({
  selector: 'footer-total',
  imports: [AmountPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    Total
    <strong>{{ total() | amount }}</strong>
  `,
  styles: `
    :host {
      color: var(--zuv-muted);
      font-size: 13px;
    }
    strong {
      display: block;
      color: var(--zuv-text);
      font-size: 18px;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class FooterTotalComponent {
  readonly total = input.required<number | undefined>();
}
