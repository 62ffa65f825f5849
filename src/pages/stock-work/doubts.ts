import type { Messages } from '../../services/messages';
import type { VmiWork, WorkContent } from './work-records';

type Doubtful = WorkContent & Pick<VmiWork, 'mayHaveArrived' | 'isDoneElsewhere'>;

/** Where the user finds out whether work has arrived. */
export function whereItShows(work: WorkContent): string {
  if ('tools' in work) return 'your Tool Catalogs';
  if (work.isQuoteRequest) return 'your Requested Quotes';
  return work.type === 'replenishment' ? 'your VMI Order History' : 'the Transaction History under Reports';
}

/** Why work may be done with already. */
export function doubtAbout(work: Doubtful): string | undefined {
  if (work.mayHaveArrived)
    return `No answer came when it was sent, so it may have arrived all the same: please check ${whereItShows(work)} before you submit it again.`;
  return work.isDoneElsewhere
    ? 'The draft that it was made from was submitted or deleted on another device.'
    : undefined;
}

/** Asks before what may be done with already is sent again. */
export async function maySend(messages: Messages, work: Doubtful | undefined): Promise<boolean> {
  const message = work && doubtAbout(work);
  return !message || messages.confirm({ header: 'Submit Again?', message }, 'Submit Again', 'Cancel');
}
