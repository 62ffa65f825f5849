import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A band under the header with one line of warning, shown while `display` is set. */
@Component({
  selector: 'header-warning',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `@if (display()) {
    <p>{{ warningMessage() }}</p>
  }`,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0;
      min-height: 36px;
      padding: 8px 16px;
      border-bottom: 1px solid #ecd9a0;
      background: #fff6dc;
      color: #5c4300;
      font-size: 14px;
      font-weight: 600;
      line-height: 20px;
      text-align: center;
    }
  `,
  host: { role: 'status' },
})
export class HeaderWarningComponent {
  readonly warningMessage = input<string>();
  readonly display = input<boolean>();
}
