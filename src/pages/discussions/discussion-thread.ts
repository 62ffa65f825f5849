/*
 * Presents one discussion as a paged list with a single page, since one request brings all its
 * posts, and carries the attachments along with the rows.
 */
import { PagedList } from '../../components/long-list/paged-list';
import type { DiscussionAttachment, DiscussionPost } from './discussion';
import type { DiscussionRequests } from './discussion-requests';

/** The posts and attachments of one discussion, which its pages share. */
export class DiscussionThread extends PagedList<
  DiscussionPost,
  undefined,
  { attachments: readonly DiscussionAttachment[] }
> {
  constructor(
    readonly id: string,
    requests: DiscussionRequests,
    { isNew = false } = {},
  ) {
    super(async () => {
      const { posts, attachments } = await requests.getDiscussionDetail(id);
      return { rows: posts, attachments, isLast: true };
    }, undefined);
    // A new discussion has no posts yet, so an empty last page is taken in at once.
    if (isNew) this.takeIn({ rows: [], attachments: [], isLast: true });
  }
}
