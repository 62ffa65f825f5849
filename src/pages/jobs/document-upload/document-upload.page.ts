import { ChangeDetectionStrategy, Component, computed, inject, input, resource, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { FileFieldComponent } from '../../../components/file-field/file-field.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EventBus } from '../../../services/events';
import { isReplyLost } from '../../../services/lost-reply';
import { Messages } from '../../../services/messages';
import { sendFile } from '../../../services/send-file';
import { SoftKeyboard } from '../../../services/soft-keyboard';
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
  protected readonly types = resource({ loader: () => this.getTypes() });
  protected readonly file = signal<File | undefined>(undefined);
  protected readonly docName = signal('');
  protected readonly docType = signal('');
  protected readonly isComplete = computed(() => !!this.file() && !!this.docName().trim() && !!this.docType());

  /** The id of a document whose upload failed. */
  private unfinished?: string;

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Job Document Upload');
  }

  protected async doUpload(): Promise<void> {
    const file = this.file();
    if (!file || !this.isComplete()) return;
    try {
      await this.messages.whileLoading('Uploading document…', () => this.upload(file));
    } catch {
      const subHeader = 'An error occurred uploading the document. Please try again later.';
      await this.messages.alert({ subHeader });
      return;
    }
    this.file.set(undefined);
    this.docName.set('');
    this.docType.set('');
    void this.messages.toast({ message: 'Upload completed', buttons: ['Close'] });
    this.events.publish('jobDocument:added');
  }

  /** Every document needs a type, so an empty list counts as a failure. */
  private async getTypes(): Promise<string[]> {
    const types = await this.requests.getJobDocumentPicklistValues();
    if (!types.length) throw new Error('There are no document types');
    return types;
  }

  private async upload(file: File): Promise<void> {
    await this.discard();
    const { jobDocumentId, ...form } = await this.requests.createJobDocument(
      this.jobId(),
      this.jobLineId(),
      this.docType(),
      this.docName(),
      file,
    );
    this.unfinished = jobDocumentId;
    try {
      await sendFile(form, file);
      this.unfinished = undefined;
    } catch (error) {
      await this.discard().catch(() => undefined);
      throw error;
    }
  }

  /** Deletes the document of a failed upload. Its file may have arrived, and another try would add a second one. */
  private async discard(): Promise<void> {
    if (!this.unfinished) return;
    await this.requests.deleteJobDocument(this.unfinished).catch((error) => {
      if (isReplyLost(error)) throw error;
    });
    this.unfinished = undefined;
  }
}
