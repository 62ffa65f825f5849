import { format } from 'date-fns';
import { StringUtil } from '../../models/string-util';
import { dayOf, hasNumber, isCheckout, mayTakePart, shownDay } from './tool-records';
import type { ListedTool, VmiTool } from './tool-records';
import { everyPage } from './tool-register';
import type { ToolRegister } from './tool-register';
import type { KeptTransaction, ToolTransactionType } from './work-records';

/**
 * What has become of a tool: this transaction moved it, it is where it was, or somebody else was quicker. Unclear where
 * it may have been moved and have changed hands since.
 */
export type Trace = 'moved' | 'untouched' | 'unclear' | { failReason: string };

/** Nobody takes a tool and has brought it back within this time. */
const SHORTEST_USE = 60_000;

/** How the register shows the tools of a transaction whose answer was lost, in their order. */
export async function tracesOf(
  register: ToolRegister,
  transaction: KeptTransaction,
  userName: string,
): Promise<Trace[]> {
  const { accountId } = transaction;
  const tools: ListedTool[] = transaction.tools;
  const all = tools.every(({ toolId }) => toolId) ? [] : await register.getToolsInUse(accountId);
  const find = async ({ toolId, toolCatalogId, assetNumber }: ListedTool) => {
    if (!toolId || !toolCatalogId) return all.find(hasNumber(assetNumber));
    const alike = await everyPage((part) => register.getTools(accountId, { assetNumber }, toolCatalogId, part));
    return alike.find((tool) => tool.toolId === toolId);
  };
  return Promise.all(tools.map(async (sent) => traceOf(await find(sent), sent, transaction, userName)));
}

type Sent = Pick<KeptTransaction, 'type' | 'employeeNumber' | 'sentAt'>;

export function traceOf(tool: VmiTool | undefined, sent: ListedTool, transaction: Sent, userName: string): Trace {
  if (!tool) return 'untouched';
  const trace = lastTraceOf(tool, sent, transaction, userName);
  return trace === 'moved' || !mayHideMove(tool, sent, transaction) ? trace : 'unclear';
}

/** What the transaction did to the tool shows no more once that was returned and taken again. */
function mayHideMove(tool: VmiTool, { toolId }: ListedTool, { type, sentAt = 0 }: Sent): boolean {
  const returned = dayOf(type.startsWith('tool') ? tool.lastCheckInDate : tool.maintCheckInDate);
  const isClockSetBack = Date.now() < sentAt;
  if (!returned || (!isClockSetBack && returned < format(sentAt, 'yyyy-MM-dd'))) return false;
  // Who returns a tool may hand it on at once; that shows only beside what was known of it before.
  return isClockSetBack || Date.now() > sentAt + SHORTEST_USE || (!isCheckout(type) && !toolId);
}

/** Only what this very transaction can have left on the tool counts as its work. */
function lastTraceOf(tool: VmiTool, sent: ListedTool, { type, employeeNumber }: Sent, userName: string): Trace {
  /** Since the tool was put on the list. */
  const hasChanged = (...names: (keyof VmiTool)[]) =>
    !!sent.toolId && names.some((name) => (tool[name] ?? '') !== (sent[name] ?? '')); // earlier releases have kept nulls
  const isSame = (...days: ('estimatedReturnDate' | 'lastServiceDate' | 'maintenanceDueDate')[]) =>
    days.every((day) => dayOf(tool[day]) === dayOf(sent[day]));
  const isFree = mayTakePart(tool, type);

  const traces: Record<ToolTransactionType, () => Trace> = {
    'tool-checkout': () => {
      const { lastCheckOutBy: taker, lastCheckOutDate } = tool;
      const isTaken = !tool.isAvailable && !tool.underMaintenance;
      const isOurs = [employeeNumber, userName].some((name) => StringUtil.lowercaseEqualsTrim(name, taker));
      // Taken and back again, or still out.
      if (
        isOurs &&
        (isFree ? hasChanged('lastCheckOutBy', 'lastCheckOutDate') : isTaken && isSame('estimatedReturnDate'))
      )
        return 'moved';
      if (isFree) return 'untouched';
      return {
        failReason:
          isTaken && StringUtil.isNotBlank(taker)
            ? `Checked out by ${taker} ${shownDay(lastCheckOutDate)}`.trim()
            : 'Tool is already Checked-Out',
      };
    },
    'tool-checkin': () => {
      if (isFree) return hasChanged('lastCheckInDate', 'lastCheckOutBy') ? 'moved' : 'untouched';
      return mayTakePart(tool, 'tool-checkout') ? 'moved' : { failReason: 'Tool is already Checked-In' };
    },
    'maintenance-checkout': () => {
      if (isFree) return 'untouched';
      const isTaken = tool.underMaintenance && isSame('estimatedReturnDate');
      return isTaken ? 'moved' : { failReason: 'Tool is already Checked-Out' };
    },
    'maintenance-checkin': () => {
      if (isFree) return hasChanged('maintCheckInDate') ? 'moved' : 'untouched'; // back, and in maintenance again
      const isBack = isSame('lastServiceDate', 'maintenanceDueDate');
      return isBack ? 'moved' : { failReason: 'Tool is not Checked-Out for maintenance' };
    },
  };
  return traces[type]();
}
