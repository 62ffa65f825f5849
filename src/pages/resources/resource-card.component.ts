import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** A card under a picture that carries its title. */
@Component({
  selector: 'resource-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header [style.background-image]="'url(assets/imgs/' + picture() + ')'">
      <h2>{{ heading() }}</h2>
      <ng-content select="[info]" />
    </header>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    header {
      display: flex;
      align-items: center;
      min-height: 84px;
      padding: 8px 0 8px 16px;
      background: #1b3245 right center / cover;
      color: #fff;
    }
    h2 {
      margin: 0;
      font-size: 20px;
      font-weight: 700;
      line-height: 1.2;
      white-space: pre-line;
    }
    /* There a large title takes the picture's place. */
    @container app (width < 28lh) {
      header {
        background-size: 0;
      }
    }
  `,
  host: { class: 'card' },
})
export class ResourceCardComponent {
  /** A line break in it is kept. */
  readonly heading = input.required<string>();
  readonly picture = input.required<string>();
}
