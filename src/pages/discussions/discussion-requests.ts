/*
 * Reads discussions through POST requests and turns the replies into the objects of
 * `discussion.ts`. What the user adds goes through Changes or Uploads together with callbacks that
 * look up whether it has arrived, so that a request without a usable answer can be checked instead
 * of blindly repeated. Those checks compare the state before sending with the state afterwards, by
 * ids for new discussions and by counts for posts and attachments. After a change succeeds,
 * 'discussion:changed' is published, also from the `late` callbacks.
 */
import { Injectable, inject } from '@angular/core';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient, quoted } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { Uploads } from '../../services/organisation/send-file';
import type { UploadForm } from '../../services/organisation/send-file';
import { discussionAttachment, discussionPost, discussionsOf } from './discussion';
import type {
  Discussion,
  DiscussionAttachment,
  DiscussionDetailReply,
  DiscussionListReply,
  DiscussionPost,
} from './discussion';

export const DISCUSSIONS_PER_PAGE = 25;

export interface DiscussionDetail {
  discussionName?: string;
  posts: DiscussionPost[];
  attachments: DiscussionAttachment[];
}

/** How a request names the record that a new discussion is about. Replies use other names for the kinds. */
const relatedMembers = { job: 'jobId', quote: 'quoteId', salesOrder: 'orderId', webOrder: 'weborderId' };
/**
 * Follows the keys of the map above, so a kind added there is accepted here without a second edit.
 */
export type RelatedKind = keyof typeof relatedMembers;

/** Reads the discussions with the distributor, and sends what the user adds to them. */
@Injectable({ providedIn: 'root' })
export class DiscussionRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly uploads = inject(Uploads);

  /** One page, the last changed first. */
  async getDiscussions(pageNumber: number): Promise<Discussion[]> {
    const sorting = { sortBy: 'LastModifiedDate', sortDir: 'DESC' };
    const body = { pageNumber, pageSize: DISCUSSIONS_PER_PAGE, ...sorting };
    return discussionsOf(await this.post<DiscussionListReply>('/Mobile/DiscussionList', body));
  }

  async getDiscussionDetail(discussionId: string): Promise<DiscussionDetail> {
    const { name, postItems, postAttachments } = await this.post<DiscussionDetailReply>('/Mobile/Discussion', {
      discussionId,
    });
    // Needed to mark which posts are the user's own; the counting in `addDiscussionPost` depends
    // on that mark.
    const userId = this.generalData.getUser().Id;
    return {
      discussionName: name,
      posts: (postItems ?? []).map((record) => discussionPost(record, userId)),
      attachments: (postAttachments ?? []).map(discussionAttachment),
    };
  }

  /** Gives the new discussion's id. `form` is where its name was entered. */
  async createNewDiscussion(
    form: object,
    discussionName: string,
    relatedId?: string,
    relatedType?: RelatedKind,
  ): Promise<string> {
    // The kind picks the member's name: 'salesOrder' with id 'r' adds { orderId: 'r' }. Without a
    // kind nothing is added, and `relatedId` is ignored.
    const body = {
      discussionName,
      customerId: this.generalData.getContact().AccountId,
      websiteId: this.generalData.getWebsite().Id,
      ...(relatedType && { [relatedMembers[relatedType]]: relatedId }),
    };
    const id = await this.changes.create({
      about: 'new discussion',
      what: `the discussion “${discussionName}” was saved`,
      content: { ...body, discussionName: discussionName.trim() },
      // The ids that already bear this name, so that an older discussion of the same name is not
      // taken for the new one.
      before: () => this.findDiscussions(discussionName),
      send: () => this.post<string>('/Mobile/Discussion/New', body),
      // The ids come newest first. With ['old'] before and ['new', 'old'] now, this gives 'new';
      // if nothing was added it gives undefined.
      find: async (before) => (await this.findDiscussions(discussionName)).find((each) => !before.includes(each)),
      form,
      // Renames the discussion that was already made and hands back its id, because callers of
      // this method expect an id whichever way it ends.
      amend: async (made) => {
        await this.updateDiscussionName(made, discussionName.trim());
        return made;
      },
      // Unlike the ordinary end below, this one also tells the user, by the discussion's name.
      late: () => {
        this.tellChanged();
        void this.messages.savedLate(discussionName);
      },
    });
    // Reached only after a successful save: a failure above throws past it.
    this.tellChanged();
    return id;
  }

  async updateDiscussionName(discussionId: string, name: string): Promise<void> {
    // Setting a name twice does no harm, so no state from before is needed: the check just
    // compares the name now stored with the wanted one, blanks aside.
    await this.changes.set<unknown>({
      about: `name of discussion ${discussionId}`,
      content: name,
      send: () => this.post('/Mobile/Discussion/Name', { discussionId, name }),
      find: async () =>
        (await this.getDiscussionDetail(discussionId)).discussionName?.trim() === name.trim() || undefined,
      late: this.tellChanged,
    });
    this.tellChanged();
  }

  /** `posts` are the ones on screen: who sees the comment among them, and sends it, wants to say it again. */
  async addDiscussionPost(
    discussionId: string,
    comment: string,
    posts: readonly DiscussionPost[],
    late: () => unknown,
  ): Promise<void> {
    // Counts the user's own posts with the same text. Blanks at the ends are ignored, since the
    // stored comment may have lost them.
    const count = (all: readonly DiscussionPost[]) =>
      all.filter((post) => post.self && post.comment.trim() === comment.trim()).length;
    const countNow = async () => count((await this.getDiscussionDetail(discussionId)).posts);
    // The number of equal posts on screen is part of the content. A first "Thanks" is ['Thanks',
    // 0]; with that one on screen, a second is ['Thanks', 1] and so a different comment, while a
    // retry from an unchanged screen stays the same one.
    await this.changes.once<unknown, number>({
      about: `posts of discussion ${discussionId}`,
      what: 'your comment was sent',
      content: [comment.trim(), count(posts)],
      before: countNow,
      send: () => this.post('/Mobile/Discussion/Post/Add', { discussionId, comment }),
      // A count is compared because the same text may have been posted earlier: from 1 to 2 means
      // that this one arrived. Undefined stands for not found.
      find: async (before) => (await countNow()) > before || undefined,
      late: () => {
        late();
        this.tellChanged();
      },
    });
    this.tellChanged();
  }

  /**
   * Registers the attachment first and then lets Uploads send the file with the form from that
   * reply. An attachment counts as present only once it has a `filePath`, so the bare entry made
   * by the registration does not pass for an uploaded file.
   */
  async uploadDiscussionAttachment(discussionId: string, file: File, late: () => void): Promise<void> {
    const countNow = async () => {
      const { attachments } = await this.getDiscussionDetail(discussionId);
      return attachments.filter(({ fileName, filePath }) => fileName === file.name && filePath).length;
    };
    await this.uploads.send({
      to: discussionId,
      file,
      object: 'Discussion_Attachment__c',
      create: async () => {
        // Has to be taken before the attachment is added, as `isThere` looks for a higher count
        // than this one. Another file of the same name may already be there.
        const before = await countNow();
        const { discussionAttachmentId: id, ...form } = await this.post<
          UploadForm & { discussionAttachmentId: string }
        >('/Mobile/DiscussionAttachment/Add', { discussionId, attachmentName: file.name });
        return { id, form, isThere: async () => (await countNow()) > before };
      },
      late: () => {
        late();
        this.tellChanged();
      },
    });
    this.tellChanged();
  }

  /**
   * An arrow function in a field keeps its `this`, which lets `updateDiscussionName` pass it on
   * directly as `late`.
   */
  private readonly tellChanged = () => this.events.publish('discussion:changed');

  /** The ids of the user's latest discussions with this name: the organisation keeps no blanks around it. */
  private async findDiscussions(name: string): Promise<string[]> {
    // The query restricts by user and the name is compared here, trimmed on both sides. Only the
    // newest 200 saved discussions are looked at, and the order of the query is kept, on which
    // `createNewDiscussion` relies.
    const { records } = await this.backend.query<{ Id: string; Discussion_Name__c?: string }>(
      `SELECT Id, Discussion_Name__c FROM Discussion__c WHERE Is_Saved__c = TRUE` +
        ` AND CreatedById = ${quoted(this.generalData.getUser().Id)}` +
        ' ORDER BY CreatedDate DESC LIMIT 200',
    );
    return records.filter((each) => each.Discussion_Name__c?.trim() === name.trim()).map(({ Id }) => Id);
  }

  /**
   * Reads and changes alike go out as POST with their arguments in the body. `Reply` is the
   * caller's statement about the answer; nothing checks it at run time.
   */
  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}
