import { isOrder } from './work-records';
import type { TransactionTool, VmiWork } from './work-records';

/**
 * New work begins as queued, or as a draft.
 * - queued: to be sent once there is a connection
 * - sending: on its way. Found so later, nobody knows whether it arrived.
 * - refused: the page where it was entered tells the user so. Until that is read, nobody else shows or sends it.
 * - failed: the user edits it, sends it again or deletes it
 * - draft: the user goes on with it later
 * - replaced: what the user has made of it is on its way, or refused on its page
 * - retired: it is done with, but its copy in the organisation has to be deleted yet, unless another device changes that
 * The user may delete what is failed or a draft; a draft also goes when its copy was deleted on another device.
 */
export type WorkState = 'queued' | 'sending' | 'refused' | 'failed' | 'draft' | 'replaced' | 'retired';

export type WorkEvent =
  | 'saved'
  | 'continued'
  | 'leaves'
  | 'waits'
  | 'taken'
  | 'lost'
  | 'refused'
  | 'refused on its page'
  | 'refused in part on its page'
  | 'done elsewhere'
  | 'done elsewhere, told on its page'
  | 'changed elsewhere'
  | 'changed elsewhere, told on its page'
  | 'read'
  | 'left unread'
  | 'failure told'
  // What happens to its source:
  | 'ended'
  | 'restored'
  | 'overtaken';

type Steps = Partial<Record<WorkEvent, [to: WorkState | 'gone' | 'as before', source?: WorkEvent]>>;

/**
 * The same from each state in which work is sent: a full device can't mark what is on its way, and some comes to its end
 * before it leaves.
 */
const whenSent: Steps = {
  leaves: ['sending'],
  waits: ['queued'],
  taken: ['gone', 'ended'],
  lost: ['failed', 'ended'],
  refused: ['failed', 'ended'],
  'refused on its page': ['refused'],
  'refused in part on its page': ['refused', 'ended'],
  'done elsewhere': ['failed', 'ended'],
  'done elsewhere, told on its page': ['gone', 'ended'],
  'changed elsewhere': ['failed', 'overtaken'],
  'changed elsewhere, told on its page': ['gone', 'restored'],
};

/**
 * From which state, by what happens, work gets to which; and what happens thereby to its source, the draft or failed
 * work that it was made from. Whatever isn't here changes nothing.
 */
const steps: Record<WorkState, Steps> = {
  queued: whenSent,
  sending: whenSent,
  refused: { read: ['gone', 'restored'], 'left unread': ['failed', 'ended'] },
  // Only what an earlier release has kept still has a source when its failure is told.
  failed: {
    ...whenSent,
    'failure told': ['failed', 'ended'],
    saved: ['draft'],
    continued: ['replaced'],
    ended: ['retired'],
  },
  draft: { saved: ['draft'], continued: ['replaced'], ended: ['retired'] },
  // Overtaken by its copy, which comes back as a draft.
  replaced: { restored: ['as before'], ended: ['retired'], overtaken: ['gone'] },
  retired: {},
};

/** Whether the user can go on with it. */
export const isOpen = ({ state }: VmiWork) => 'continued' in steps[state];

/** Takes the step among the user's work, where there is one. */
export function step(all: Map<string, VmiWork>, work: VmiWork, event: WorkEvent, changes: Partial<VmiWork> = {}): void {
  const [to, sourceEvent] = steps[work.state][event] ?? [];
  if (!to) return;
  const state = to === 'as before' ? stateBefore(work) : to;
  if (state === 'gone' || (state === 'retired' && !mayHaveCopy(work))) all.delete(work.id);
  else all.set(work.id, { ...work, ...(sourceEvent && { source: undefined }), ...changes, state } as VmiWork);
  const source = work.source && all.get(work.source);
  if (source && sourceEvent) step(all, source, sourceEvent);
}

const mayHaveCopy = (work: VmiWork) => isOrder(work) && !!(work.salesforceId || work.sentAs);

/** Only drafts remember how their lines were picked. */
const stateBefore = (work: VmiWork) => (isOrder(work) && work.draftFlow ? 'draft' : 'failed');

/**
 * What has become of work, as the page is told that has it sent:
 * - sent: the organisation has it, but for the tools that it refused.
 * - waits: it is kept, and goes by itself once it can. In doubt, it is first looked into whether it has arrived.
 * - refused: the organisation said no, to single tools or to all of it.
 * - unknown: no answer came, so it may have arrived. It is among the failed, unless the device is too full to keep it.
 *
 * Once the user has been told of a refusal, `takeBack` leaves nothing of it; until then, nobody else tells of it.
 */
export type WorkOutcome =
  | { is: 'sent'; refused: TransactionTool[]; takeBack?: () => Promise<void> }
  | { is: 'waits'; isInDoubt?: boolean }
  | { is: 'refused'; refused: TransactionTool[]; error?: unknown; takeBack?: () => Promise<void> }
  | { is: 'unknown'; isKept?: false };
