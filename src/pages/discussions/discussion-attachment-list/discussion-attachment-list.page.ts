/*
 * Lists the files of one discussion, opens them, and leads to the page that adds more. It keeps no
 * list of its own but derives the rows from the `DiscussionThread` it was given. The same object
 * goes on to the upload page, which reloads it after an upload; the rows here follow from that,
 * with no result passed back between the pages.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { PdfService } from '../../../services/device/pdf.service';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { DiscussionAttachment } from '../discussion';
import type { DiscussionThread } from '../discussion-thread';

/** The files that belong to a discussion. */
@Component({
  selector: 'page-discussion-attachment-list',
  imports: [
    DatePipe,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    ListRowDirective,
    LongListComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content scroll-to-top>
      <page-header headerText="Attachments" />
      <long-list [list]="thread()" things="Attachments" loading="Updating attachments…">
        <button type="button" class="row" *listRow="let attachment of attachments()" (click)="open(attachment)">
          <ion-icon class="leading" name="zuv-document" aria-hidden="true" />
          <span class="text">
            <strong>{{ attachment.fileName }}</strong>
            <span class="detail">{{ attachment.uploadedBy }}</span>
          </span>
          <span class="end detail">{{ attachment.uploadedDate | date: 'M/dd/yyyy' }}</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </ion-content>
    <ion-footer>
      <page-button label="Add an Attachment" (buttonClick)="goToAttachmentUploadPage()" />
    </ion-footer>
  `,
})
export class DiscussionAttachmentListPage {
  /**
   * Used twice by the template: whole, as the `list` behind `long-list`, and through `attachments`
   * for the rows. Both must come from the same thread.
   */
  readonly thread = input.required<DiscussionThread>();

  private readonly documents = inject(PdfService);
  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();

  /**
   * Empty as long as the thread has no reply, so the template needs no check of its own.
   */
  protected readonly attachments = computed(() => this.thread().reply()?.attachments ?? []);

  ionViewDidEnter(): void {
    // Ionic runs this on each entry, so coming back from the upload page counts as another view.
    this.events.publish('analytics:screenview', 'Discussion Attachment List');
  }

  protected open({ filePath, mimeType }: DiscussionAttachment): void {
    // The path says which file to open and the MIME type goes with it; the name shown in the row
    // is not passed on.
    this.documents.openAttachment(filePath, mimeType);
  }

  protected goToAttachmentUploadPage(): void {
    // Hands over the thread itself and not its id. With a second thread for the same discussion,
    // the upload page would reload that one and this list would keep its old rows.
    void this.stack.open('DiscussionAttachmentUploadPage', { thread: this.thread() });
  }
}
