/*
 * Turns backend records into the plain objects that the discussion pages work with.
 * `discussionsOf` joins the list with the related records by discussion id, while the functions
 * for posts and attachments each convert a single record. Absent lists and fields are allowed for
 * throughout, so a sparse reply still gives usable objects.
 */
import { DiscussionRelatedObjectType } from '../../models/discussion-related-object-type';
import type { SObject } from '../../models/general-data';
import { lookUp } from '../../models/look-up';
import { read } from '../../models/record-reader';

/** One discussion as the list shows it. */
export interface Discussion {
  id: string;
  discussionName?: string;
  /** Who started it. */
  originator?: string;
  /**
   * Undefined when the record holds null or no value, which is not the same as false.
   */
  active?: boolean;
  createdDate?: Date;
  lastUpdated?: Date;
  /** The job, quote or order that it is about, if any. */
  relatedObjectId?: string;
  relatedObjectName?: string;
  /**
   * Undefined also for a kind that the lookup does not know; id and name are still filled then.
   */
  relatedObjectType?: DiscussionRelatedObjectType;
}

export interface DiscussionListReply {
  discussions?: SObject[];
  /** By the discussion's id. */
  relatedObjects?: Record<string, SObject[]>;
}

export function discussionsOf({ discussions, relatedObjects }: DiscussionListReply): Discussion[] {
  return (discussions ?? []).map((record) => {
    const { text, date } = read(record);
    const id = record['Id'] as string;
    // The last related record wins. With none, or an empty list, all three related fields end up
    // undefined.
    const related = read(relatedObjects?.[id]?.at(-1));
    return {
      id,
      discussionName: text('Discussion_Name__c'),
      originator: text('Originator__c'),
      active: (record['Active__c'] ?? undefined) as boolean | undefined,
      createdDate: date('CreatedDate'),
      lastUpdated: date('LastModifiedDate'),
      relatedObjectId: related.text('relatedId'),
      relatedObjectName: related.text('name'),
      relatedObjectType: lookUp(DiscussionRelatedObjectType, related.text('type')),
    };
  });
}

/**
 * Taken from what the functions return, so a change to their result changes these types too.
 */
export type DiscussionPost = ReturnType<typeof discussionPost>;
export type DiscussionAttachment = ReturnType<typeof discussionAttachment>;

export interface DiscussionDetailReply {
  name?: string;
  postItems?: SObject[];
  postAttachments?: SObject[];
}

/**
 * A post without `userIds` counts as another's. An absent comment becomes an empty string, so
 * callers can trim it without a check.
 */
export function discussionPost(record: SObject, userId: string) {
  const { text, date } = read(record);
  return {
    name: text('name'),
    comment: text('comment') ?? '',
    postDate: date('postDate'),
    /** Written by the signed-in user. */
    self: ((record['userIds'] ?? []) as string[]).includes(userId),
  };
}

/**
 * An absent path becomes an empty string, which the upload check in `DiscussionRequests` treats as
 * no file yet.
 */
export function discussionAttachment(record: SObject) {
  const { text, date } = read(record);
  return {
    fileName: text('fileName'),
    filePath: text('filePath') ?? '',
    uploadedBy: text('uploadedBy'),
    uploadedDate: date('uploadedDate'),
    mimeType: text('mimeType'),
  };
}
