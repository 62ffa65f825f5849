import { Injectable, inject } from '@angular/core';
import { BackendClient, quoted } from '../../services/backend-client';
import { EventBus } from '../../services/events';
import { GeneralDataService } from '../../services/general-data.service';
import { CreatesOnce, orFindOut } from '../../services/lost-reply';
import { sendFile } from '../../services/send-file';
import type { UploadForm } from '../../services/send-file';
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
export type RelatedKind = keyof typeof relatedMembers;

/** Reads the discussions with the distributor, and sends what the user adds to them. */
@Injectable({ providedIn: 'root' })
export class DiscussionRequests {
  private readonly backend = inject(BackendClient);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly newDiscussions = new CreatesOnce<string>();
  private readonly newPosts = new CreatesOnce<DiscussionPost>();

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
    const userId = this.generalData.getUser().Id;
    return {
      discussionName: name,
      posts: (postItems ?? []).map((record) => discussionPost(record, userId)),
      attachments: (postAttachments ?? []).map(discussionAttachment),
    };
  }

  /** Gives the new discussion's id. */
  async createNewDiscussion(discussionName: string, relatedId?: string, relatedType?: RelatedKind): Promise<string> {
    const body = {
      discussionName,
      customerId: this.generalData.getContact().AccountId,
      websiteId: this.generalData.getWebsite().Id,
      ...(relatedType && { [relatedMembers[relatedType]]: relatedId }),
    };
    const id = await this.newDiscussions.create({
      what: JSON.stringify(body),
      find: () => this.findDiscussions(discussionName),
      create: () => this.post('/Mobile/Discussion/New', body),
    });
    this.events.publish('discussion:changed');
    return id;
  }

  async updateDiscussionName(discussionId: string, name: string): Promise<void> {
    await orFindOut<unknown>(
      () => this.post('/Mobile/Discussion/Name', { discussionId, name }),
      async () => (await this.getDiscussionDetail(discussionId)).discussionName === name || undefined,
    );
    this.events.publish('discussion:changed');
  }

  /** `posts` are the ones on screen; they help to find the new post if the reply is lost. */
  async addDiscussionPost(discussionId: string, comment: string, posts: readonly DiscussionPost[]): Promise<void> {
    const same = (all: readonly DiscussionPost[]) => all.filter((post) => post.self && post.comment === comment);
    await this.newPosts.create({
      what: `${discussionId} ${comment}`,
      known: same(posts),
      find: async () => same((await this.getDiscussionDetail(discussionId)).posts),
      create: () => this.post('/Mobile/Discussion/Post/Add', { discussionId, comment }),
    });
    this.events.publish('discussion:changed');
  }

  /** Creates the attachment's record, then sends the file. If that fails, the record is deleted. */
  async uploadDiscussionAttachment(discussionId: string, file: File): Promise<void> {
    const form = await this.post<UploadForm & { discussionAttachmentId: string }>('/Mobile/DiscussionAttachment/Add', {
      discussionId,
      attachmentName: file.name,
    });
    try {
      await sendFile(form, file);
    } catch (error) {
      await this.backend.remove('Discussion_Attachment__c', form.discussionAttachmentId).catch(() => undefined);
      throw error;
    }
    this.events.publish('discussion:changed');
  }

  /** The ids of the company's discussions with this name, the oldest first. */
  private async findDiscussions(name: string): Promise<string[]> {
    const { records } = await this.backend.query<{ Id: string }>(
      `SELECT Id FROM Discussion__c WHERE Is_Saved__c = TRUE` +
        ` AND Customer__c = ${quoted(this.generalData.getContact().AccountId)}` +
        ` AND Discussion_Name__c = ${quoted(name)} ORDER BY CreatedDate`,
    );
    return records.map(({ Id }) => Id);
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}
