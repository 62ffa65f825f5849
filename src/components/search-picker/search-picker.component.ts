import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  model,
  output,
  signal,
} from '@angular/core';
import { IonContent, IonFooter, IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
import { findRows } from '../../models/list-util';
import { injectPageStack } from '../../services/navigation/page-stack';
import { HeaderNavComponent } from '../header-nav/header-nav.component';
import { ListRowDirective } from '../long-list/list-row.directive';
import { LongListComponent } from '../long-list/long-list.component';
import type { PagedList } from '../long-list/paged-list';
import { PageButtonComponent } from '../page-button/page-button.component';
import { PageHeaderComponent } from '../page-header/page-header.component';
import { SearchFieldComponent } from '../search-field/search-field.component';

/**
 * A whole page in which the user searches a list and chooses a row, or with `ticked` several. It closes itself when
 * the user cancels.
 */
@Component({
  selector: 'search-picker',
  imports: [
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonToolbar,
    ListRowDirective,
    LongListComponent,
    NgTemplateOutlet,
    PageButtonComponent,
    PageHeaderComponent,
    SearchFieldComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './search-picker.component.html',
  styleUrl: './search-picker.component.scss',
})
export class SearchPickerComponent<Row> {
  readonly list = input.required<PagedList<Row>>();
  /** What the rows are, for the list's messages: "Accounts". */
  readonly things = input.required<string>();
  readonly placeholder = input('Search');
  /** What a row is found by. */
  readonly textsOf = input.required<(row: Row) => readonly (string | undefined)[]>();
  /** What it shows, if not all of these texts. */
  readonly labelOf = input<(row: Row) => string | undefined>();
  /** Offers "All" above the rows, whatever is searched for. */
  readonly offersAll = input(false);
  readonly all = output<void>();
  readonly chosen = output<Row>();

  /** For a choice of several: what is ticked, also while a search hides it. */
  readonly ticked = model<ReadonlySet<Row>>();
  readonly headerText = input('');
  readonly action = input('Done');
  /** For a page among others rather than over them: it has their header, and "Cancel" ends only the search. */
  readonly isStep = input(false, { transform: booleanAttribute });
  readonly done = output<void>();

  protected readonly search = signal('');
  protected readonly found = computed(() => findRows(this.list().rows(), this.search(), this.textsOf()));
  private readonly stack = injectPageStack();

  protected label(row: Row): string {
    return this.labelOf()?.(row) ?? this.textsOf()(row).filter(Boolean).join(' ');
  }

  protected tick(row: Row): void {
    this.ticked.update((ticked) => {
      const changed = new Set(ticked);
      if (!changed.delete(row)) changed.add(row);
      return changed;
    });
  }

  protected cancel(): void {
    void this.stack.goBack();
  }
}
