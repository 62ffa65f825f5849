/*
 * Shows one discussion with its posts, and lets the user name it, comment on it and go to its
 * files. The `thread` signal tells the two modes apart: `ngOnInit` creates it for a given
 * `discussion`, otherwise it stays undefined until the first save has created one. Later saves
 * then rename instead of creating. Once posts are loaded or a comment is added, the page scrolls
 * to the end, and it hands its thread on to the attachment page so that both work on the same
 * data.
 */
import { DatePipe, NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter, IonIcon, IonSpinner } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { notBlank, withText } from '../../../components/checked-form/checks';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { DeviceUtil } from '../../../services/device-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import type { Discussion } from '../discussion';
import { DiscussionRequests } from '../discussion-requests';
import type { RelatedKind } from '../discussion-requests';
import { DiscussionThread } from '../discussion-thread';

/** One discussion. A new one first asks for its name, and shows the rest once that is saved. */
@Component({
  selector: 'page-discussion-detail',
  imports: [
    ActionListItemComponent,
    CheckedFormDirective,
    DatePipe,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    IonSpinner,
    LoadFailedComponent,
    NgTemplateOutlet,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './discussion-detail.page.html',
  styleUrl: './discussion-detail.page.scss',
})
export class DiscussionDetailPage implements OnInit {
  readonly discussion = input<Discussion>();
  /** Set by callers that start a discussion, but not needed: without a `discussion` it is always a new one. */
  readonly new = input<boolean>();
  /** The record that a new discussion is about, and its kind. */
  readonly relatedObjectId = input<string>();
  /**
   * Read only when a new discussion is created, like the id above; for an existing one both are
   * without effect.
   */
  readonly relatedObjectType = input<RelatedKind>();

  private readonly events = inject(EventBus);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly requests = inject(DiscussionRequests);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly isTablet = inject(DeviceUtil).isTablet();
  protected readonly form = new FormGroup({
    discussionName: new FormControl('', {
      nonNullable: true,
      validators: withText(notBlank, 'Please enter a name.'),
    }),
  });
  /** None while the discussion is new. */
  protected readonly thread = signal<DiscussionThread | undefined>(undefined);
  protected readonly newPostContent = signal('');
  /**
   * Read as an element and not as the component, because `showNewestPost` calls `getScrollElement`
   * on the native `ion-content`.
   */
  private readonly content = viewChild.required(IonContent, { read: ElementRef<HTMLIonContentElement> });
  /**
   * May be absent, as the list need not be rendered, so whoever reads it has to allow for
   * undefined.
   */
  private readonly postList = viewChild<ElementRef<HTMLElement>>('posts');

  // What the user can do

  protected async saveDiscussion(): Promise<void> {
    const name = this.form.getRawValue().discussionName;
    const thread = this.thread();
    try {
      await this.messages.whileLoading('Saving discussion…', async () => {
        // Whether there is a thread decides between renaming and creating, so a second save after
        // a successful first one doesn't create another discussion.
        if (thread) await this.requests.updateDiscussionName(thread.id, name.trim());
        else await this.createDiscussion(name);
      });
      // Only after success: a name that could not be saved still counts as changed.
      this.form.markAsPristine();
    } catch (error) {
      const failed = 'There was an error saving the discussion. Try again later.';
      await this.messages.alert({ message: failureText(error, failed) });
    }
  }

  protected async submitNewPost(thread: DiscussionThread): Promise<void> {
    const comment = this.newPostContent();
    // Runs below after success and is also handed to the request, which may call it as well, so it
    // must do no harm when repeated.
    const done = async () => {
      // Clears only what was sent. If 'Thanks' was sent and the box now reads 'Thanks again', the
      // new text stays.
      if (this.newPostContent() === comment) this.newPostContent.set('');
      await thread.reload();
    };
    try {
      await this.messages.whileLoading('Adding comment…', async () => {
        await this.requests.addDiscussionPost(thread.id, comment, thread.rows(), done);
        // Awaited behind the loading message, so the reload is over before the page scrolls to the
        // new comment.
        await done();
      });
    } catch (error) {
      const failed = 'There was an error adding your comment. Please try again later.';
      await this.messages.alert({ message: failureText(error, failed) });
      // The comment stays in the box for another try, and the posts don't scroll.
      return;
    }
    this.showNewestPost();
  }

  protected viewAttachedDocuments(thread: DiscussionThread): void {
    void this.stack.open('DiscussionAttachmentListPage', { thread });
  }

  // How it loads

  ngOnInit(): void {
    const discussion = this.discussion();
    // A new discussion has nothing to load: the form stays empty and `thread` undefined.
    if (!discussion) return;
    // Setting a value from code leaves the form pristine, so the loaded name doesn't count as a
    // change by the user.
    this.form.setValue({ discussionName: discussion.discussionName ?? '' });
    const thread = new DiscussionThread(discussion.id, this.requests);
    // Set before loading starts, so the template can already follow the thread while it loads.
    this.thread.set(thread);
    void this.load(thread);
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Discussion Detail Page');
  }

  private async createDiscussion(name: string): Promise<void> {
    const [related, kind] = [this.relatedObjectId(), this.relatedObjectType()];
    // If this fails, `thread` stays undefined and the next save tries to create the discussion
    // again.
    const id = await this.requests.createNewDiscussion(this.form, name, related, kind);
    // No `load` follows, unlike in `ngOnInit`; the thread is told instead that it is new.
    this.thread.set(new DiscussionThread(id, this.requests, { isNew: true }));
  }

  protected async load(thread: DiscussionThread): Promise<void> {
    // Has to finish first: scrolling before the posts are there would stop at the old end.
    await thread.reload();
    this.showNewestPost();
  }

  private showNewestPost(): void {
    const scroll = async () => {
      const posts = this.postList()?.nativeElement;
      // On a tablet the list of posts scrolls by itself; elsewhere the whole `ion-content` does,
      // and it gives out its inner scroller only through a promise.
      const scroller = this.isTablet ? posts : await this.content().nativeElement.getScrollElement();
      // The browser limits the position to the greatest possible one: 1200 px of posts in a 500 px
      // window stop at 700.
      scroller?.scrollTo({ top: scroller.scrollHeight });
    };
    // New posts are in the signals before they are in the page, so the height is right only after
    // the next render. The injector is passed because this runs outside an injection context.
    afterNextRender(() => void scroll(), { injector: this.injector });
  }
}
