import type { Messages } from '../../services/messages';
import type { VmiOrderType, VmiWork, WorkContent } from './work-records';

type Doubtful = WorkContent & Pick<VmiWork, 'mayHaveArrived' | 'isDoneElsewhere' | 'isChangedElsewhere'>;

const whereOrdersShow: Record<VmiOrderType, string> = {
  replenishment: 'your VMI Order History',
  scaninout: 'the Transaction History under Reports',
  cyclecount: 'the Transaction History under Reports',
};

/** Where the user finds out whether work has arrived. */
export function whereItShows(work: WorkContent): string {
  if ('tools' in work) return 'your Tool Catalogs';
  return work.isQuoteRequest ? 'your Requested Quotes' : whereOrdersShow[work.type];
}

/** Why work may be done with already, or is no longer what the user wants. */
export function doubtAbout(work: Doubtful): string | undefined {
  const check = `please check ${whereItShows(work)} before you submit it again.`;
  if (work.mayHaveArrived) return `No answer came when it was sent, so it may have arrived all the same: ${check}`;
  if (work.isDoneElsewhere) return `This order was submitted, or its draft deleted, on another device: ${check}`;
  return work.isChangedElsewhere
    ? 'The draft of this order was changed on another device. You will find that one among your Draft Orders: please compare the two before you submit this one.'
    : undefined;
}

/** Asks before work is sent about which there is a doubt. */
export async function maySend(messages: Messages, work: Doubtful | undefined): Promise<boolean> {
  const message = work && doubtAbout(work);
  if (!message) return true;
  const isAgain = work.mayHaveArrived || work.isDoneElsewhere;
  const label = isAgain ? 'Submit Again' : 'Submit This One';
  return messages.confirm({ header: `${label}?`, message }, label, 'Cancel');
}

/** Asks before an order is sent without what its draft has got elsewhere. */
export function maySendOlder(messages: Messages): Promise<boolean> {
  const message =
    'This draft was changed after you opened it here, perhaps on another device. “Submit This One” sends only what you see here. Either way, the changed draft stays among your Draft Orders.';
  return messages.confirm({ header: 'Submit Without the Changes?', message }, 'Submit This One', 'Cancel');
}
