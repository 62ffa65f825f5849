/*
 * Stacks a bold label on its value in a row at least 60px high, so a row without a value keeps its
 * height.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A label above its value. */
@Component({
  selector: 'label-info-item',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <strong>{{ label() }}</strong>
    <span>{{ value() }}</span>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      justify-content: center;
      min-height: 60px;
      padding: 8px 16px;
      border-bottom: 1px solid var(--zuv-line);
      background: #fff;
      line-height: 1.35;
    }
    strong {
      font-size: 14px;
      font-weight: 600;
    }
    span {
      overflow-wrap: anywhere;
    }
  `,
})
export class LabelInfoItemComponent {
  readonly label = input<string>();
  /**
   * Null and undefined leave the place blank, while 0 is shown as "0".
   */
  readonly value = input<string | number | null>();
}
