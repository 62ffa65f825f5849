/*
 * Supplies the labels, sort fields and types that turn the shared filter for job papers into the
 * one for documents, starting from the filter that the list has now.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { documentSortFields } from '../job-filters';
import type { JobDocumentFilter } from '../job-filters';
import { JobPaperFilterComponent } from '../job-paper-filter.component';

/** Which documents of a job the list shows, and in what order. */
@Component({
  selector: 'page-document-list-filter',
  imports: [JobPaperFilterComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <job-paper-filter
      headerText="Filter Documents"
      nameLabel="Doc Name"
      typeLabel="Doc Type"
      [sortFields]="sortFields"
      [types]="types()"
      [currentFilter]="currentFilter()"
    />
  `,
})
export class DocumentListFilterPage {
  /**
   * Serves the type checker alone: declare emits no field, so reading it at run time gives
   * undefined.
   */
  declare readonly closesWith: FilterAnswer<JobDocumentFilter>;
  readonly currentFilter = input.required<JobDocumentFilter>();
  /** The types that the list holds. */
  readonly types = input.required<readonly string[]>();

  protected readonly sortFields = documentSortFields;
}
