import { ChangeDetectionStrategy, Component, input, numberAttribute } from '@angular/core';

/** The steps of a flow, with the one where the user stands. They only show the way: none can be tapped. */
@Component({
  selector: 'breadcrumbs-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ol>
      @for (step of breadcrumbs(); track $index) {
        <li [class.done]="$index < activeIndex()" [attr.aria-current]="$index === activeIndex() ? 'step' : null">
          {{ step }}
        </li>
      }
    </ol>
  `,
  styles: `
    :host {
      display: block;
      border-bottom: 1px solid var(--zuv-line);
      background: #fff;
    }
    ol {
      display: flex;
      max-width: 560px;
      margin: 0 auto;
      padding: 10px 8px 8px;
      list-style: none;
      counter-reset: step;
    }
    li {
      --before: var(--zuv-line);
      --after: var(--zuv-line);
      position: relative;
      flex: 1;
      padding: 0 4px;
      color: var(--zuv-muted);
      font-size: 12px;
      line-height: 16px;
      text-align: center;
      counter-increment: step;
    }
    @container app (width < 19lh) {
      li {
        font-size: 10px;
      }
    }
    li::before {
      content: counter(step);
      display: block;
      position: relative;
      z-index: 1;
      box-sizing: border-box;
      width: calc(1lh + 2px);
      margin: 0 auto 4px;
      border: 1px solid var(--zuv-muted);
      border-radius: 50%;
      background: #fff;
      font-weight: 600;
      line-height: 20px;
    }
    /* The way from the step before, and on to the next: in large text their names need more room than others. */
    li::after {
      content: '';
      position: absolute;
      inset: 0.625lh 0 auto;
      height: 2px;
      background: linear-gradient(to right, var(--before) 50%, var(--after) 50%);
    }
    li.done::before,
    li[aria-current]::before {
      border-color: var(--zuv-theme);
      color: var(--zuv-theme);
    }
    li.done::before {
      content: '\\2713' / '';
    }
    li.done {
      --after: var(--zuv-theme);
    }
    li.done + li {
      --before: var(--zuv-theme);
    }
    li:first-child {
      --before: transparent;
    }
    li:last-child {
      --after: transparent;
    }
    li[aria-current] {
      color: var(--zuv-text);
      font-weight: 600;
    }
    li[aria-current]::before {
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
