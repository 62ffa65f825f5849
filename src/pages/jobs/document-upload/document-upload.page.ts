/*
 * Collects a file, a name and a type, and uploads them as a document of a job or of one of its
 * lines. The types to choose from load by themselves when the page is created. The three entries
 * are signals from which isComplete is derived, and doUpload refuses to run without it. A success
 * empties the form for the next document while the page stays open; a failure keeps the entries.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, resource, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FileFieldComponent } from '../../../components/file-field/file-field.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { failureText } from '../../../services/organisation/changes';
import { JobRequests } from '../job-requests';

/** Adds documents to a job, or to one of its lines, one after another. */
@Component({
  selector: 'page-document-upload',
  imports: [
    FileFieldComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    LoadFailedComponent,
    PageButtonComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './document-upload.page.html',
})
export class JobDocumentUploadPage {
  readonly jobId = input.required<string>();
  readonly jobLineId = input<string>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(JobRequests);

  protected readonly keyboard = inject(SoftKeyboard);
  /**
   * Without params the loader runs on creation and not again by itself. If getTypes throws, the
   * resource goes into its error state instead of holding an empty list.
   */
  protected readonly types = resource({ loader: () => this.getTypes() });
  protected readonly file = signal<File | undefined>(undefined);
  protected readonly docName = signal('');
  protected readonly docType = signal('');
  /**
   * A name of nothing but spaces does not count, since it trims to an empty text. The trimming is
   * for this check; the request gets the name as typed.
   */
  protected readonly isComplete = computed(() => !!this.file() && !!this.docName().trim() && !!this.docType());

  constructor() {
    // A chosen type alone does not count as something to lose.
    askBeforeLosing(() => !!this.file() || !!this.docName());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Job Document Upload');
  }

  protected async doUpload(): Promise<void> {
    const file = this.file();
    // isComplete covers the file as well, but the separate check is what narrows the constant from
    // File or undefined to File for the request.
    if (!file || !this.isComplete()) return;
    try {
      await this.messages.whileLoading('Uploading document…', () =>
        this.requests.uploadJobDocument(this.jobId(), this.jobLineId(), this.docType(), this.docName(), file),
      );
    } catch (error) {
      const failed = 'An error occurred uploading the document. Please try again later.';
      await this.messages.alert({ subHeader: failureText(error, failed) });
      // Returns before the fields are emptied, so the user can try again without entering
      // everything anew.
      return;
    }
    // Empty fields make isComplete false, which keeps a second tap from sending the same document
    // again, and leave askBeforeLosing with nothing to ask about.
    this.file.set(undefined);
    this.docName.set('');
    this.docType.set('');
    void this.messages.toast({ message: 'Upload completed', buttons: ['Close'] });
  }

  /** Every document needs a type, so an empty list counts as a failure. */
  private async getTypes(): Promise<string[]> {
    const types = await this.requests.getJobDocumentPicklistValues();
    if (!types.length) throw new Error('There are no document types');
    return types;
  }
}
