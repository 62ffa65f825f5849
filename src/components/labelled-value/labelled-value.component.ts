import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';

/** A value with its label before it, in a row of many: the label steps back, and "--" goes last, barely seen. */
@Component({
  selector: 'labelled-value',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<span>{{ label() }}</span
    >&ngsp;
    @if (isMarkup()) {
      <b [innerHTML]="value()"></b>
    } @else {
      <b>{{ value() }}</b>
    }`,
  styles: `
    :host {
      color: var(--zuv-muted);
      font-size: 13px;
      line-height: 1.45;
      overflow-wrap: anywhere;
    }
    b {
      color: var(--zuv-text);
      font-size: var(--value-size, 14px);
      font-weight: var(--value-weight, 400);
      white-space: pre-line;
    }
    :host(.missing) {
      order: 1;
      color: var(--zuv-faint);
      font-size: 12px;

      b {
        color: inherit;
        font-size: inherit;
        font-weight: 400;
      }
    }
  `,
  host: { '[class.missing]': "value() === '--'" },
})
export class LabelledValueComponent {
  readonly label = input.required<string>();
  readonly value = input.required<unknown>();
  /** The value is a text of the catalog, which may hold markup. */
  readonly isMarkup = input(false, { transform: booleanAttribute });
}
