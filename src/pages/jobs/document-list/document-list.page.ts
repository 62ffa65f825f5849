/*
 * Shows the documents of a job, narrowed to one of its lines if a line id is given, and opens a
 * tapped one through the PDF service. The filtered list holds the filter and fetches through load,
 * which also remembers the document types for the filter modal. The modal's answer goes back to
 * the list. An event announces added documents, so whoever adds one needs no reference to this
 * page.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonFooter, IonIcon } from '@ionic/angular';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PdfService } from '../../../services/device/pdf.service';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { JobDocumentFilter } from '../job-filters';
import { JobRequests } from '../job-requests';

/** The documents of a job, or of one of its lines. */
@Component({
  selector: 'page-document-list',
  imports: [DatePipe, IonFooter, IonIcon, ListPageComponent, ListRowDirective, LongListComponent, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      [headerText]="jobNumber() ? 'Docs (Job ' + jobNumber() + ')' : 'Docs'"
      [list]="documents"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list [list]="documents" things="Documents">
        <button type="button" class="row" *listRow="let document of documents.rows()" (click)="open(document.fileUrl)">
          <span class="text">
            <strong>{{ document.name }}</strong>
            <span class="detail">{{ document.type }}</span>
          </span>
          <span class="end">{{ document.createDate | date: 'M/dd/yyyy' }}</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
    <ion-footer><page-button label="Add a Document" (buttonClick)="addDocument()" /></ion-footer>
  `,
})
export class DocumentListPage implements OnInit {
  readonly jobId = input.required<string>();
  readonly jobLineId = input<string>();
  readonly jobNumber = input<string>();

  private readonly events = injectEvents();
  private readonly pdf = inject(PdfService);
  private readonly requests = inject(JobRequests);
  private readonly stack = injectPageStack();

  /**
   * The first argument is ignored, as the request takes the filter but no page. Unless the user
   * chooses otherwise, the newest documents are asked for first.
   */
  protected readonly documents = new FilteredList((_, filter: JobDocumentFilter) => this.load(filter), {
    none: { sortBy: 'createDate', sortDirection: 'DESC' },
    clearsSorting: true,
  });
  /** The types to filter by. Kept when a filter finds nothing, since that reply has none. */
  private types: string[] = [];

  ngOnInit(): void {
    // Has to wait for ngOnInit, because load reads the required jobId, which has no value in the
    // constructor.
    void this.documents.begin();
    // The handler looks at no id, so a document added to another job reloads this list, too.
    this.events.on('jobDocument:added', () => void this.documents.reload());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Document List');
  }

  protected async openFilterModal(): Promise<void> {
    const currentFilter = this.documents.filter();
    // The answer is passed on unread, even if the modal closed without one; telling the cases
    // apart is left to the list. The modal gets the types known at this moment.
    await this.documents.apply(
      await this.stack.openModal('DocumentListFilterPage', { currentFilter, types: this.types }),
    );
  }

  protected open(fileUrl: string | undefined): void {
    // A document without a URL keeps its row, but a tap on it does nothing.
    if (fileUrl) this.pdf.openJobDocument(fileUrl);
  }

  protected addDocument(): void {
    // For a job's own documents jobLineId is undefined here as it is in load, so the upload is
    // aimed at the same place that this list reads from.
    void this.stack.open('JobDocumentUploadPage', { jobId: this.jobId(), jobLineId: this.jobLineId() });
  }

  private async load(filter: JobDocumentFilter) {
    const reply = await this.requests.getJobDocuments(this.jobId(), this.jobLineId(), filter);
    // Types replace the earlier ones and are not merged: after ['A', 'B'], a reply with ['B']
    // leaves ['B'], and a following empty one still leaves ['B'].
    if (reply.types.length) this.types = reply.types;
    return reply;
  }
}
