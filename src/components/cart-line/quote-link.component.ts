import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { injectPageStack } from '../../services/navigation/page-stack';

/** A quote's number, which leads to the quote. */
@Component({
  selector: 'quote-link',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (isText()) {
      <span>{{ number() }}</span>
    } @else {
      <button type="button" (click)="open()">{{ number() }}</button>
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
  /** Leads nowhere. */
  readonly isText = input(false);

  private readonly stack = injectPageStack();

  protected open(): void {
    void this.stack.open('QuoteDetailsPage', { salesQuoteId: this.quoteId() });
  }
}
