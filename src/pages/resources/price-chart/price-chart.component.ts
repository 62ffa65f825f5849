import { ChangeDetectionStrategy, Component, computed, input, linkedSignal } from '@angular/core';

export interface PriceChart {
  label: string;
  /** Null if the image is not on the device, undefined until that is known. */
  url: string | null | undefined;
}

/** Price charts to choose from, the first one shown. */
@Component({
  selector: 'price-chart',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="segment" role="group" [attr.aria-label]="name()">
      @for (chart of charts(); track chart.label) {
        <button type="button" [attr.aria-pressed]="chart.label === segment()" (click)="segment.set(chart.label)">
          {{ chart.label }}
        </button>
      }
    </div>
    @if (url(); as url) {
      <img [src]="url" [alt]="name() + ' ' + segment()" (error)="unreadable.set(true)" />
    } @else if (url() === null) {
      <p class="notice">Data Not Available</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .segment {
      display: flex;
      gap: 2px;
      padding: 2px;
      border-radius: 10px;
      background: #e6eaee;
    }
    button {
      flex: 1;
      min-height: 44px;
      padding: 0 4px;
      border: 0;
      border-radius: 8px;
      background: none;
      font-size: 14px;
      font-weight: 600;
    }
    button[aria-pressed='true'] {
      background: #fff;
      box-shadow: 0 1px 3px rgb(0 0 0 / 20%);
      color: var(--zuv-theme-darkest);
    }
    img {
      display: block;
      width: 100%;
      margin-top: 12px;
    }
  `,
})
export class PriceChartComponent {
  /** What the prices are of, for those who can't see the image. */
  readonly name = input('Price');
  readonly charts = input.required<PriceChart[]>();

  protected readonly segment = linkedSignal<string[], string>({
    source: () => this.charts().map(({ label }) => label),
    computation: (labels, previous) => (previous ? previous.value : labels[0]),
  });
  private readonly chosen = computed(() => this.charts().find(({ label }) => label === this.segment())?.url);
  protected readonly unreadable = linkedSignal({ source: this.chosen, computation: () => false });
  protected readonly url = computed(() => (this.unreadable() ? null : this.chosen()));
}
