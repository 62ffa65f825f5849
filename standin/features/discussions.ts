/*
 * Lets customers list, open, start and rename discussions with the branch, and add posts and files
 * to them. Requests about an existing discussion go through discussionOfCompany, which checks that
 * it belongs to the caller's company and hands the handler the row itself. Posts and attachments
 * are rows of their own that point at the discussion, and adding to it also updates the
 * discussion, because the list is sorted by last change. An attachment starts as a row without a
 * file and is shown only once the upload has filled it in.
 */
import type { FastifyInstance } from 'fastify';
import { demand, number, oneOf, optional, own, record, text } from '../checks';
import { Refusal } from '../errors';
import type { Check, Org } from '../org';
import type { AnyRow, Row } from '../store';
import { offerUpload } from '../uploads';

export { seedDiscussions as seedLast } from '../seed/discussions';

declare module '../records' {
  interface Records {
    Discussion__c: {
      Discussion_Name__c: string;
      /** The company that the distributor talks with. */
      Customer__c: string;
      CreatedById: string | null;
      /**
       * The name of the user as it was when the discussion was started, stored as text.
       */
      Originator__c: string | null;
      Active__c: boolean;
      /**
       * A discussion where this is false does not appear in the list.
       */
      Is_Saved__c: boolean;
      /** The job, quote or order that it is about. */
      Related_Record__c: string | null;
    };
    /** Written by a user, or without one by somebody in the branch. */
    Discussion_Post__c: { Discussion__c: string; Name: string; Comment__c: string; User__c: string | null };
    /** Its file is missing until it has arrived. */
    Discussion_Attachment__c: {
      Discussion__c: string;
      Uploaded_By__c: string;
      User__c: string | null;
      Attachment__c: string | null;
    };
  }
}

/** How replies name a related record's kind, and what the record is called. */
const relatedKinds: Record<string, [type: string, name: (row: AnyRow) => unknown]> = {
  Job__c: ['job', (job) => job['Job_Name__c'] ?? job['ZUV_Job_Management_Number__c']],
  Sales_Quote__c: ['quote', (quote) => `Quote ${quote['SR_Num__c']}`],
  Sales_Order__c: ['sales_Order', (order) => `Order ${order['SR_Number__c']}`],
  Web_Order__c: ['web_order', (order) => `Web Order ${order['Generated_Reference_ID__c']}`],
};

/**
 * Builds on the plain record check, so an unknown id is dealt with before the company is compared.
 * The company is that of the caller's contact, not anything sent in the request.
 */
const discussionOfCompany: Check<Row<'Discussion__c'>> = (value, name, caller) => {
  const discussion = record('Discussion__c')(value, name, caller);
  if (discussion.Customer__c !== caller.org.store.get('Contact', caller.user.ContactId)?.AccountId)
    throw new Refusal(400, 'INSUFFICIENT_ACCESS', `${name} is the id of another customer's discussion`);
  return discussion;
};

/** A text of spaces is one, too. */
const written: Check<string> = (value, name, caller) => {
  if (!text(value, name, caller)) throw new Refusal(400, 'INVALID_INPUT', `${name} must not be empty`);
  return value as string;
};

/** What customers and the branch have to say to each other. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;

  apex.post(
    '/Mobile/DiscussionList',
    { pageNumber: number, pageSize: number, sortBy: oneOf('LastModifiedDate'), sortDir: oneOf('ASC', 'DESC') },
    ({ user, contact, body }) => {
      demand({ org, user }, 'allowDiscussions');
      const { pageNumber, pageSize, sortDir } = body;
      const sign = sortDir === 'ASC' ? 1 : -1;
      // Pages count from 1, and the sorting comes before the cut: page 2 with a size of 20 takes
      // the entries at positions 20 to 39.
      const discussions = org.store
        .find('Discussion__c', (each) => each.Is_Saved__c && each.Customer__c === contact.AccountId)
        .sort((a, b) => sign * a.LastModifiedDate.localeCompare(b.LastModifiedDate))
        .slice((pageNumber - 1) * pageSize, pageNumber * pageSize);
      // Gives pairs of a discussion's id and a list with its one related record. A discussion
      // without one returns an empty list, which flatMap drops, so it has no key in the answer.
      const relatedObjects = discussions.flatMap(({ Id, Related_Record__c: relatedId }) => {
        const related = org.store.refer(relatedId);
        if (!related) return [];
        // Each kind of record that a discussion can refer to needs its entry in relatedKinds,
        // since taking apart a missing one would throw and fail the whole list.
        const [type, name] = relatedKinds[related.object];
        return [[Id, [{ name: name(related.row), relatedId, type }]]];
      });
      return { discussions, relatedObjects: Object.fromEntries(relatedObjects) };
    },
  );

  apex.post('/Mobile/Discussion', { discussionId: discussionOfCompany }, ({ body, origin }) => {
    const { store } = org;
    const { Id, Discussion_Name__c } = body.discussionId;
    return {
      name: Discussion_Name__c,
      postItems: store
        .find('Discussion_Post__c', (post) => post.Discussion__c === Id)
        .map((post) => ({
          name: post.Name,
          comment: post.Comment__c,
          postDate: post.CreatedDate,
          userIds: post.User__c ? [post.User__c] : [],
        })),
      postAttachments: store
        .find('Discussion_Attachment__c', (each) => each.Discussion__c === Id)
        .flatMap((each) => {
          const file = store.get('Attachment', each.Attachment__c);
          // An attachment whose file has not arrived yet is left out.
          if (!file) return [];
          return {
            canDelete: false,
            fileName: file.Name,
            filePath: `${origin}/files/${file.Id}/${encodeURIComponent(file.Name)}`,
            uploadedBy: each.Uploaded_By__c,
            uploadedDate: each.CreatedDate,
            mimeType: file.ContentType,
          };
        }),
    };
  });

  apex.post(
    '/Mobile/Discussion/New',
    {
      discussionName: written,
      customerId: record('Account'),
      websiteId: record('Website__c'),
      jobId: optional(own('Job__c')),
      quoteId: optional(own('Sales_Quote__c')),
      orderId: optional(own('Sales_Order__c')),
      weborderId: optional(own('Web_Order__c')),
    },
    ({ user, contact, body }) => {
      const { store } = org;
      const [permissions] = store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
      // Two things are required: the permission to start discussions, and a customer that is the
      // user's own company. The user's permissions row has to exist, or reading it throws.
      if (!permissions.canStartDiscussion || body.customerId.Id !== contact.AccountId)
        throw new Refusal(400, 'INSUFFICIENT_ACCESS', 'The user may not start this discussion');
      // Only one record can be related. If several ids are sent, the first in this order wins and
      // the others are ignored.
      const related = body.jobId ?? body.quoteId ?? body.orderId ?? body.weborderId;
      return store.insert('Discussion__c', {
        Discussion_Name__c: body.discussionName,
        Customer__c: contact.AccountId,
        CreatedById: user.Id,
        Originator__c: user.Name,
        Active__c: true,
        Is_Saved__c: true,
        Related_Record__c: related?.Id ?? null,
      }).Id;
    },
  );

  apex.post('/Mobile/Discussion/Name', { discussionId: discussionOfCompany, name: written }, ({ body }) => {
    org.store.update('Discussion__c', body.discussionId.Id, { Discussion_Name__c: body.name });
    return 'success';
  });

  apex.post(
    '/Mobile/Discussion/Post/Add',
    { discussionId: discussionOfCompany, comment: written },
    ({ user, body }) => {
      org.store.insert('Discussion_Post__c', {
        Discussion__c: body.discussionId.Id,
        Name: user.Name,
        Comment__c: body.comment,
        User__c: user.Id,
      });
      // Changes no field of its own; it marks the discussion as changed, so that a new post moves
      // it in a list sorted by last change.
      org.store.update('Discussion__c', body.discussionId.Id, {});
      return 'success';
    },
  );

  apex.post(
    '/Mobile/DiscussionAttachment/Add',
    { discussionId: discussionOfCompany, attachmentName: written },
    ({ user, body, origin }) => {
      const discussionId = body.discussionId.Id;
      // The row is stored before there is a file, so that the answer can name its id and the
      // upload has something to attach to.
      const { Id } = org.store.insert('Discussion_Attachment__c', {
        Discussion__c: discussionId,
        Uploaded_By__c: user.Name,
        User__c: user.Id,
        Attachment__c: null,
      });
      // Runs when the file comes in, which may be long after this request. If the row has been
      // deleted by then, nothing is linked and the discussion is left as it is.
      const take = (file: Row<'Attachment'>) => {
        if (!org.store.get('Discussion_Attachment__c', Id)) return;
        org.store.update('Discussion_Attachment__c', Id, { Attachment__c: file.Id });
        org.store.update('Discussion__c', discussionId, {});
      };
      // take is handed over here and not called, so the client gets its answer, with what it needs
      // for the upload, before any file exists.
      return { discussionId, discussionAttachmentId: Id, ...offerUpload(org, origin, { take }) };
    },
  );
}
