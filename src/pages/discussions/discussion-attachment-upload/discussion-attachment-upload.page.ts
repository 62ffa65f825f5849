/*
 * Uploads one chosen file at a time to a discussion. The `file` signal ties the page together: the
 * file field fills it, the button is enabled by it, and the question before leaving depends on it.
 * A successful upload empties it and reloads the thread, which other pages share, and the page
 * stays open for the next file. After a failure the file remains chosen for another try.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FileFieldComponent } from '../../../components/file-field/file-field.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { failureText } from '../../../services/organisation/changes';
import { DiscussionRequests } from '../discussion-requests';
import type { DiscussionThread } from '../discussion-thread';

/** Adds files to a discussion, one after the other. */
@Component({
  selector: 'page-discussion-attachment-upload',
  imports: [FileFieldComponent, HeaderNavComponent, IonContent, IonFooter, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Attachment Upload" />
    <ion-content>
      <file-field [megabytes]="5" [(file)]="file" />
    </ion-content>
    <ion-footer>
      <page-button label="Upload Attachment" [disabled]="!file()" (buttonClick)="uploadAttachment()" />
    </ion-footer>
  `,
})
export class DiscussionAttachmentUploadPage {
  readonly thread = input.required<DiscussionThread>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(DiscussionRequests);

  protected readonly file = signal<File | undefined>(undefined);

  constructor() {
    // Passed as a function, so that the answer comes from the file chosen at that time, not from
    // the empty start.
    askBeforeLosing(() => !!this.file());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Discussion Attachment Upload');
  }

  protected async uploadAttachment(): Promise<void> {
    const file = this.file();
    if (!file) return;
    // Read once, so that the upload and the reload concern the same thread even if the input
    // changes meanwhile.
    const thread = this.thread();
    // Called below after success and also handed to the request, which may call it too. It
    // therefore has to bear a second run, which finds the file gone and just reloads again.
    const takeIn = () => {
      // The user may have picked another file during the upload; that one must stay.
      if (this.file() === file) this.file.set(undefined);
      // Not awaited, so the toast doesn't wait for the reload.
      void thread.reload();
    };
    try {
      await this.messages.whileLoading('Uploading attachment…', () =>
        this.requests.uploadDiscussionAttachment(thread.id, file, takeIn),
      );
    } catch (error) {
      const failed = 'An error occurred uploading the attachment. Please try again later.';
      await this.messages.alert({ message: failureText(error, failed) });
      // Skips `takeIn`, which would drop the file that the user may want to send again.
      return;
    }
    takeIn();
    await this.messages.toast({ message: 'Upload completed', buttons: ['Close'] });
  }
}
