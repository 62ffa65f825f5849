/*
 * Connects a search function given by the parent page to the search picker. The results are loaded
 * once the inputs are set, the picker writes the ticks into a shared signal, and its `done` event
 * sends the ticked results to the parent.
 */
import { ChangeDetectionStrategy, Component, input, output, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { wholeList } from '../../../components/long-list/paged-list';
import { SearchPickerComponent } from '../../../components/search-picker/search-picker.component';
import type { AccessSearchResult } from '../user-requests';

/** A page on which accounts or lists are searched and ticked for a limited user. */
@Component({
  selector: 'user-access-search',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <search-picker
      isStep
      headerText="Add {{ things() }} for this User"
      action="Add Selected {{ things() }}"
      [things]="things()"
      [placeholder]="placeholder()"
      [list]="results"
      [textsOf]="textsOf"
      [(ticked)]="ticked"
      (done)="addSelected()"
    />
  `,
  host: { style: 'display: contents' },
})
export class UserAccessSearchComponent implements OnInit {
  readonly things = input.required<string>();
  readonly placeholder = input.required<string>();
  readonly search = input.required<() => Promise<AccessSearchResult[]>>();
  readonly added = output<AccessSearchResult[]>();

  /**
   * Holds the result objects themselves, not their identifiers, so a tick counts only for the very
   * object in the loaded rows.
   */
  protected readonly ticked = signal<ReadonlySet<AccessSearchResult>>(new Set());
  /**
   * The first call reads the input, the second runs the function found in it.
   */
  protected readonly results = wholeList(() => this.search()());

  /**
   * Loading can't start in the constructor: reading the required input `search` there would throw.
   */
  ngOnInit(): void {
    void this.results.start();
  }

  protected textsOf = ({ text }: AccessSearchResult) => [text];

  /**
   * Filters the rows instead of spreading the set, so the results are emitted in list order, not
   * in the order of ticking.
   */
  protected addSelected(): void {
    this.added.emit(this.results.rows().filter((result) => this.ticked().has(result)));
  }
}
