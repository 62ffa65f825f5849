/*
 * Fills the store with conversations between a customer's people and the branch: a discussion
 * record, its posts and, for one of them, attached PDFs. One inner function does the inserting,
 * and the rest decides who says what and when. The first four are tied to a job, a quote, a sales
 * order and a web order looked up in the store, so those have to be seeded earlier or the threads
 * come out unlinked. A loop then adds older, plain ones.
 */
import { subHours } from 'date-fns';
import type { Org } from '../org';
import { pdf } from '../pdf';

const BRANCH = 'Harriet Blom';
/** The everyday ones, so that the list has several pages. */
const topics = [
  'Short delivery',
  'Return of unused wire',
  'Pallet delivery window',
  'Cut lengths for feeders',
  'Damaged carton',
  'Substitute for a back-ordered breaker',
];
const PAST_DISCUSSIONS = 54;

/** Discussions of the demo user's company; the first ones have all that a discussion can have. */
export function seedDiscussions({ store }: Org): void {
  // Taken by place: the people's seed adds the demo user first and the foreman second, and a user
  // put in ahead of them would change who speaks here.
  const [demo, foreman] = store.find('User');
  const company = store.get('Contact', demo.ContactId)!.AccountId;
  const at = (hoursAgo: number) => subHours(new Date(), hoursAgo).toISOString().replace('Z', '+0000');

  /** Each post takes two hours; those without a writer are the branch's. */
  function discussion(
    name: string,
    hoursAgo: number,
    posts: [writer: typeof demo | null, comment: string][],
    more: { related?: string; files?: string[]; closed?: boolean } = {},
  ): void {
    const LastModifiedDate = at(hoursAgo);
    // Counts back from the last post, which falls at hoursAgo. With six posts and hoursAgo 3, the
    // first is 3 + 2 * 5 = 13 hours old and the last 3, so the posts end exactly at
    // LastModifiedDate.
    const moment = (post: number) => at(hoursAgo + 2 * (posts.length - 1 - post));
    const { Id } = store.insert('Discussion__c', {
      Discussion_Name__c: name,
      Customer__c: company,
      CreatedById: null,
      // Nobody knows any more who began the closed ones.
      Originator__c: more.closed ? null : (posts[0]?.[0]?.Name ?? BRANCH),
      Active__c: !more.closed,
      Is_Saved__c: true,
      Related_Record__c: more.related ?? null,
      CreatedDate: moment(0),
      LastModifiedDate,
    });
    posts.forEach(([writer, Comment__c], place) =>
      store.insert('Discussion_Post__c', {
        Discussion__c: Id,
        Name: writer?.Name ?? BRANCH,
        Comment__c,
        User__c: writer?.Id ?? null,
        CreatedDate: moment(place),
      }),
    );
    for (const file of more.files ?? []) {
      // The file goes in before its link record, which needs the Id.
      const attachment = store.insert('Attachment', {
        Name: file,
        ContentType: 'application/pdf',
        ParentId: Id,
        Body: pdf(file, name).toString('base64'),
      });
      store.insert('Discussion_Attachment__c', {
        Discussion__c: Id,
        Uploaded_By__c: BRANCH,
        User__c: null,
        Attachment__c: attachment.Id,
        CreatedDate: LastModifiedDate,
      });
    }
  }

  // These records name an account and not a company, so the company is reached through the
  // account. One whose account isn't found doesn't match.
  const isMine = ({ PC_Customer_Account__c: account }: { PC_Customer_Account__c: string | null }) =>
    store.get('PC_Customer_Account__c', account)?.Customer__c === company;
  const [job] = store.find('Job__c', isMine);
  const [quote] = store.find('Sales_Quote__c', isMine);
  const [salesOrder] = store.find('Sales_Order__c', isMine);
  const [webOrder] = store.find('Web_Order__c', (order) => order.Is_Submitted__c && isMine(order));

  discussion(
    'Panel schedule changed on level 2',
    3,
    [
      [demo, 'The architect moved LP-2B to the east corridor. Does that change the feeder you have cut for us?'],
      [null, 'Yes, it gets 35 ft longer. We have not cut it yet, so nothing is lost.'],
      [foreman, 'Please leave 6 ft at each end, the pull box sits <above> the ceiling.'],
      [null, 'Will do. New drawing is attached. The feeder and its lugs come with Thursday’s truck.'],
      [demo, 'Perfect, thanks.\nGate code is still 4410.'],
      [null, 'Noted for the driver.'],
    ],
    { related: job?.Id, files: ['Riser Plan Rev C.pdf', 'LP-2B panel schedule.pdf'] },
  );
  discussion(
    'Can the dimmers of this quote be exchanged for the ones that we used in the lobby last spring?',
    20,
    [
      [foreman, 'Same look as in the lobby, if you still have them.'],
      [null, 'We do. I’ll send a revised quote.'],
    ],
    { related: quote?.Id },
  );
  discussion('Two boxes of connectors missing', 30, [[demo, 'We counted 8, the packing slip says 10.']], {
    related: salesOrder?.Id,
  });
  discussion('Deliver to the back gate', 52, [[demo, 'The front is blocked by the crane until Friday.']], {
    related: webOrder?.Id,
  });
  // Ages run from 70 + 31 = 101 hours to 1744, so a higher count is an older thread. Every third
  // is the foreman's, and 21 to 54 are closed, which leaves 20 open.
  for (let count = 1; count <= PAST_DISCUSSIONS; count++) {
    const writer = count % 3 ? demo : foreman;
    const question = 'Could somebody in the branch take a look at this?';
    discussion(
      `${topics[count % topics.length]} ${count}`,
      70 + count * 31,
      [
        [writer, question],
        [null, 'Done. Let us know if anything else comes up.'],
      ],
      { closed: count > 20 },
    );
  }
}
