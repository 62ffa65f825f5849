import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { injectPageStack } from '../../services/page-stack';

/** A quote's number, which leads to the quote. */
@Component({
  selector: 'quote-link',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (stack.has(page)) {
      <button type="button" (click)="open()">{{ number() }}</button>
    } @else {
      {{ number() }}
    }
  `,
  styles: `
    button {
      position: relative;
      padding: 0;
      border: 0;
      background: none;
      color: var(--zuv-theme);
      font-weight: 600;
    }
    /* Room for a thumb around a short text. */
    button::after {
      content: '';
      position: absolute;
      inset: -12px;
    }
  `,
})
export class QuoteLinkComponent {
  readonly quoteId = input.required<string>();
  readonly number = input<number>();

  protected readonly page = 'QuoteDetailsPage';
  protected readonly stack = injectPageStack();

  protected open(): void {
    if (this.stack.has(this.page)) void this.stack.open(this.page, { salesQuoteId: this.quoteId() });
  }
}
