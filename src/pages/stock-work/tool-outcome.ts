import { StringUtil } from '../../models/string-util';
import { dayOf, hasNumber, mayTakePart, shownDay } from './tool-records';
import type { ListedTool, VmiTool } from './tool-records';
import { everyPage } from './tool-register';
import type { ToolRegister } from './tool-register';
import type { OfflineToolTransaction } from './work-records';

/** What has become of a tool: this transaction moved it, it is where it was, or somebody else was quicker. */
export type Trace = 'moved' | 'untouched' | { failReason: string };

/** How the register shows the tools of a transaction whose answer was lost, in their order. */
export async function tracesOf(
  register: ToolRegister,
  transaction: OfflineToolTransaction,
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

/** Only what this very transaction can have left on the tool counts as its work. */
export function traceOf(
  tool: VmiTool | undefined,
  sent: ListedTool,
  { type, employeeNumber }: Pick<OfflineToolTransaction, 'type' | 'employeeNumber'>,
  userName: string,
): Trace {
  if (!tool) return 'untouched';
  /** Since the tool was put on the list. */
  const hasChanged = (...names: (keyof VmiTool)[]) => !!sent.toolId && names.some((name) => tool[name] !== sent[name]);
  const isSame = (...days: ('estimatedReturnDate' | 'lastServiceDate' | 'maintenanceDueDate')[]) =>
    days.every((day) => dayOf(tool[day]) === dayOf(sent[day]));
  const isFree = mayTakePart(tool, type);

  if (type === 'tool-checkout') {
    const { lastCheckOutBy: taker, lastCheckOutDate, isAvailable } = tool;
    const isOurs = [employeeNumber, userName].some((name) => StringUtil.lowercaseEqualsTrim(name, taker));
    // Taken and back again, or still out.
    if (isOurs && (isFree ? hasChanged('lastCheckOutBy', 'lastCheckOutDate') : isSame('estimatedReturnDate')))
      return 'moved';
    if (isFree) return 'untouched';
    const isTaken = !isAvailable && StringUtil.isNotBlank(taker);
    return {
      failReason: isTaken
        ? `Checked out by ${taker} ${shownDay(lastCheckOutDate)}`.trim()
        : 'Tool is already Checked-Out',
    };
  }
  if (type === 'tool-checkin') {
    if (isFree) return hasChanged('lastCheckInDate', 'lastCheckOutBy') ? 'moved' : 'untouched';
    return mayTakePart(tool, 'tool-checkout') ? 'moved' : { failReason: 'Tool is already Checked-In' };
  }
  if (isFree) return 'untouched';
  if (type === 'maintenance-checkout')
    return tool.underMaintenance && isSame('estimatedReturnDate')
      ? 'moved'
      : { failReason: 'Tool is already Checked-Out' };
  return isSame('lastServiceDate', 'maintenanceDueDate')
    ? 'moved'
    : { failReason: 'Tool is not Checked-Out for maintenance' };
}
