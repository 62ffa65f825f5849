import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { FilterHeaderComponent } from '../filter-header/filter-header.component';
import { HeaderNavComponent } from '../header-nav/header-nav.component';
import { HidesTopBandDirective } from '../hides-top-band.directive';
import { ScrollToTopDirective } from '../scroll-to-top/scroll-to-top.directive';

/**
 * All around the `<long-list>` of a page: the header with its search, the title, and the way to the filter. What is
 * marked with `above` stands before the title, or in its place.
 */
@Component({
  selector: 'list-page',
  imports: [FilterHeaderComponent, HeaderNavComponent, HidesTopBandDirective, IonContent, ScrollToTopDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav
      [showSearchIcon]="!hideSearch()"
      [hideLogo]="!!barText()"
      [hideCart]="!!barText()"
      [headerText]="barText()"
    />
    <ion-content hides-top-band scroll-to-top [class.wide]="wide()">
      <div><ng-content select="[above]" /></div>
      <filter-header
        class="top-band"
        [headerText]="headerText()"
        [caption]="caption()"
        [resultCount]="list().rows().length || list().isComplete() ? resultCount() : undefined"
        [filterCount]="list().filterCount()"
        (filterButtonClick)="filterButtonClick.emit()"
      />
      <ng-content />
    </ion-content>
  `,
  host: { style: 'display: contents' },
})
export class ListPageComponent {
  readonly headerText = input('');
  readonly caption = input<string>();
  readonly list = input.required<{ filterCount(): number; isComplete(): boolean; rows(): readonly unknown[] }>();
  /** Shown beside the title, once the list has loaded. */
  readonly resultCount = input<number>();
  readonly hideSearch = input(false, { transform: booleanAttribute });
  /** For a step of a flow: what the flow does, in place of the company and the cart. */
  readonly barText = input('');
  /** For a list in two columns. */
  readonly wide = input(false, { transform: booleanAttribute });
  readonly filterButtonClick = output<void>();
}
