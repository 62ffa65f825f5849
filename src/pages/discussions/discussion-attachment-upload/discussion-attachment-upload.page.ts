import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { DiscussionRequests } from '../discussion-requests';
import type { DiscussionThread } from '../discussion-thread';

/** In bytes; a file must be smaller. */
const SIZE_LIMIT = 5 * 2 ** 20;

/** Adds files to a discussion, one after the other. */
@Component({
  selector: 'page-discussion-attachment-upload',
  imports: [HeaderNavComponent, IonContent, IonIcon, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Attachment Upload" />
    <ion-content>
      <label [class.chosen]="file()">
        <input #chooser type="file" class="for-screen-reader" (change)="fileChange(chooser)" />
        <ion-icon [name]="file() ? 'zuv-check' : 'zuv-document'" aria-hidden="true" />
        <span>{{ file()?.name ?? 'Choose a file' }}</span>
      </label>
      <page-button label="Upload Attachment" [disabled]="!file()" (buttonClick)="uploadAttachment()" />
    </ion-content>
  `,
  styleUrl: './discussion-attachment-upload.page.scss',
})
export class DiscussionAttachmentUploadPage {
  readonly thread = input.required<DiscussionThread>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(DiscussionRequests);

  protected readonly file = signal<File | undefined>(undefined);

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Discussion Attachment Upload');
  }

  protected async fileChange(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    chooser.value = ''; // so that the same file can be chosen again
    if (!file) return;
    if (file.size < SIZE_LIMIT) this.file.set(file);
    else await this.messages.alert({ message: 'Please keep upload file size less than 5 MB.' });
  }

  protected async uploadAttachment(): Promise<void> {
    const file = this.file();
    if (!file) return;
    const thread = this.thread();
    this.file.set(undefined);
    try {
      await this.messages.whileLoading('Uploading attachment…', () =>
        this.requests.uploadDiscussionAttachment(thread.id, file),
      );
    } catch {
      void thread.reload(); // the file may have arrived all the same
      const message = 'An error occurred uploading the attachment. Please try again later.';
      await this.messages.alert({ message });
      return;
    }
    void thread.reload();
    await this.messages.toast({ message: 'Upload completed', buttons: ['Close'] });
  }
}
