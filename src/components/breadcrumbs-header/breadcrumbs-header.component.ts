import { ChangeDetectionStrategy, Component, input, numberAttribute } from '@angular/core';

/** The steps of a flow, with the one where the user stands. */
@Component({
  selector: 'breadcrumbs-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ol>
      @for (step of breadcrumbs(); track $index) {
        <li [attr.aria-current]="$index === activeIndex() ? 'step' : null">{{ step }}</li>
      }
    </ol>
  `,
  styles: `
    :host {
      display: block;
      background: #fff;
    }
    :host-context(.ios) {
      border-bottom: 1px solid var(--zuv-line);
    }
    ol {
      display: flex;
      gap: 4px;
      margin: 0;
      padding: 8px;
      list-style: none;
    }
    li {
      flex: 1 1 auto;
      overflow: hidden;
      padding: 6px 8px;
      border-radius: 6px;
      font-size: 14px;
      font-weight: 600;
      line-height: 20px;
      text-align: center;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    li[aria-current] {
      background: var(--zuv-theme);
      color: #fff;
    }
  `,
})
export class BreadcrumbsHeaderComponent {
  readonly breadcrumbs = input<readonly string[]>([]);
  /** Counted from 0. */
  readonly activeIndex = input(NaN, { transform: numberAttribute });
}
