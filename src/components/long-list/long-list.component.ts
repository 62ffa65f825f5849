import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  computed,
  contentChild,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular';
import { breakListIntoGroups } from '../../models/list-util';
import { LoadFailedComponent } from '../load-failed/load-failed.component';
import { ListEndComponent } from './list-end.component';
import { ListRowDirective } from './list-row.directive';
import type { PagedList } from './paged-list';
import { RowGroupComponent } from './row-group.component';

/** Even, for two columns. */
const GROUP_SIZE = 12;
const FIRST_ROWS = 24;
const ROWS_A_FRAME = 4;

/**
 * Rows of any number and height that scroll with their page. They are drawn as the user comes near them and then
 * stay, so that what is typed into a row is kept. With a `list` it also loads the next page in time and says when
 * the list is loading, empty or failed.
 */
@Component({
  selector: 'long-list',
  imports: [IonSpinner, ListEndComponent, LoadFailedComponent, RowGroupComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './long-list.component.html',
  styleUrl: './long-list.component.scss',
  host: { '[class.two-columns]': 'twoColumns()' },
})
export class LongListComponent<Row> {
  readonly list =
    input<Pick<PagedList<Row, unknown>, 'state' | 'failure' | 'filter' | 'isComplete' | 'asksAnew' | 'loadMore'>>();
  /** What the rows are, for the list's messages: "Credit Memos". */
  readonly things = input('Items');
  /** Said while they load, if not "Loading credit memos…". */
  readonly loading = input<string>();
  /** Said when there are none. */
  readonly nothing = input<string>();
  /** On a tablet. */
  readonly twoColumns = input(false, { transform: booleanAttribute });
  /** The text by which a page filters rows that are all loaded. When it changes, the list scrolls to its top. */
  readonly search = input<unknown>();

  protected readonly row = contentChild.required<ListRowDirective<Row>>(ListRowDirective);
  protected readonly rows = computed(() => this.row().listRowOf());
  /** How many rows are drawn. */
  private readonly drawn = linkedSignal<{ isEmpty: boolean; search: unknown }, number>({
    source: () => ({ isEmpty: !this.rows().length, search: this.search() }),
    computation: ({ isEmpty, search }, before) =>
      before?.source.isEmpty === isEmpty && before.source.search === search ? before.value : FIRST_ROWS,
  });
  protected readonly groups = linkedSignal<Row[][], Row[][]>({
    source: () => breakListIntoGroups(this.rows().slice(0, this.drawn()), GROUP_SIZE),
    // An unchanged group stays the same array, so that it is not rendered again.
    computation: (groups, before) =>
      groups.map((group, at) => {
        const old = before?.value[at];
        return old?.length === group.length && old.every((row, index) => row === group[index]) ? old : group;
      }),
  });
  protected readonly isAllDrawn = computed(() => this.drawn() >= this.rows().length);
  protected readonly lowerThings = computed(() => this.things().toLowerCase());
  protected readonly loadingText = computed(() => this.loading() ?? `Loading ${this.lowerThings()}…`);

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    let isNew = true; // and may stand anywhere on its page
    afterRenderEffect(() => {
      this.search();
      this.list()?.filter();
      if (!isNew) void element.closest('ion-content')?.scrollToTop(0);
      isNew = false;
    });
  }

  protected endIsNear(): void {
    if (!this.isAllDrawn()) this.drawn.update((rows) => rows + ROWS_A_FRAME);
    else void this.list()?.loadMore();
  }
}
